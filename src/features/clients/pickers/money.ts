/*
 * Opens the shared money window for a client, as a receipt or as a deposit. Each way in passes
 * CLIENT with one of its money kinds, and the client reduced to id, name and balance.
 */
import type { OrderToSettle } from '@/domain/ledger/partyKind'
import { openMoneyWindow } from '@/domain/ledger/pickers/money'
import { setAliLog } from '@/foundation/core/log'
import { dateFormat } from '@/foundation/core/time/dates'
import { CLIENT } from '../partyKind'
import { balanceTexts } from '../rules/balance'

interface PayingClient {
  id: number
  clientName: string
  balance?: number
}

/**
 * An unknown balance stays undefined here and is not turned into 0.
 */
const partyOf = ({ id, clientName, balance }: PayingClient) => ({ id, name: clientName, balance })

/** A receipt or a refund; with `order`, a receipt that settles it. */
export function openReceipt(client: PayingClient, order?: OrderToSettle) {
  // The time goes into the log's name, down to the second.
  const now = dateFormat(Date.now(), 'yyyy-MM-dd_hh:mm:ss')
  setAliLog(`clientReceipt_uploaed_img_${now}`, '收款按钮点击')
  const kind = CLIENT.money.payment
  return openMoneyWindow({ partyKind: CLIENT, kind, party: partyOf(client), order })
}

export const openDeposit = (client: PayingClient) =>
  openMoneyWindow({ partyKind: CLIENT, kind: CLIENT.money.deposit, party: partyOf(client) })

/**
 * The balance decides which window opens; a missing one is judged as 0.
 */
export const depositOrReceipt = (client: PayingClient) =>
  balanceTexts(client.balance ?? 0).isDeposit ? openDeposit(client) : openReceipt(client)
