import { setAliLog } from '@/foundation/core/log'
import { dateFormat } from '@/foundation/core/time/dates'
import { defineWindow, checkRight } from '@/foundation/platform'
import { CLIENT_DEPOSIT, CLIENT_RECEIPT, type MoneyKind } from '@/domain/ledger/moneyKinds'
import type { OrderToSettle } from '@/domain/ledger/receiptApi'
import { balanceTexts } from '@/domain/ledger/rules/balance'

/** The one window in which money is received or paid. It answers true once that is booked. */
const openMoneyWindow = defineWindow(() => import('@/domain/ledger/money/MoneyWindow.vue'))

interface PayingClient {
  id: number
  clientName: string
  balance?: number
}

async function openForClient(kind: MoneyKind, client: PayingClient, order?: OrderToSettle) {
  if (!checkRight('clientFinanceManReceipt')) return false
  const party = { id: client.id, name: client.clientName, balance: client.balance }
  return (await openMoneyWindow({ kind, party, order })) ?? false
}

/** A receipt or a refund; with `order`, a receipt that settles it. */
export function openReceipt(client: PayingClient, order?: OrderToSettle) {
  const now = dateFormat(Date.now(), 'yyyy-MM-dd_hh:mm:ss')
  setAliLog(`clientReceipt_uploaed_img_${now}`, '收款按钮点击')
  return openForClient(CLIENT_RECEIPT, client, order)
}

export const openDeposit = (client: PayingClient) => openForClient(CLIENT_DEPOSIT, client)

export const depositOrReceipt = (client: PayingClient) =>
  balanceTexts(client.balance ?? 0).isDeposit ? openDeposit(client) : openReceipt(client)
