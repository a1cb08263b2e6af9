import {
  add,
  less,
  product,
  quotient,
  roundHalfUp,
  sum,
  sumBy,
  toNumber,
} from '@/foundation/core/numbers/exact'
import { totalPaid } from '@/domain/documents/rules/payments'
import {
  type GoodsAmounts,
  goodsAmounts,
  mapAmounts,
  restOnAccount,
  type Return,
  returnMoney,
  sharesOfReturn,
  type SourceMoney,
  without,
} from '@/domain/documents/rules/returnMoney'
import { isFromBalance } from '@/domain/documents/rules/payWays'
import { lineAmount } from '@/domain/lines/rules/lines'
import type { OrderDetail, OrderGood, SaleOrder } from '../types'
import { isReturned } from './exchange'

export type SettledSale = Required<Omit<SourceMoney, 'partyId' | 'partyName' | 'mostPaid'>>

interface Sale extends Pick<OrderDetail, 'saleCombinedPays'> {
  order: Pick<SaleOrder, 'wipeZero' | 'couponPromotionAmount' | 'promotionAmount' | 'receiptRemain'>
  orderGood: readonly Pick<OrderGood, 'goodsSn' | 'trueAmount'>[]
}

/** Money that was paid for a sale, and has gone back online or came from the client's balance. */
interface PaidElsewhere {
  amount: number
  /** What it has paid for, where that was not all of the sale. */
  goods?: GoodsAmounts
  /** These goods came back when the money did. */
  isReturned?: boolean
}

/** Spreads an amount over goods by what each came to. They take no more than they came to in all. */
function partsOf(amount: number, goods: GoodsAmounts): GoodsAmounts {
  const total = sum(Object.values(goods))
  const paid = Math.min(amount, toNumber(total))
  return mapAmounts(goods, (own) => toNumber(quotient(product(paid, own), total)))
}

/** What is in the till for each goods item, once that money is taken out. */
function withoutElsewhere(inTill: GoodsAmounts, { amount, goods = inTill }: PaidElsewhere) {
  const left = mapAmounts(inTill, (own, sn) => Math.min(own, goods[sn] ?? 0))
  return without(inTill, partsOf(amount, left))
}

export function settledSaleOf(
  { order, orderGood, saleCombinedPays }: Sale,
  /** What its receipts have let off, and what went back online. */
  { discount = 0, refunds = [] }: { discount?: number; refunds?: readonly PaidElsewhere[] },
): SettledSale {
  const { couponPromotionAmount, promotionAmount, wipeZero } = order
  const goods = goodsAmounts(orderGood, (line) => line.trueAmount)
  const total = toNumber(sum(Object.values(goods)))
  // A coupon may be worth more than the goods that it pays for.
  const promotions = Math.min(add(couponPromotionAmount, promotionAmount), total)
  const letOff = add(promotions, wipeZero, discount)
  // The freight was paid too, but does not come back.
  const cost = partsOf(less(total, letOff), goods)
  // Her balance comes last: it has not paid for goods that were refunded.
  const fromBalance = { amount: totalPaid(saleCombinedPays.filter(isFromBalance)) }
  const inTill = [...refunds, fromBalance].reduce(withoutElsewhere, cost)
  const stillOut = refunds.reduce(
    (left, refund) => (refund.isReturned && refund.goods ? without(left, refund.goods) : left),
    goods,
  )
  // Rounded, as parts such as thirds add up to slightly less than the whole.
  const mostOpen = roundHalfUp(sum(Object.values(inTill)), 6)
  // Below 0 where more was paid than the sale came to.
  const stillOpen = Math.min(Math.max(order.receiptRemain, 0), mostOpen)
  const refundedBack = without(goods, stillOut)
  return { goods, letOff, notInTill: without(cost, inTill), refundedBack, open: stillOpen }
}

/** The sale after earlier returns. What they did not pay out has lowered its debt, unless it was not in the till. */
export function afterReturns(
  sold: SettledSale,
  returns: readonly { comesBack: GoodsAmounts; notPaidOut: number }[],
  /** What she owes in all. A receipt that names no order lowers only this. */
  { owed = sold.open, places }: { owed?: number; places: number },
): SettledSale {
  // No more than the returns brought back: one of them may have been revoked.
  const cameBack = (sn: string) => toNumber(sumBy(returns, ({ comesBack }) => comesBack[sn] ?? 0))
  const refundedBack = mapAmounts(sold.refundedBack, (amount, sn) => Math.min(amount, cameBack(sn)))
  const sale = { ...sold, refundedBack }
  const lowered = sumBy(returns, ({ comesBack, notPaidOut }) => {
    const kept = sharesOfReturn({ ...sale, open: 0 }, comesBack, { places }).notPaidOut
    return less(notPaidOut, kept)
  })
  // Nor does what was refunded before it came back lower the debt.
  const byDebt = less(toNumber(lowered), sum(Object.values(refundedBack)))
  return { ...sale, open: restOnAccount(less(sale.open, byDebt), owed) }
}

/**
 * The sale as far as the draft of its return tells of it. Unless that had paid out all, what is added to it
 * counts as unpaid too.
 */
export function saleOfDraft(draft: Omit<Return, 'source'>, paidOut: number): SourceMoney {
  const { lines, policy, header } = draft
  const goods = goodsAmounts(lines.filter(isReturned), (line) => lineAmount(line, policy))
  const stored = { ...draft, source: { goods } }
  const { due, wipeZero } = returnMoney(stored)
  const rounded = returnMoney({ ...stored, header: { otherCost: header.otherCost } })
  const letOff = wipeZero === rounded.wipeZero ? 0 : wipeZero
  const open = less(due, paidOut)
  const mostPaid = open || letOff ? paidOut : undefined
  return { goods, letOff: due < 0 ? -letOff : letOff, open, mostPaid }
}
