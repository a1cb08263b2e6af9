/*
 * Builds the rows that lead from the goods of a saved order to the amount due. The line totals
 * come first, then what was taken off or added, then the due amount in bold. Parts that are zero
 * leave a gap instead of a row.
 */
import { deductionText } from '@/domain/documents/deductionText'
import { getTotalAmount } from '@/domain/documents/rules/savedDocuments'
import { hasCents } from '@/foundation/core/numbers/money'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { Detail, WithGaps } from '@/foundation/widgets'
import { moneyTexts, type OrderKind } from './orderKinds'
import { isSold, moneyWaysOf } from './rules/exchange'
import { saleReturnCalcTotalAmount } from './rules/savedOrders'
import type { OrderDetail } from './types'

export const amountRow = (label: string, amount: number): Detail => ({
  label,
  amount,
  money: hasCents(amount),
})

/**
 * Zero gives `false`, one of the gaps that `WithGaps` allows.
 */
const takenOff = (label: string, amount: number) =>
  amount !== 0 && { label, text: deductionText(amount) }

/**
 * A return that also hands out goods gets two rows, one for each direction. Any other order gets
 * one.
 */
function lineTotals(
  { isReturn }: Pick<OrderKind, 'isReturn'>,
  { order, orderGood }: OrderDetail,
): WithGaps<Detail> {
  if (!isReturn || !orderGood.some(isSold)) {
    // The sign is dropped: a total of -30 is shown as 30.
    return [amountRow('商品合计', Math.abs(order.totalAmount))]
  }
  // Summed anew from the lines, as the order's single total cannot tell the two directions apart.
  const totals = saleReturnCalcTotalAmount(orderGood, ServerConfig.pricePrecision)
  return [
    amountRow(`退货合计（数量 ${totals.returnTotalQuantity}）`, totals.returnTotalAmount),
    amountRow(`换货合计（数量 ${totals.saleTotalQuantity}）`, totals.saleTotalAmount),
  ]
}

/** From the sum of the lines to the amount due. */
export function dueRows(kind: Pick<OrderKind, 'isReturn'>, detail: OrderDetail): WithGaps<Detail> {
  const { order, orderGood } = detail
  return [
    ...lineTotals(kind, detail),
    takenOff('优惠券', order.couponPromotionAmount),
    takenOff('积分抵扣', order.promotionAmount),
    order.otherCost !== 0 && amountRow(order.otherAccountItemName || '其他费用', order.otherCost),
    takenOff('抹零', order.wipeZero),
    {
      ...amountRow(moneyTexts(moneyWaysOf(order, orderGood)).due, getTotalAmount(order)),
      strong: true,
    },
  ]
}
