import { uniqueArray } from '@/foundation/core/collections/collections'
import type { Figure, ImportSku, SkuPrices } from '../types'

// What the windows for prices, numbers and barcodes do to a goods item's SKUs.

/** The first SKU of each spec combination; its other units follow it. */
export const oneOfEachSpec = (skus: readonly ImportSku[]) =>
  uniqueArray(skus, ({ propertyKey = '' }) => propertyKey)

/** The first SKU in each unit. One without a unit counts as a unit of its own. */
export const oneOfEachUnit = (skus: readonly ImportSku[]) =>
  uniqueArray(skus, ({ unitId }) => unitId || 0)

export const isInUnit = (sku: Pick<ImportSku, 'unitId'>, unitId?: number) =>
  (sku.unitId || 0) === (unitId || 0)

export const changeSkus = (
  skus: readonly ImportSku[],
  isMeant: (sku: ImportSku) => boolean,
  fields: Partial<ImportSku>,
) => skus.map((sku) => (isMeant(sku) ? { ...sku, ...fields } : sku))

/** All units of a spec combination bear its number. */
export const withSpecNumber = (skus: readonly ImportSku[], row: ImportSku, goodsSn: string) =>
  changeSkus(skus, ({ propertyKey = '' }) => propertyKey === (row.propertyKey ?? ''), { goodsSn })

export const withUnitPrice = (
  skus: readonly ImportSku[],
  unitId: number | undefined,
  kind: keyof SkuPrices,
  price: Figure,
) => changeSkus(skus, (sku) => isInUnit(sku, unitId), { [kind]: price })
