import { parseSkuProperty, specText } from '@/domain/goods/rules/skuName'
import { isSet } from '@/domain/goods/rules/unitPrices'
import { groupBy, uniqueArray } from '@/foundation/core/collections/collections'
import {
  type CompanySpecValue,
  type ImportItem,
  type ImportRow,
  type ImportSku,
  type ImportSpec,
  SINGLE_RELATION_TYPE,
  type SkuSpecValue,
  type UnitEntry,
} from '../types'
import { getNeedGoodsSnInfo, setSkuList, skuKeyOf } from './skus'
import { addValues, fitsSpecs, getPropertyKeyArr, specKeyOf, toSpecValue } from './specs'

// What the list itself sets of goods that the import creates or extends. A row is ready as soon as
// it says which SKU of its goods item it is.

const isLinked = ({ related }: ImportRow) => related === SINGLE_RELATION_TYPE.relation

const namesSpecs = (item: ImportItem, row: ImportRow) =>
  item.skuEnable
    ? row.skuEnable === 1 && fitsSpecs(item.skuPropertyGroup, row.skuProperty)
    : row.propertyName === ''

function skuOfRow(item: ImportItem, row: ImportRow): ImportSku | undefined {
  if (!namesSpecs(item, row)) return undefined
  const { propertyKey = '', unitId, unitName } = row
  return item.skuList.find(
    (sku) =>
      (sku.propertyKey ?? '') === propertyKey &&
      (unitId ? sku.unitId === unitId : !unitName && sku.main === 1),
  )
}

/** Rows that became ready are chosen, and those that no longer are wait for the user. */
function examineRows(item: ImportItem): ImportItem {
  const goodsList = item.goodsList.map((row): ImportRow => {
    if (isLinked(row)) return row
    const sku = skuOfRow(item, row)
    if (!sku) return { ...row, related: false, checked: false, goodsSn: '' }
    const related = sku.isNew ? SINGLE_RELATION_TYPE.add : SINGLE_RELATION_TYPE.relation
    return { ...row, ...sku, related, checked: row.related ? row.checked : true }
  })
  return { ...item, goodsList, checked: goodsList.some(({ checked }) => checked) }
}

/** A new SKU starts with the price and the barcode of its row. */
function withPaperFigures(item: ImportItem): ImportItem {
  const rowOf = new Map<ImportSku, ImportRow>()
  for (const row of item.goodsList) {
    const sku = skuOfRow(item, row)
    if (sku?.isNew && !rowOf.has(sku)) rowOf.set(sku, row)
  }
  // Prices that differ within a unit can only be those of the SKUs themselves.
  const units = groupBy([...rowOf.values()], ({ unitId }) => unitId)
  const hasOwnPrices =
    !item.goodsRelationType &&
    !item.skuPriceEnable &&
    [...units.values()].some((rows) => uniqueArray(rows.map(({ price }) => price)).length > 1)
  const skuList = item.skuList.map((sku) => {
    const row = rowOf.get(sku)
    if (!row) return sku
    const isEntered = !hasOwnPrices && isSet(sku.factoryPrice)
    return {
      ...{ ...sku, barCode: sku.barCode || row.originItem.barCode },
      factoryPrice: isEntered ? sku.factoryPrice : row.price,
    }
  })
  return { ...item, skuList, skuPriceEnable: item.skuPriceEnable || hasOwnPrices }
}

/** Its SKUs after its specs or units have changed. */
export function rebuilt(item: ImportItem): ImportItem {
  const listed = withPaperFigures({ ...item, skuList: setSkuList(item) })
  return examineRows({ ...listed, skuList: setSkuList(listed) })
}

/** Goods that the company lacks, with all that the paper says of them. */
export function prepared(item: ImportItem): ImportItem {
  const [first, ...others] = item.goodsList
  const { unitId, unitName = '' } = first ?? {}
  const sharesUnit = unitId !== undefined && others.every((row) => row.unitId === unitId)
  const mainUnit: UnitEntry = { unitId, unitName, main: 1, rate: 1, isNew: true }
  const unitInfoList = sharesUnit && item.unitInfoList.length === 0 ? [mainUnit] : item.unitInfoList
  return rebuilt({ ...item, unitInfoList, skuList: [] })
}

/** The numbers of the paper, where each stands for one spec combination and nobody bears it yet. */
export function withPaperNumbers(item: ImportItem, taken: ReadonlySet<string>): ImportItem {
  const bearers = groupBy(item.goodsList, ({ originItem }) => originItem.goodsSn)
  const numbers = new Map<string, string>()
  for (const [goodsSn, rows] of bearers) {
    const keys = uniqueArray(rows.map(({ propertyKey = '' }) => propertyKey))
    if (goodsSn && keys.length === 1 && !taken.has(goodsSn)) numbers.set(keys[0] ?? '', goodsSn)
  }
  return withCodes(item, { numbers })
}

// Specs

/** The row's values in the order of the specs, with those that its text names. */
function withOwnSpecs(
  row: ImportRow,
  specs: readonly ImportSpec[],
  values: readonly CompanySpecValue[],
): ImportRow {
  const own = parseSkuProperty(row.skuProperty)
  const names = row.originItem.propertyName.split('/')
  const valueOf = ({ id: pid, name: pname }: ImportSpec, from: readonly string[]) => {
    const named = values.find(({ propertyId, name }) => propertyId === pid && from.includes(name))
    return named && { pid, pname, vid: named.id, vname: named.name }
  }
  const inPlace = specs.map(
    (spec, place): SkuSpecValue | undefined =>
      own.find(({ pid }) => pid === spec.id) ?? valueOf(spec, names.slice(place, place + 1)),
  )
  const others = names.filter((_, place) => !inPlace[place])
  const found = specs.flatMap((spec, place) => inPlace[place] ?? valueOf(spec, others) ?? [])
  const isComplete = found.length === specs.length
  return {
    ...row,
    skuProperty: found.length > 0 ? JSON.stringify(found) : '',
    propertyKey: specKeyOf(found),
    propertyName: isComplete ? specText(found) : row.originItem.propertyName,
    skuEnable: isComplete && found.length > 0 ? 1 : 0,
    hasPropertyArr: [],
  }
}

/** Goods of the company keep their combinations; new ones have all that their values allow. */
function combined(item: ImportItem): ImportItem {
  const rows = item.goodsList.filter((row) => item.skuEnable && namesSpecs(item, row))
  const values = rows.flatMap((row) => parseSkuProperty(row.skuProperty).map(toSpecValue))
  if (!item.goodsRelationType) {
    const skuPropertyValue = addValues([], values)
    const propertyKeyArr = getPropertyKeyArr(item.skuPropertyGroup, skuPropertyValue)
    return { ...item, skuPropertyValue, propertyKeyArr }
  }
  const own = rows.map(({ propertyKey: key = '', skuProperty, propertyName }) => ({
    ...{ key, skuProperty, skuPropertyName: propertyName },
  }))
  return {
    ...item,
    skuPropertyValue: addValues(item.skuPropertyValue, values),
    propertyKeyArr: uniqueArray([...item.propertyKeyArr, ...own], 'key'),
  }
}

/** Other specs of the goods item. Its rows keep the values that still belong to it. */
export function withSpecs(
  item: ImportItem,
  specs: readonly ImportSpec[],
  values: readonly CompanySpecValue[],
): ImportItem {
  return rebuilt(
    combined({
      ...item,
      skuPropertyGroup: [...specs],
      skuEnable: specs.length > 0 ? 1 : 0,
      goodsList: item.goodsList.map((row) =>
        isLinked(row) ? row : withOwnSpecs(row, specs, values),
      ),
    }),
  )
}

const withRowAt = (item: ImportItem, place: number, changes: Partial<ImportRow>): ImportItem => ({
  ...item,
  goodsList: item.goodsList.map((row, index) => (index === place ? { ...row, ...changes } : row)),
})

/** The values of one row. The goods item has the same specs from then on. */
export function withRowSpecs(
  item: ImportItem,
  place: number,
  own: readonly SkuSpecValue[],
  values: readonly CompanySpecValue[],
): ImportItem {
  const specs = own.map(({ pid, pname }) => ({ id: pid, name: pname }))
  return withSpecs(withRowAt(item, place, { skuProperty: JSON.stringify(own) }), specs, values)
}

// Units

/** A unit that the company lacks is meant by the main unit, unless the paper has several such. */
function withOwnUnit(item: ImportItem, row: ImportRow): ImportRow {
  const unknown = uniqueArray(
    item.goodsList.flatMap((one) => (one.unitId ? [] : one.unitName || [])),
  )
  const unit =
    item.unitInfoList.find(({ unitId }) => unitId && unitId === row.unitId) ??
    item.unitInfoList.find(({ unitId, unitName }) => unitId && unitName === row.unitName) ??
    (row.unitId || unknown.length > 1 ? undefined : item.unitInfoList.find(({ main }) => main))
  return unit ? { ...row, unitId: unit.unitId, unitName: unit.unitName } : row
}

export function withUnits(
  item: ImportItem,
  units: Pick<ImportItem, 'unitInfoList' | 'goodsUnitRelatedList'>,
): ImportItem {
  const { unitInfoList, goodsUnitRelatedList } = units
  const changed = { ...item, unitInfoList, goodsUnitRelatedList }
  const goodsList = item.goodsList.map((row) => (isLinked(row) ? row : withOwnUnit(changed, row)))
  return rebuilt({ ...changed, goodsList })
}

export const withRowUnit = (
  item: ImportItem,
  place: number,
  { unitId, unitName }: Pick<UnitEntry, 'unitId' | 'unitName'>,
) => rebuilt(withRowAt(item, place, { unitId, unitName }))

export const withoutMultiUnit = (item: ImportItem) =>
  rebuilt({
    ...item,
    unitInfoList: item.unitInfoList.filter(({ main }) => main),
    goodsUnitRelatedList: [],
  })

// Numbers and barcodes

export interface Codes {
  /** By spec combination. */
  numbers?: ReadonlyMap<string, string>
  /** By SKU key. */
  barCodes?: ReadonlyMap<string, string>
  spuBarCode?: string
}

/** What SKUs that the import creates still lack. */
export function codeNeedsOf({ goodsRelationType, spuBarCode, skuList }: ImportItem) {
  const fresh = skuList.filter(({ isNew }) => isNew)
  const { needGoodsSnKeys, needBarCodeKeys } = getNeedGoodsSnInfo({ skuList: fresh, skuEnable: 1 })
  return {
    ...{ numbers: needGoodsSnKeys, barCodes: needBarCodeKeys },
    needsSpuBarCode: !goodsRelationType && !spuBarCode,
  }
}

/** What was entered meanwhile stays. */
export function withCodes(item: ImportItem, { numbers, barCodes, spuBarCode = '' }: Codes) {
  const skuList = item.skuList.map((sku) => {
    if (!sku.isNew) return sku
    const goodsSn = sku.goodsSn || (numbers?.get(sku.propertyKey ?? '') ?? '')
    return { ...sku, goodsSn, barCode: sku.barCode || (barCodes?.get(skuKeyOf(sku)) ?? '') }
  })
  const goodsSn = item.skuEnable ? item.goodsSn : (skuList[0]?.goodsSn ?? '')
  return examineRows({
    ...{ ...item, skuList, goodsSn },
    spuBarCode: item.spuBarCode || spuBarCode,
  })
}
