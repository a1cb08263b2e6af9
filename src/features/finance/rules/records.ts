import { ACCOUNT_ITEM_ID } from '@/domain/accounts/types'
import { toBig, toNumber } from '@/foundation/core/numbers/exact'
import type { FinanceRecord } from '../types'

type Movement = Pick<FinanceRecord, 'businessSn' | 'businessItem' | 'inAmount' | 'outAmount'>

export const netOf = (row: { inAmount?: number | null; outAmount?: number | null }) =>
  toNumber(toBig(row.inAmount).minus(toBig(row.outAmount)))

export const isChargeOrTransfer = (businessSn: string) => businessSn.includes('JZ')

export const isTransfer = ({ businessItem }: Pick<Movement, 'businessItem'>) =>
  businessItem === ACCOUNT_ITEM_ID.transfer

/** What a movement of money is called. A document has the name of its kind. */
export function moneyLabelOf(row: Movement): string | undefined {
  if (row.businessSn.includes('SK')) return '收款单'
  if (row.businessSn.includes('FK')) return '付款单'
  if (!isChargeOrTransfer(row.businessSn)) return undefined
  if (isTransfer(row)) return row.inAmount > 0 ? '账户转入' : '账户转出'
  return netOf(row) > 0 ? '收入记账' : '支出记账'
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
