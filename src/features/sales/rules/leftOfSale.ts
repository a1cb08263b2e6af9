import { add, leftOrZero } from '@/foundation/core/numbers/exact'
import { totalPaid } from '@/domain/documents/rules/payments'
import { isFromBalance } from '@/domain/documents/rules/payWays'
import { type Return, returnMoney } from '@/domain/documents/rules/returnMoney'
import {
  type EarlierReturn,
  type GoodsAmounts,
  goodsAmounts,
  inAll,
  leftOfSource,
  mapAmounts,
  spreadOver,
  type SourceMoney,
  without,
} from '@/domain/documents/rules/sourceMoney'
import { lineAmount } from '@/domain/lines/rules/lines'
import type { OrderDetail, OrderGood, SaleClient, SaleOrder } from '../types'
import { isReturned } from './exchange'

interface Sale extends Pick<OrderDetail, 'saleCombinedPays'> {
  order: Pick<SaleOrder, 'wipeZero' | 'couponPromotionAmount' | 'promotionAmount' | 'receiptRemain'>
  orderGood: readonly Pick<OrderGood, 'goodsSn' | 'trueAmount'>[]
}

/** Money that has gone back online. */
export interface Refund {
  amount: number
  /** What it had paid for, where that was not all of the sale. */
  goods?: GoodsAmounts
  /** These goods came back when the money did. */
  isReturned?: boolean
}

/** What has become of a sale. */
export interface SinceSale {
  refunds: readonly Refund[]
  returns: readonly EarlierReturn[]
  /** What its receipts have let off. */
  discount?: number
  /** The goods that its coupon was for, where that was not all. */
  couponGoods?: readonly string[]
  /** Her balance now, and before the sale. Above 0 she owes it, below 0 it is money in hand. */
  balance?: number
  balanceBefore?: number
  /** What she has paid apart from orders since then. */
  moneySince?: number
}

/**
 * What of a sale never came in as money. Her balance has paid it, also by what she had in hand before, or she
 * still owes it. What her debt by now does not explain was paid by receipts that do not name the sale, as far as
 * money came in since: a discount or the bonus of a top-up is none.
 */
function neverPaidOf({ order, saleCombinedPays }: Sale, { returns, ...since }: SinceSale) {
  const open = Math.max(order.receiptRemain, 0)
  const fromBalance = totalPaid(saleCombinedPays.filter(isFromBalance))
  // What is not known stands as it did, or as it does today.
  const { balance = open, balanceBefore = add(balance, -fromBalance), moneySince } = since
  const inHand = Math.min(open, leftOrZero(-balanceBefore, fromBalance))
  const leftOwing = leftOrZero(open, inHand)
  const owed = add(balance, ...returns.map(({ notPaidOut }) => notPaidOut))
  // Money pays an older debt first. A receipt for the sale settled more than came in by what it let off.
  const cameIn =
    moneySince === undefined
      ? leftOwing
      : leftOrZero(add(moneySince, since.discount), Math.max(balanceBefore, 0))
  const paidUnnamed = Math.min(leftOrZero(leftOwing, Math.max(owed, 0)), cameIn)
  return { neverPaid: add(fromBalance, open, -paidUnnamed), isPaidUnnamed: paidUnnamed > 0 }
}

/** What is in the till for each goods item, once that refund is taken out. */
function withoutRefund(inTill: GoodsAmounts, { amount, goods = inTill }: Refund): GoodsAmounts {
  const left = mapAmounts(inTill, (own, sn) => Math.min(own, goods[sn] ?? 0))
  return without(inTill, spreadOver(amount, left))
}

const isSame = (one: GoodsAmounts, other: GoodsAmounts = {}) =>
  Object.keys({ ...one, ...other }).every((sn) => (one[sn] ?? 0) === (other[sn] ?? 0))

/** Only who has bought the goods has a debt or a balance for them. */
export const isForAnother = (
  { partyId }: Partial<SourceMoney> = {},
  { val, text }: Pick<SaleClient, 'val' | 'text'>,
): boolean => partyId !== undefined && (!text || val !== partyId)

/** What a sale still holds of its goods' money, after its earlier returns. */
export function leftOfSale(sale: Sale, since: SinceSale) {
  // A refund that brought its goods back is one with the return that this made, and is counted there.
  const isOne = ({ goesBack }: EarlierReturn, { isReturned, goods }: Refund) =>
    !!isReturned && isSame(goesBack, goods)
  const refunds = since.refunds.filter((refund) => !since.returns.some((own) => isOne(own, refund)))
  const returns = since.returns.map((own) =>
    since.refunds.some((refund) => isOne(own, refund)) ? { ...own, notPaidOut: 0 } : own,
  )

  const { couponPromotionAmount, promotionAmount, wipeZero } = sale.order
  const { discount, couponGoods } = since
  const goods = goodsAmounts(sale.orderGood, (line) => line.trueAmount)
  const takesCoupon = (sn: string) => !couponGoods || couponGoods.includes(sn)
  const ofCoupon = mapAmounts(goods, (amount, sn) => (takesCoupon(sn) ? amount : 0))
  const lessCoupon = without(goods, spreadOver(couponPromotionAmount, ofCoupon))
  // The freight was paid too, but does not come back.
  const cost = without(lessCoupon, spreadOver(add(promotionAmount, wipeZero, discount), lessCoupon))
  const refunded = without(cost, refunds.reduce(withoutRefund, cost))
  const { neverPaid, isPaidUnnamed } = neverPaidOf(sale, { ...since, returns })
  const left = leftOfSource({ goods, due: cost, refunded, neverPaid }, returns)
  return { ...left, isPaidUnnamed }
}

/**
 * The sale as far as the draft of its return tells of it: with what the draft had paid out, and no more. One that
 * had paid out all needs none.
 */
export function saleOfDraft(
  draft: Omit<Return, 'source'>,
  paidOut: number,
): SourceMoney | undefined {
  const { lines, policy, header } = draft
  const goods = goodsAmounts(lines.filter(isReturned), (line) => lineAmount(line, policy))
  const { due, wipeZero } = returnMoney(draft)
  const rounded = returnMoney({ ...draft, header: { otherCost: header.otherCost } })
  const letOff = wipeZero === rounded.wipeZero ? 0 : wipeZero
  if (due <= paidOut && letOff === 0) return undefined
  const left = without(goods, spreadOver(due < 0 ? -letOff : letOff, goods))
  return { goods, due: left, neverPaid: leftOrZero(inAll(left), paidOut), paidByDraft: paidOut }
}
