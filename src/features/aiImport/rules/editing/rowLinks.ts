import { isSet } from '@/domain/goods/rules/unitPrices'
import { toNumber } from '@/foundation/core/numbers/exact'
import {
  type Figure,
  type ImportItem,
  type ImportRow,
  type ImportSku,
  type SkuIdentity,
  SINGLE_RELATION_TYPE,
} from '../../types'
import { isSameSku, NO_PRICES, paidFor, setSkuList } from '../skus'
import { namesSameSpecs } from '../specs'

// A row of the paper says what the SKU says that it stands for, whatever becomes of the SKU.

export const mainUnitOf = ({ unitInfoList }: Pick<ImportItem, 'unitInfoList'>) =>
  unitInfoList.find(({ main }) => main === 1)

export const linkedRows = ({ goodsList }: ImportItem) => goodsList.filter(({ related }) => related)

/** The row keeps what the paper alone says: its quantity and its price. */
const asSku = (row: ImportRow, sku: ImportSku): ImportRow => ({
  ...row,
  ...sku,
  related: sku.isNew ? SINGLE_RELATION_TYPE.add : SINGLE_RELATION_TYPE.relation,
})

/** The row waits with the specs and the unit that it had, as she may have put them right. */
const withoutLink = (row: ImportRow): ImportRow => ({
  ...row,
  ...NO_PRICES,
  related: false,
  checked: false,
  isNew: true,
  goodsSn: '',
  propertyKey: '',
  skuProperty: '',
  skuEnable: 0,
})

export const namesOneUnit = ({ goodsList }: ImportItem) =>
  new Set(goodsList.map(({ originItem }) => originItem.unitName)).size === 1

/** The unit that the row counts in by its name. One that names none counts in the main unit. */
export const namedUnitOf = (item: ImportItem, { unitName, main, originItem }: ImportRow) =>
  item.unitInfoList.find((unit) => unitName && unit.unitName === unitName) ??
  (main && !originItem.unitName ? mainUnitOf(item) : undefined)

/** Where new goods lack what the paper calls their only unit, it means the main unit. */
export const unitOfRow = (item: ImportItem, row: ImportRow) =>
  namedUnitOf(item, row) ??
  (row.main && !item.goodsRelationType && namesOneUnit(item) ? mainUnitOf(item) : undefined)

/** The rows follow their SKUs. One whose SKU is gone waits for the user again. */
export const withSkus = (item: ImportItem, skuList: ImportSku[]): ImportItem => ({
  ...item,
  skuList,
  goodsList: item.goodsList.map((row) => {
    if (!row.related) return row
    const sku = skuList.find((one) => isSameSku(one, row))
    return sku ? asSku(row, sku) : withoutLink(row)
  }),
})

export const rebuilt = (item: ImportItem, row?: ImportRow) => withSkus(item, setSkuList(item, row))

const isSamePrice = (a: Figure, b: Figure) => isSet(a) && isSet(b) && toNumber(a) === toNumber(b)

/** What a new SKU costs by this row: the first one says it, or any where no price is known yet. */
function priceToldBy(row: ImportRow, item: ImportItem, sku: ImportSku): Figure {
  const isFirst = !linkedRows(item).some((one) => isSameSku(one, sku))
  const isTold = !isSet(sku.factoryPrice) || (isFirst && !item.goodsRelationType)
  return sku.isNew && isTold ? paidFor(row) : ''
}

/** Whether new goods have another SKU in this unit, at another price. */
const hasOtherPrice = (item: ImportItem, sku: ImportSku, price: Figure) =>
  !item.goodsRelationType &&
  item.skuList.some(
    (one) =>
      one.unitId === sku.unitId &&
      !isSameSku(one, sku) &&
      isSet(one.factoryPrice) &&
      !isSamePrice(one.factoryPrice, price),
  )

/** The price that came with a row leaves its SKU with it. Whoever stays there tells another. */
function withoutPriceOf(row: ImportRow, item: ImportItem): ImportItem {
  if (!row.related) return item
  const sharesPrice = (one: SkuIdentity) =>
    item.skuPriceEnable ? isSameSku(one, row) : one.unitId === row.unitId
  const staying = linkedRows(item).find((one) => one !== row && sharesPrice(one))
  const factoryPrice = staying ? paidFor(staying) : ''
  return {
    ...item,
    skuList: item.skuList.map((one) =>
      one.isNew && sharesPrice(one) && isSamePrice(one.factoryPrice, paidFor(row))
        ? { ...one, factoryPrice }
        : one,
    ),
  }
}

/** Other rows that print the same barcode. Where two SKUs have one, the save asks. */
const othersWithBarCode = ({ goodsList }: ImportItem, row: ImportRow) =>
  goodsList.filter((one) => one !== row && one.originItem.barCode === row.originItem.barCode)

/** The SKU that has the barcode of this row, and not from another. */
function bearerOf(item: ImportItem, row: ImportRow): ImportSku | undefined {
  const { barCode } = row.originItem
  const others = othersWithBarCode(item, row)
  const isFromAnother = (sku: ImportSku) => others.some((one) => isSameSku(one, sku))
  return item.skuList.find((sku) => barCode && sku.barCode === barCode && !isFromAnother(sku))
}

/** A printed barcode takes the place of none, or of a given one where it is printed for no other SKU. */
function withBarCodeOf(row: ImportRow, item: ImportItem, place: SkuIdentity): ImportItem {
  const { barCode } = row.originItem
  if (!barCode || bearerOf(item, row)) return item
  const isOnlyHere = othersWithBarCode(item, row).every((one) => isSameSku(one, place))
  const isOpen = (sku: ImportSku) =>
    !sku.barCode || (isOnlyHere && sku.barCode === sku.givenBarCode)
  const skuList = item.skuList.map((sku) =>
    sku.isNew && isSameSku(sku, place) && isOpen(sku) ? { ...sku, barCode } : sku,
  )
  return { ...item, skuList }
}

/**
 * The printed barcode goes with its row to other specs, and keeps its unit. The SKU that it leaves has
 * that of a row that stays, or none.
 */
function withMovedBarCode(row: ImportRow, item: ImportItem, target: SkuIdentity): ImportItem {
  const bearer = bearerOf(item, row)
  const hasItsSpecs = ({ propertyName }: ImportRow) => propertyName === bearer?.propertyName
  const isLeft = hasItsSpecs(row) && target.propertyKey !== bearer?.propertyKey
  if (!bearer?.isNew || !isLeft) return withBarCodeOf(row, item, target)
  const skuList = item.skuList.map((sku) => (sku === bearer ? { ...sku, barCode: '' } : sku))
  const staying = linkedRows(item).filter((one) => one !== row && hasItsSpecs(one))
  const left = staying.reduce((result, one) => withBarCodeOf(one, result, bearer), {
    ...item,
    skuList,
  })
  return withBarCodeOf(row, left, { ...target, unitId: bearer.unitId })
}

/** Where new goods cost different amounts in one unit, the SKUs have prices of their own. */
export function linkRow(before: ImportItem, place: number, target: SkuIdentity): ImportItem {
  const row = before.goodsList[place]
  if (!row) return before
  const left = isSameSku(row, target) ? before : withoutPriceOf(row, before)
  const item = withMovedBarCode(row, left, target)
  const sku = item.skuList.find((one) => isSameSku(one, target))
  if (!sku) return before
  const price = priceToldBy(row, item, sku)
  const linked = { ...sku, ...(isSet(price) && { factoryPrice: price }) }
  return {
    ...item,
    skuPriceEnable: item.skuPriceEnable || (isSet(price) && hasOtherPrice(item, sku, price)),
    skuList: item.skuList.map((one) => (one === sku ? linked : one)),
    goodsList: item.goodsList.map((one) =>
      one === row ? { ...asSku(row, linked), checked: true } : one,
    ),
  }
}

/** Specs that were given to a row by mistake are gone with those of the goods. */
const namedSpecsOf = ({ skuEnable }: ImportItem, { propertyName, originItem }: ImportRow) =>
  skuEnable || originItem.propertyName ? propertyName : ''

/** A row that names just what a SKU is needs no link by hand. */
export function linkNamedRows(item: ImportItem, unitOf = unitOfRow): ImportItem {
  const linked = item.goodsList.reduce((result, row, place) => {
    const unit = unitOf(item, row)
    const namesUnit = row.originItem.unitName !== '' || item.unitInfoList.length > 0
    if (row.related || (!unit && namesUnit)) return result
    const sku = result.skuList.find(
      ({ unitId, propertyName }) =>
        unitId === unit?.unitId && namesSameSpecs(propertyName, namedSpecsOf(item, row)),
    )
    return sku ? linkRow(result, place, sku) : result
  }, item)
  // New goods with one price have it for the SKUs that no row names too.
  return item.goodsRelationType ? linked : rebuilt(linked)
}

/** The only SKU of goods that have neither specs nor a unit. */
export function onlyBareSku({ skuList }: ImportItem): ImportSku | undefined {
  const [only, ...others] = skuList
  return others.length > 0 || only?.unitId || only?.propertyKey ? undefined : only
}

/**
 * Whether a SKU on sale is left for the row, one that no other row stands for. What is bought on one
 * row may be given back on another.
 */
export function hasFreeSku(item: ImportItem, place: number): boolean {
  if (onlyBareSku(item)) return false
  const row = item.goodsList[place]
  const isReturned = (one?: ImportRow) => toNumber(one?.quantity) < 0
  const taken = linkedRows(item).filter((one) => one !== row && isReturned(one) === isReturned(row))
  return item.skuList.some((sku) => sku.isOnSale && !taken.some((one) => isSameSku(one, sku)))
}

export const dropSpecs = (item: ImportItem): ImportItem => ({
  ...item,
  propertyKeyArr: [],
  skuPropertyGroup: [],
  skuPropertyValue: [],
  skuEnable: 0,
  goodsList: item.goodsList.map((row) =>
    row.related && row.propertyName ? withoutLink(row) : row,
  ),
})

/** A row with specs that becomes a SKU without any says that the goods have none. */
export function linkToSku(item: ImportItem, place: number, sku: ImportSku): ImportItem {
  const dropsSpecs = !sku.propertyName && item.goodsList[place]?.propertyName
  return rebuilt(linkRow(dropsSpecs ? dropSpecs(item) : item, place, sku))
}
