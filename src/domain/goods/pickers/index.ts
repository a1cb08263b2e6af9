export { showBarcodeInfo } from './barcodeInfo'
export { pickBrand, pickBrands } from './brands'
export { pickCategories, pickCategory } from './categories'
export { pickUnit } from './units'
export {
  brandFilter,
  categoryFilter,
  oneGoodsFilter,
  saleStateFilter,
  unitFilter,
} from './filterFields'
