import type { LinePrices, SentPurchaseLine } from '@/features/purchases/saveTypes'
import { multiply, pricePrecisionOf } from '../books/amounts'
import type { SupplierRow } from '../books/suppliers'
import type { StoredLine } from '../books/types'
import { refuseMissing } from '../documents/orderLines'
import { endpoint } from '../frame/area'
import { type Database, IN_LIST } from '../frame/database'
import { ok } from '../frame/replies'
import { percentOf } from '../lines/agreedPrice'
import type { PurchaseKind } from './kinds'

const LAST_LINE = `
  SELECT documentLines.id FROM documentLines CROSS JOIN documents ON documents.id = documentId
  WHERE goodsId = goodsUnits.goodsId AND unitId = goodsUnits.unitId
    AND +kind = 'purchase' AND state = 2 AND supplierId = ?
  ORDER BY businessTime DESC, documentLines.id DESC LIMIT 1`

const PRICES = `
  SELECT goodsUnits.goodsId AS goodId, goodsUnits.unitId, factoryPrice AS thisFactoryPrice,
    last.price AS supplierPrice, last.truePrice AS supplierTruePrice
  FROM goodsUnits LEFT JOIN documentLines AS last ON last.id = (${LAST_LINE})
  WHERE goodsUnits.goodsId ${IN_LIST}`

interface SupplierPriceRow {
  goodId: number
  unitId: number
  thisFactoryPrice: number
  supplierPrice: number | null
  supplierTruePrice: number | null
}

/** What these SKUs cost by their record, and what this supplier charged last, unit by unit. */
export const supplierPriceRows = (db: Database, supplierId: number, goodsIds: number[]) =>
  db.all<SupplierPriceRow>(PRICES, supplierId, JSON.stringify(goodsIds))

interface Bought {
  kind: PurchaseKind
  supplier: Pick<SupplierRow, 'id' | 'discount'>
  /** The lines of its draft, and of the purchase whose goods go back. */
  earlier: readonly StoredLine[]
}

/**
 * Of a line that comes without prices, as its buyer is not told any: it costs what it did before. Otherwise
 * what goes back costs what the supplier was last paid for it, and all else the price of its record, less his
 * discount.
 */
export function untoldPrices(
  db: Database,
  { kind, supplier, earlier }: Bought,
  { goodId, unitId }: Pick<SentPurchaseLine, 'goodId' | 'unitId'>,
): LinePrices {
  const before = earlier.find((line) => line.goodsId === goodId && line.unitId === unitId)
  if (before) {
    const { price, discount, truePrice } = before
    return { price, discount, truePrice }
  }
  const rows = supplierPriceRows(db, supplier.id, [goodId])
  const { thisFactoryPrice, supplierPrice, supplierTruePrice } =
    rows.find((row) => row.unitId === unitId) ?? refuseMissing(db, goodId)
  if (kind === 'purchaseReturn' && supplierPrice !== null && supplierTruePrice !== null)
    return {
      price: supplierPrice,
      discount: percentOf(supplierPrice, supplierTruePrice),
      truePrice: supplierTruePrice,
    }
  const places = pricePrecisionOf(db)
  const price = multiply(thisFactoryPrice, 1, places)
  const truePrice = multiply(multiply(price, 0.01, 12), supplier.discount, places)
  return { price, discount: supplier.discount, truePrice }
}

/** A buyer who may not see purchase prices gets none, and types her own. */
export const supplierPricesEndpoint = endpoint(
  '/admin/inner/orders/purchase/getSupplierWithPrices.ac',
  ({ db, input, user }) => {
    if (!user.can('purchaseOrderPurchasePrice')) return ok([])
    const goodIds = input.list('goodIds').map(Number)
    return ok(supplierPriceRows(db, input.number('supplierId') ?? 0, goodIds))
  },
)
