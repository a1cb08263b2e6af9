import { defineWindow } from '@/foundation/platform'

// What an editor of a goods item lets the user set in a window of its own. Each works on copies,
// and answers once the user has confirmed. Where it is given `goodsList`, those are the item's SKUs,
// and it answers all of them.

/** The three prices of every SKU: by unit, or of each SKU by itself. */
export const openGoodPriceControl = defineWindow(() => import('./skuFields/PriceControl.vue'))

/** One kind of price in each unit. */
export const openMultiUnitPrice = defineWindow(() => import('./skuFields/UnitPrices.vue'))

/** A goods number for each spec combination. */
export const openSkuNumbers = defineWindow(() => import('./skuFields/SkuNumbers.vue'))

/** A barcode for each unit of each spec combination. */
export const openSkuBarCodes = defineWindow(() => import('./skuFields/SkuBarCodes.vue'))

/** A SKU that the goods item does not have yet, for one row of the paper. */
export const openAddSingle = defineWindow(() => import('./newSku/NewSku.vue'))

/** The specs of the goods item, without their values: a row gets those with its SKU. */
export const openUpdateProperty = defineWindow(() => import('./specs/ItemSpecs.vue'))

/** The units of the goods item, and how they convert. */
export const openUpdateUnit = defineWindow(() => import('./units/ItemUnits.vue'))
