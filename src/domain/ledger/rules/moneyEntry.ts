import { LIMITAMOUNT, atTimeOfDay } from '@/domain/accounts/rules/entries'
import { ACCOUNT_ITEM_ID } from '@/domain/accounts/types'
import { cut, leftOrZero, toBig } from '@/foundation/core/numbers/exact'
import type { AttachedPicture } from '@/foundation/services/attachments/types'
import type { MoneyRequest, Named, OpenOrder, StoredMoney } from '../types'
import { type Amounts, balanceAfter, realAmountOf } from './shares'

const LIMITBANLANCE = 1e15
export const OVER_LIMIT = '输入金额超出限制'

/** A payment, refund or deposit as the user enters it. */
export interface MoneyEntry extends Amounts {
  account?: Named
  accountItem?: Named
  /** The business date. A stored record may lack it. */
  createTime?: number
  remark: string
  /** Missing while those that are stored could not be read: none may be added then. */
  pictures?: AttachedPicture[]
}

/** The amount that pays off all that is owed to whoever receives it. */
export function amountToClear(balance: number, entry: Amounts): number {
  const owed = entry.payOrCharge ? -balance : balance
  return leftOrZero(owed, entry.discountAmount)
}

/** Whether more changes hands, either way, than is owed. */
export function exceedsDebt(balance: number, entry: Amounts): boolean {
  const left = balanceAfter(balance, entry)
  return realAmountOf(entry) > 0 ? left < 0 : realAmountOf(entry) < 0 && left > 0
}

/** An order that the money does not reach is not settled at all. */
const settledOrders = ({ receiptOrders }: Amounts) =>
  receiptOrders.filter(({ receiptAmount }) => receiptAmount)

function findOrderProblem({ ordersSn, receiptAmount, receiptRemain }: OpenOrder) {
  if (receiptAmount === undefined) return `请输入单据${ordersSn}的核销金额`
  const fits =
    receiptAmount * receiptRemain >= 0 && Math.abs(receiptAmount) <= Math.abs(receiptRemain)
  return fits ? undefined : `单据${ordersSn}的核销金额应在 0 与 ${receiptRemain} 之间`
}

/** Why the entry cannot be booked, if so. It needs no money where it settles orders. */
export function findEntryProblem(entry: MoneyEntry, balance: number, nothingEntered: string) {
  const { receiptAmount = 0, discountAmount = 0, receiptOrders } = entry
  const hasOrders = receiptOrders.length > 0
  const settlesOrders = settledOrders(entry).length > 0
  const orderProblem = receiptOrders.map(findOrderProblem).find(Boolean)
  if (orderProblem) return orderProblem
  // A discount alone is let off a debt. As a refund it would be booked the wrong way.
  const isLetOff = !!discountAmount && !entry.payOrCharge
  if (!receiptAmount && !isLetOff && !settlesOrders) return nothingEntered
  if (receiptAmount && (!entry.account || !entry.accountItem)) return '请选择账户和账目类型！'
  if (discountAmount > LIMITAMOUNT || (!hasOrders && receiptAmount > LIMITAMOUNT)) return OVER_LIMIT
  const isBeyondBooks = toBig(balance).minus(realAmountOf(entry)).abs().gt(LIMITBANLANCE)
  return isBeyondBooks ? '输入金额与已有余额累计不能超过1000万亿' : undefined
}

export function toMoneyRequest(
  entry: MoneyEntry,
  { oppositeSideId, moment, places }: { oppositeSideId: number; moment: number; places: number },
): MoneyRequest {
  const receiptOrders = settledOrders(entry).map(({ ordersSn, receiptAmount }) => ({
    ordersSn,
    receiptAmount: cut(receiptAmount, places),
  }))
  return {
    oppositeSideId,
    accountId: entry.account?.id ?? null,
    businessItem: entry.accountItem?.id ?? null,
    realAmount: cut(realAmountOf(entry), places),
    discountAmount: cut(entry.discountAmount, places),
    createTime: entry.createTime && atTimeOfDay(entry.createTime, moment),
    remark: entry.remark.trim(),
    ...(receiptOrders.length > 0 && { receiptOrders }),
    imgIds: entry.pictures?.map(({ imgId }) => imgId),
  }
}

type Stored = StoredMoney<{ businessItem?: number; realAmount: number }>

export const isRefund = ({ record }: Stored) => record.realAmount < 0

/** What settles orders or goes back is a payment, whichever item it was booked to. */
export const isDeposit = ({ record, orders }: Stored) =>
  record.businessItem === ACCOUNT_ITEM_ID.deposit && orders.length === 0 && record.realAmount >= 0
