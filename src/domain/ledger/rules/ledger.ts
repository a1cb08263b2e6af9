import { toDayjs } from '@/foundation/core/time/dates'
import { add, roundHalfUp, toBig } from '@/foundation/core/numbers/exact'
import type { PartyKind } from '../partyKind'
import type { LedgerRecord } from '../types'
import { ACCOUNT_ITEM_ID } from '@/domain/accounts/types'

export interface LedgerTotals {
  /** Not every party's ledger tells it, and it may fail to be read. */
  initialDebt?: number
  totalNeedAmount?: number
  totalRealAmount?: number
}

export function debtsOfPeriod(totals: LedgerTotals, places: number) {
  const { initialDebt, totalNeedAmount, totalRealAmount } = totals
  if (totalNeedAmount === undefined || totalRealAmount === undefined) return { initialDebt }
  const arisen = toBig(totalNeedAmount).minus(totalRealAmount)
  return {
    initialDebt,
    periodDebt: roundHalfUp(arisen, places),
    endDebt: initialDebt === undefined ? undefined : roundHalfUp(arisen.plus(initialDebt), places),
  }
}

/** By how much the record raised the debt. */
export const debtChangeOf = ({ needAmount, realAmount }: LedgerRecord) =>
  add(needAmount, -realAmount)

export const isMoneyRecord = ({ businessSn }: LedgerRecord) => /SK|FK|JZ/.test(businessSn)

export const isOpeningAdjustment = (record: LedgerRecord) =>
  isMoneyRecord(record) && record.businessItem === ACCOUNT_ITEM_ID.opening

/** What a movement of money is called. A document has the name of its kind. */
export function moneyNameOf(record: LedgerRecord, { payment, deposit }: PartyKind['money']) {
  if (isOpeningAdjustment(record)) return '期初欠款'
  if (record.businessSn.includes('JZ')) return '记账'
  if (record.realAmount < 0) return (payment.refund ?? payment).name
  const isDeposit = deposit && record.businessItem === deposit.fixedItemId
  return (isDeposit ? deposit : payment).name
}

export const PAY_TYPES = new Map([
  ['cash', '[现金收款]'],
  ['alipayBarPay', '[支付宝收款]'],
  ['alipayJs', '[支付宝在线收款]'],
  ['wxpayScanPay', '[微信收款]'],
  ['wxpayPub', '[微信在线收款]'],
  ['pos', '[POS]'],
])

export const getPayType = (payType?: string | null) => PAY_TYPES.get(payType ?? '') ?? ''

/** The first day of a ledger. From 31 March it is the last day of February. */
export const aMonthBefore = (now: number) => toDayjs(now).subtract(1, 'month').valueOf()

/** The first day of the open orders. From 31 March it runs over into March. */
export function sameDayOfLastMonth(now: number): number {
  const date = new Date(now)
  return date.setMonth(date.getMonth() - 1)
}
