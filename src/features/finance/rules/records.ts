import { ACCOUNT_ITEM_ID } from '@/domain/accounts/types'
import { toBig, toNumber } from '@/foundation/core/numbers/exact'
import type { Named } from '@/domain/ledger/types'
import type { FinanceRecord } from '../types'

type Movement = Pick<FinanceRecord, 'businessSn' | 'businessItem' | 'inAmount' | 'outAmount'>

/** Nothing where the back end tells neither side. */
export const netOf = ({ inAmount, outAmount }: Pick<Movement, 'inAmount' | 'outAmount'>) =>
  inAmount == null && outAmount == null
    ? undefined
    : toNumber(toBig(inAmount).minus(toBig(outAmount)))

/** What a record names by its id, where the name could not be looked up. A save keeps it. */
export const unnamed = (id?: number | null): Named | undefined =>
  id ? { id, name: '—' } : undefined

export const isChargeOrTransfer = (businessSn: string) => businessSn.includes('JZ')

export const isTransfer = ({ businessItem }: Pick<Movement, 'businessItem'>) =>
  businessItem === ACCOUNT_ITEM_ID.transfer

/** What a movement of money is called. A document has the name of its kind. */
export function moneyLabelOf(row: Movement): string | undefined {
  if (row.businessSn.includes('SK')) return '收款单'
  if (row.businessSn.includes('FK')) return '付款单'
  if (!isChargeOrTransfer(row.businessSn)) return undefined
  const net = netOf(row)
  if (net === undefined) return isTransfer(row) ? '转账单' : '记账单'
  if (isTransfer(row)) return (row.inAmount ?? 0) > 0 ? '账户转入' : '账户转出'
  return net > 0 ? '收入记账' : '支出记账'
}

/** The customer scanned the shop's code, so nobody knows who paid. */
export const isQrcodePay = (payType?: string | null) =>
  payType === 'wxpayPub' || payType === 'alipayJs'

/** Where a tap on a row of the flow leads. */
export function targetOf(row: Movement & Pick<FinanceRecord, 'payType'>) {
  if (isQrcodePay(row.payType)) return 'clientLink'
  if (row.businessSn.startsWith('KS')) return 'quickReceipt'
  if (isChargeOrTransfer(row.businessSn) && row.businessItem === ACCOUNT_ITEM_ID.opening) {
    return undefined
  }
  return moneyLabelOf(row) ? 'record' : 'document'
}
