import { LIMITAMOUNT, atTimeOfDay } from '@/domain/accounts/rules/entries'
import { cut, sum, sumBy, toBig, toNumber } from '@/foundation/core/numbers/exact'
import type { AttachedPicture } from '@/foundation/services/attachments/types'
import type { MoneyRequest, OpenOrder, ReceiptWithOrders } from '../types'
import { ACCOUNT_ITEM_ID } from '@/domain/accounts/types'

const LIMITBANLANCE = 1e15
export const maxReceiptOrderNum = 100
export const OVER_LIMIT = '输入金额超出限制'

interface Named {
  id: number
  name: string
}

/** A receipt, refund, deposit or payment as the user enters it. */
export interface MoneyEntry {
  /** 1 when the money goes back. The amount has no sign then either. */
  payOrCharge: 0 | 1
  /** Below 0 only where it settles returns. */
  receiptAmount?: number
  /** A discount, or a deposit's gift. */
  discountAmount?: number
  account?: Named
  accountItem?: Named
  createTime: number
  remark: string
  receiptOrders: OpenOrder[]
  pictures: AttachedPicture[]
}

type Amounts = Pick<
  MoneyEntry,
  'payOrCharge' | 'receiptAmount' | 'discountAmount' | 'receiptOrders'
>

export const calcReceiptTotalAmount = (orders: readonly OpenOrder[]) =>
  toNumber(sumBy(orders, (order) => order.receiptAmount))

/** A discount lessens what changes hands, whichever way that goes. */
export function amountDue(total: number, discount: number | undefined, places: number): number {
  return cut(total < 0 ? sum([total, discount]) : toBig(total).minus(toBig(discount)), places)
}

/** Newly chosen orders are settled in full; those chosen before keep what was typed for them. */
export function withSettledAmounts(
  chosen: readonly OpenOrder[],
  before: readonly OpenOrder[] = [],
) {
  const typed = new Map(before.map((order) => [order.ordersSn, order.receiptAmount]))
  return chosen.map((order) => ({
    ...order,
    receiptAmount: typed.get(order.ordersSn) || order.receiptAmount || order.receiptRemain,
  }))
}

export function realAmountOf({ payOrCharge, receiptAmount }: Amounts): number {
  return toNumber(toBig(receiptAmount).times(payOrCharge ? -1 : 1))
}

export function balanceAfter(balance: number, entry: Amounts): number {
  const settlesReturns = calcReceiptTotalAmount(entry.receiptOrders) < 0
  const relief = toBig(entry.discountAmount).times(settlesReturns ? -1 : 1)
  return toNumber(toBig(balance).minus(realAmountOf(entry)).minus(relief))
}

/** The amount that would leave nothing owed either way; 0 where money going this way cannot. */
export function amountToClear(balance: number, entry: Amounts): number {
  const left = balanceAfter(balance, { ...entry, receiptAmount: 0 })
  return Math.max(0, entry.payOrCharge ? -left : left)
}

function findOrderProblem({ ordersSn, receiptAmount, receiptRemain }: OpenOrder) {
  if (!receiptAmount) return `请输入单据${ordersSn}的核销金额`
  const fits =
    receiptAmount * receiptRemain > 0 && Math.abs(receiptAmount) <= Math.abs(receiptRemain)
  return fits ? undefined : `单据${ordersSn}的核销金额应在 0 与 ${receiptRemain} 之间`
}

/** Why the entry cannot be booked, if so. A sale and a return may settle each other without money. */
export function findEntryProblem(entry: MoneyEntry, balance: number, nothingEntered: string) {
  const { receiptAmount = 0, discountAmount = 0, receiptOrders } = entry
  const hasOrders = receiptOrders.length > 0
  const cancelsOut = hasOrders && calcReceiptTotalAmount(receiptOrders) === 0
  const orderProblem = receiptOrders.map(findOrderProblem).find(Boolean)
  if (orderProblem) return orderProblem
  if (!receiptAmount && !discountAmount && !cancelsOut) return nothingEntered
  if (!entry.account || !entry.accountItem) return '请选择账户和账目类型！'
  if (discountAmount > LIMITAMOUNT || (!hasOrders && receiptAmount > LIMITAMOUNT)) return OVER_LIMIT
  const isBeyondBooks = toBig(balance).minus(realAmountOf(entry)).abs().gt(LIMITBANLANCE)
  return isBeyondBooks ? '输入金额与已有余额累计不能超过1000万亿' : undefined
}

export function toMoneyRequest(
  entry: MoneyEntry,
  { oppositeSideId, moment, places }: { oppositeSideId: number; moment: number; places: number },
): MoneyRequest {
  return {
    oppositeSideId,
    accountId: entry.account?.id ?? null,
    businessItem: entry.accountItem?.id ?? null,
    realAmount: cut(realAmountOf(entry), places),
    discountAmount: cut(entry.discountAmount, places),
    payOrCharge: entry.payOrCharge,
    createTime: atTimeOfDay(entry.createTime, moment),
    remark: entry.remark.trim(),
    receiptOrders: entry.receiptOrders.map(({ ordersSn, receiptAmount }) => ({
      ordersSn,
      receiptAmount: cut(receiptAmount, places),
    })),
    imgIds: entry.pictures.map(({ imgId }) => imgId),
  }
}

/** A receipt that settles returns is below 0 too, and is no refund. */
export const isRefund = ({ clientRecord, receiptWholesales }: ReceiptWithOrders) =>
  receiptWholesales.length === 0 && (clientRecord.realAmount < 0 || clientRecord.payOrCharge === 1)

/** What settles orders or goes back is a receipt, whichever item it was booked to. */
export const isDeposit = (receipt: ReceiptWithOrders) =>
  receipt.clientRecord.businessItem === ACCOUNT_ITEM_ID.deposit &&
  receipt.receiptWholesales.length === 0 &&
  !isRefund(receipt)
