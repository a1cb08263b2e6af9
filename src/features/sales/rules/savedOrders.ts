import { type DocumentStatus, getTotalAmount } from '@/domain/documents/rules/savedDocuments'
import { ORDER_STATE } from '@/domain/documents/types'
import {
  leftOrZero,
  product,
  roundHalfUp,
  sum,
  sumBy,
  toBig,
  toNumber,
} from '@/foundation/core/numbers/exact'
import { isSold } from './exchange'
import type { RelatedOrders } from '../saleList/types'
import type { OrderGood, SaleOrder } from '../types'
import {
  type CombinedPay,
  staysAsIs,
  totalPaid,
  withPrepaid,
} from '@/domain/documents/rules/payments'

/** A sale that was made from an order of the micro-shop. */
export const isFromShop = (order?: { preOrdersType?: number | null }) => order?.preOrdersType === 1

/** The payments of an order. Of a shop's sale they are marked where its buyers may have made them. */
export const paymentsOf = (
  order: { preOrdersType?: number | null },
  pays: readonly CombinedPay[],
): CombinedPay[] => (isFromShop(order) ? withPrepaid(pays) : [...pays])

interface PaidOrder {
  state?: number | null
  preOrdersType?: number | null
  alreadyPaid?: number
}

/**
 * The payments of an order that have come in, and their sum where that is known. A draft only plans
 * its payments, but for what was collected online or may have come with its shop orders.
 */
export function moneyIn(order: PaidOrder, pays: readonly CombinedPay[]) {
  const { state, alreadyPaid } = order
  if (state !== ORDER_STATE.draft) return { alreadyPaid, pays }
  const come = paymentsOf(order, pays).filter(staysAsIs)
  return { alreadyPaid: totalPaid(come) || undefined, pays: come }
}

interface Paid {
  order: Pick<SaleOrder, 'trueTotalAmount' | 'otherCost' | 'wipeZero' | 'alreadyPaid'>
  saleCombinedPays: readonly Pick<CombinedPay, 'amount'>[]
}

/**
 * What receipts have settled of an order since it was paid, given what is open on it now: less than
 * nothing where the order has become smaller since. `isTurned`: its payments went against what was due.
 */
export function settledSince(
  { order, saleCombinedPays }: Paid,
  openAmount: number,
  isTurned = false,
): number {
  const paid =
    saleCombinedPays.length > 0
      ? sumBy(saleCombinedPays, (pay) => pay.amount)
      : toBig(order.alreadyPaid)
  const accountedFor = paid
    .abs()
    .times(isTurned ? -1 : 1)
    .plus(openAmount)
  return leftOrZero(getTotalAmount(order), accountedFor)
}

/**
 * What an order asks for: what is listed as open on it, but no more than is owed in all. A cloud may list all that
 * payments and receipts have `left`, though her balance has covered some of it. Where the order does not tell what they
 * have left, the list does.
 */
export function askedFor(listed: number, owedInAll = Infinity, left = listed) {
  const owed = Math.min(listed, Math.max(owedInAll, 0))
  return { owed, left, covered: leftOrZero(left, owed) }
}

interface Stored {
  order: Pick<SaleOrder, 'state' | 'isAssociationWout'>
  orderGood: readonly { unitQuantity: number; outUnitNumber?: number }[]
}

/** An order that is linked to a store-out waits until all of its lines have left. */
export function waitingStatus({ order, orderGood }: Stored): DocumentStatus | undefined {
  if (order.state !== ORDER_STATE.sold || order.isAssociationWout !== 'true') return undefined
  if (orderGood.every((line) => (line.outUnitNumber ?? 0) >= line.unitQuantity)) return undefined
  const text = orderGood.some((line) => line.outUnitNumber) ? '部分出库' : '待出库'
  return { text, tone: 'warning' }
}

/** In main units, what of a sold line has left the warehouse: all, unless it is known that some still waits. */
export const quantityOut = (
  { isAssociationWout }: Pick<SaleOrder, 'isAssociationWout'>,
  { quantity, outNumber = quantity }: Pick<OrderGood, 'quantity' | 'outNumber'>,
): number => (isAssociationWout === 'true' ? outNumber : quantity)

/** Whether a goods item is kept in batches, and every line of it names its own. */
export const isShowGoodsBatchIcon = (
  lines: readonly Pick<OrderGood, 'batchEnable' | 'batchId' | 'batchSn'>[],
): boolean =>
  lines[0]?.batchEnable === 1 && lines.every(({ batchId, batchSn }) => batchId && batchSn)

type Traded = Pick<OrderGood, 'type' | 'truePrice' | 'unitQuantity'>

/** A return's goods that came back, and those that were given in exchange. */
export function saleReturnCalcTotalAmount(lines: readonly Traded[], pricePrecision: number) {
  const totalsOf = (some: Traded[]) => ({
    quantity: toNumber(sumBy(some, (line) => line.unitQuantity)),
    amount: toNumber(
      sum(
        some.map((line) => roundHalfUp(product(line.truePrice, line.unitQuantity), pricePrecision)),
      ),
    ),
  })
  const sold = totalsOf(lines.filter(isSold))
  const returned = totalsOf(lines.filter((line) => !isSold(line)))
  return {
    saleTotalQuantity: sold.quantity,
    saleTotalAmount: sold.amount,
    returnTotalQuantity: returned.quantity,
    returnTotalAmount: returned.amount,
  }
}

/** The store-outs that the user is asked to revoke along. With other documents, the back end decides. */
export function storeOutsToRevoke(related: RelatedOrders = {}): string[] {
  const { afterSalesSn, receiptSnList, outSnList } = related
  return afterSalesSn?.length || receiptSnList?.length ? [] : (outSnList ?? [])
}

/** The retail checkout has one line for each unit of a goods item, and cannot take such lines. */
export function hasRepeatedUnit(lines: readonly Pick<OrderGood, 'goodsSn' | 'unitId'>[]): boolean {
  return new Set(lines.map(({ goodsSn, unitId }) => `${goodsSn}-${unitId}`)).size < lines.length
}
