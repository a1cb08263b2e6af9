import { goodsAmounts } from '@/domain/documents/rules/sourceMoney'
import { ORDER_STATE } from '@/domain/documents/types'
import { periodQuery } from '@/foundation/widgets'
import { getPurchase, getPurchasePage } from './api'
import { PURCHASE_RETURN } from './kinds'
import type { PurchaseDetail, PurchaseLine, PurchaseOrder } from './types'

/** Of all his purchases: neither a return's row nor a payment names the purchase that it lowers. */
export async function getReturnsSince({ supplierId, businessTime }: Partial<PurchaseOrder>) {
  const since = { ...periodQuery({ begin: businessTime }), state: ORDER_STATE.sold }
  const { rows } = await getPurchasePage(PURCHASE_RETURN, { page: 1, supplierId, ...since })
  return rows
}

const quantitiesOf = (lines: readonly PurchaseLine[]) =>
  goodsAmounts(lines, (line) => line.quantity)

/**
 * In main units, what a purchase has brought, and what of these goods went back with the returns since.
 * One that names no purchase may be of this one.
 */
export async function getWayBack(
  { order: { purchaseSn }, orderGood }: PurchaseDetail,
  rows: Awaited<ReturnType<typeof getReturnsSince>>,
) {
  const returns = await Promise.all(rows.map((row) => getPurchase(PURCHASE_RETURN, row.purchaseSn)))
  const ofThis = returns.filter(
    ({ order: { sourceSn } }) => !sourceSn || !purchaseSn || sourceSn === purchaseSn,
  )
  const wentBack = quantitiesOf(ofThis.flatMap((one) => one.orderGood))
  return Object.entries(quantitiesOf(orderGood)).map(([goodsSn, quantity]) => ({
    goodsSn,
    bought: quantity,
    wentBack: wentBack[goodsSn] ?? 0,
  }))
}
