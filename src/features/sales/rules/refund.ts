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
  sharesOfReturn,
  type SourceMoney,
  without,
} from '@/domain/documents/rules/returnMoney'
import { isFromBalance } from '@/domain/documents/rules/payWays'
import type { OrderDetail, OrderGood, SaleOrder } from '../types'
import type { MoneyWays } from './exchange'

export type SettledSale = Required<SourceMoney>

interface Sale extends Pick<OrderDetail, 'saleCombinedPays'> {
  order: Pick<SaleOrder, 'wipeZero' | 'couponPromotionAmount' | 'promotionAmount' | 'receiptRemain'>
  orderGood: readonly Pick<OrderGood, 'goodsSn' | 'trueAmount'>[]
}

/** Money that was paid for a sale and is not in the till. */
export interface PaidElsewhere {
  amount: number
  /** What the goods came to that it has paid for. Without them it has paid for all alike. */
  goods?: GoodsAmounts
  /** These have come back with it, and it leaves the others alone. */
  isReturned?: boolean
}

/** Each goods item's part of an amount that has paid for them, and for no more than they came to. */
function partsOf(amount: number, goods: GoodsAmounts): GoodsAmounts {
  const total = sum(goods.values())
  const paid = Math.min(amount, toNumber(total))
  return new Map([...goods].map(([sn, own]) => [sn, toNumber(quotient(product(paid, own), total))]))
}

/** What is left of that in the till. */
function withoutElsewhere(inTill: GoodsAmounts, { amount, goods = inTill }: PaidElsewhere) {
  const left = [...inTill].map(([sn, own]) => [sn, Math.min(own, goods.get(sn) ?? 0)] as const)
  return without(inTill, partsOf(amount, new Map(left)))
}

export function settledSaleOf(
  { order, orderGood, saleCombinedPays }: Sale,
  /** What the ledger has open on it, what its receipts have let off, and what went back online. */
  {
    open = order.receiptRemain,
    discount = 0,
    refunds = [],
  }: { open?: number; discount?: number; refunds?: readonly PaidElsewhere[] },
): SettledSale {
  const { couponPromotionAmount, promotionAmount, wipeZero } = order
  const goods = goodsAmounts(orderGood, (line) => line.trueAmount)
  const letOff = add(couponPromotionAmount, promotionAmount, wipeZero, discount)
  // What came with the order may have paid its freight too, which does not come back.
  const cost = partsOf(less(toNumber(sum(goods.values())), letOff), goods)
  // Her balance comes last: it has not paid for goods that were refunded.
  const fromBalance = { amount: totalPaid(saleCombinedPays.filter(isFromBalance)) }
  const inTill = [...refunds, fromBalance].reduce(withoutElsewhere, cost)
  const stillOut = refunds.reduce(
    (left, refund) => (refund.isReturned && refund.goods ? without(left, refund.goods) : left),
    goods,
  )
  // Parts such as thirds may add up to a hair less than the whole, which would then be paid out.
  const mostOpen = roundHalfUp(sum(inTill.values()), 6)
  // What was paid beyond the sale is below 0 there. Its goods cost no more for that.
  const stillOpen = Math.min(Math.max(open, 0), mostOpen)
  const refundedBack = without(goods, stillOut)
  return { goods, letOff, notInTill: without(cost, inTill), refundedBack, open: stillOpen }
}

/** The sale after earlier returns. What each has not paid out lowered the debt, or was not in the till. */
export function afterReturns(
  sold: SettledSale,
  returns: readonly { comesBack: GoodsAmounts; notPaidOut: number }[],
  /** Her whole debt: receipts that name no order leave the sale open. */
  { owed = sold.open, places }: { owed?: number; places: number },
): SettledSale {
  // A buyer's return may have been revoked since.
  const cameBack = (sn: string) =>
    toNumber(sumBy(returns, ({ comesBack }) => comesBack.get(sn) ?? 0))
  const refundedBack = new Map(
    [...sold.refundedBack].map(([sn, amount]) => [sn, Math.min(amount, cameBack(sn))]),
  )
  const sale = { ...sold, refundedBack }
  const lowered = sumBy(returns, ({ comesBack, notPaidOut }) => {
    const kept = sharesOfReturn({ ...sale, open: 0 }, comesBack, { places }).notPaidOut
    return less(notPaidOut, kept)
  })
  // Goods that had been refunded before they came back are not paid out either, and lower no debt.
  const byDebt = less(toNumber(lowered), sum(refundedBack.values()))
  return { ...sale, open: Math.min(less(sale.open, byDebt), Math.max(owed, 0)) }
}

/**
 * What stays open of a draft whose sale is not known. Unless all of its goods had been paid for, what
 * it has grown by stays open too: that may be of the same sale. One that she pays for tells nothing of
 * the goods that come back.
 */
export function openInDraft(
  draft: MoneyWays & { due: number; paid: number; isLetOff: boolean },
  due: number,
): number {
  const paidOut = draft.isPaidToShop ? 0 : draft.paid
  const left = draft.isDueToShop ? 0 : less(draft.due, paidOut)
  const isAllPaid = left === 0 && !draft.isLetOff
  return isAllPaid ? 0 : add(left, less(due, draft.due))
}
