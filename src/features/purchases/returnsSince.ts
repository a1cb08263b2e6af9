import { goodsAmounts } from '@/domain/documents/rules/sourceMoney'
import { ORDER_STATE } from '@/domain/documents/types'
import { allPages } from '@/foundation/core/http/allPages'
import { periodQuery } from '@/foundation/widgets'
import { getPurchase, getPurchasePage } from './api'
import { PURCHASE_RETURN } from './kinds'
import type { PurchaseDetail, PurchaseLine, PurchaseOrder } from './types'

/** The returns of a purchase, with those that name none and so may be of it. No row of a list tells which. */
export async function getReturnsSince({
  purchaseSn,
  supplierId,
  businessTime,
}: Partial<PurchaseOrder>): Promise<PurchaseDetail[]> {
  const since = { ...periodQuery({ begin: businessTime }), state: ORDER_STATE.sold }
  const rows = await allPages((page) =>
    getPurchasePage(PURCHASE_RETURN, { page, supplierId, ...since }),
  )
  const returns = await Promise.all(rows.map((row) => getPurchase(PURCHASE_RETURN, row.purchaseSn)))
  return returns.filter(
    ({ order: { sourceSn } }) => !sourceSn || !purchaseSn || sourceSn === purchaseSn,
  )
}

const quantitiesOf = (lines: readonly PurchaseLine[]) =>
  goodsAmounts(lines, (line) => line.quantity)

/** In main units, what a purchase has brought, and what of these goods its returns have taken back. */
export function wayBackOf(bought: readonly PurchaseLine[], returns: readonly PurchaseDetail[]) {
  const wentBack = quantitiesOf(returns.flatMap((one) => one.orderGood))
  return Object.entries(quantitiesOf(bought)).map(([goodsSn, quantity]) => ({
    goodsSn,
    bought: quantity,
    wentBack: wentBack[goodsSn] ?? 0,
  }))
}
