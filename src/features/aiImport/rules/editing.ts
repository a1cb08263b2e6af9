import { parseSkuProperty } from '@/domain/goods/rules/skuName'
import { toUnitRows, withTrueRates } from '@/domain/goods/rules/unitChain'
import { isSet } from '@/domain/goods/rules/unitPrices'
import { uniqueArray } from '@/foundation/core/collections/collections'
import { toNumber } from '@/foundation/core/numbers/exact'
import {
  type ImportItem,
  type ImportRow,
  type ImportSku,
  type ImportUnitRelation,
  SINGLE_RELATION_TYPE,
  type SkuSpecValue,
  type SpecEntry,
  type SpecCombination,
  type UnitEntry,
} from '../types'
import type { AddedSku } from './newSku'
import { hasValue } from './specEntries'
import { getNeedGoodsSnInfo, isSameSku, setSkuList, setUnitInfoList } from './skus'
import { addValues, namesSameSpecs, specKeyOf, toCombination, toSpecValue } from './specs'

// What an editor does to a goods item. Its rows always say what the SKUs say that they stand for.

export const mainUnitOf = ({ unitInfoList }: Pick<ImportItem, 'unitInfoList'>) =>
  unitInfoList.find(({ main }) => main === 1)

const linkedRows = ({ goodsList }: ImportItem) => goodsList.filter(({ related }) => related)

/** The row keeps what the paper alone says: its quantity and its price. */
const asSku = (row: ImportRow, sku: ImportSku): ImportRow => ({
  ...row,
  ...sku,
  related: sku.isNew ? SINGLE_RELATION_TYPE.add : SINGLE_RELATION_TYPE.relation,
})

const withoutLink = (row: ImportRow): ImportRow => ({
  ...{ ...row, related: false, checked: false, isNew: true, goodsSn: '' },
  ...{ propertyKey: '', skuProperty: '', skuEnable: 0, unitId: undefined },
  propertyName: row.originItem.propertyName,
  unitName: row.originItem.unitName,
})

const namesOneUnit = ({ goodsList }: ImportItem) =>
  new Set(goodsList.map(({ originItem }) => originItem.unitName)).size === 1

/** What the paper calls the only unit of new goods is their main unit, whatever its name here. */
function unitOfRow(item: ImportItem, { originItem: { unitName } }: ImportRow) {
  if (!unitName || (!item.goodsRelationType && namesOneUnit(item))) return mainUnitOf(item)
  return item.unitInfoList.find((unit) => unit.unitName === unitName)
}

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

const rebuilt = (item: ImportItem, row?: ImportRow) => withSkus(item, setSkuList(item, row))

/**
 * A new SKU costs what its first row says. Where that differs within a unit of new goods, the SKUs
 * have prices of their own.
 */
function linkRow(item: ImportItem, place: number, sku: ImportSku): ImportItem {
  const row = item.goodsList[place]
  if (!row) return item
  // A row that stood for a stored SKU has taken its price.
  const paid = row.isNew ? row.price : row.originItem.price
  const isFirst = !linkedRows(item).some((one) => one !== row && isSameSku(one, sku))
  const lacksPrice = !isSet(sku.factoryPrice)
  const takesPrice =
    sku.isNew && isSet(paid) && (lacksPrice || (isFirst && !item.goodsRelationType))
  const coded = sku.isNew ? { ...sku, barCode: sku.barCode || row.originItem.barCode } : sku
  const priced = takesPrice ? { ...coded, factoryPrice: paid } : coded
  const differs = !lacksPrice && toNumber(priced.factoryPrice) !== toNumber(sku.factoryPrice)
  return {
    ...item,
    skuPriceEnable: item.skuPriceEnable || differs,
    skuList: item.skuList.map((one) => (isSameSku(one, sku) ? priced : one)),
    goodsList: item.goodsList.map((one) =>
      one === row ? { ...asSku(row, priced), checked: true } : one,
    ),
  }
}

/** A row that names just what a SKU is needs no link by hand. */
export const linkNamedRows = (item: ImportItem) =>
  item.goodsList.reduce((result, row, place) => {
    const unit = unitOfRow(item, row)
    const namesUnit = row.originItem.unitName !== '' || item.unitInfoList.length > 0
    if (row.related || (!unit && namesUnit)) return result
    const sku = result.skuList.find(
      ({ unitId, propertyName }) =>
        unitId === unit?.unitId && namesSameSpecs(propertyName, row.originItem.propertyName),
    )
    return sku ? linkRow(result, place, sku) : result
  }, item)

/** Whether a SKU on sale is left for the row, one that no other row stands for. */
export function hasFreeSku(item: ImportItem, place: number): boolean {
  const [only, ...others] = item.skuList
  if (only && others.length === 0 && !only.unitId && !only.propertyKey) return false
  const row = item.goodsList[place]
  const taken = linkedRows(item).filter((one) => one !== row)
  return item.skuList.some((sku) => sku.isOnSale && !taken.some((one) => isSameSku(one, sku)))
}

const dropSpecs = (item: ImportItem): ImportItem => ({
  ...item,
  ...{ propertyKeyArr: [], skuPropertyGroup: [], skuPropertyValue: [], skuEnable: 0 },
  goodsList: item.goodsList.map((row) =>
    row.related && row.propertyName ? withoutLink(row) : row,
  ),
})

/** A row with specs that becomes a SKU without any says that the goods have none. */
export function linkToSku(item: ImportItem, place: number, sku: ImportSku): ImportItem {
  const dropsSpecs = !sku.propertyName && item.goodsList[place]?.propertyName
  return rebuilt(linkRow(dropsSpecs ? dropSpecs(item) : item, place, sku))
}

type Units = Pick<ImportItem, 'unitInfoList' | 'goodsUnitRelatedList'>

/** The main unit is what the paper means by its unit, if that has just one. */
export function withUnits(item: ImportItem, units: Units): ImportItem {
  const { unitId, unitName } = mainUnitOf(units) ?? { unitName: '' }
  const isRenamed = namesOneUnit(item)
  const rename = <One extends ImportSku>(one: One) =>
    isRenamed && one.main && one.isNew ? { ...one, unitId, unitName } : one
  const { unitInfoList, goodsUnitRelatedList } = units
  return linkNamedRows(
    rebuilt({
      ...{ ...item, unitInfoList, goodsUnitRelatedList },
      skuList: item.skuList.map(rename),
      goodsList: item.goodsList.map((row) => (row.related ? rename(row) : row)),
    }),
  )
}

/** What was counted in the former main unit is counted in this one. */
export function withMainUnit(item: ImportItem, unit: { id: number; name: string }): ImportItem {
  const entry = { unitId: unit.id, unitName: unit.name, main: 1, isNew: true } as const
  const formerId = mainUnitOf(item)?.unitId
  return withUnits(item, {
    unitInfoList: setUnitInfoList(item.unitInfoList, entry),
    goodsUnitRelatedList: item.goodsUnitRelatedList.map((relation) =>
      relation.unitTo === formerId ? { ...relation, unitTo: unit.id } : relation,
    ),
  })
}

/** What needs no question: the only unit of new goods, and rows that name a SKU. */
export function startEditing(item: ImportItem): ImportItem {
  const [{ unitId: id, unitName: name } = {}] = item.goodsList
  const lacksUnit = !item.goodsRelationType && !mainUnitOf(item)?.unitId && namesOneUnit(item)
  return lacksUnit && id && name ? withMainUnit(item, { id, name }) : linkNamedRows(item)
}

/** Without a main unit there are no other units, and its rows are again as the paper has them. */
export const withoutMainUnit = (item: ImportItem, onPaper: ImportItem): ImportItem =>
  rebuilt({
    ...item,
    unitInfoList: [{ unitName: '', main: 1, rate: 1, isNew: true }],
    goodsUnitRelatedList: item.relatedGoodsUnitRelatedList,
    goodsList: item.goodsList.map((row, place) =>
      row.related ? (onPaper.goodsList[place] ?? row) : row,
    ),
  })

/** The rate of each unit to the main unit, multiplied exactly along its conversions. */
export function withUnitRates(
  units: readonly UnitEntry[],
  relations: readonly ImportUnitRelation[],
): UnitEntry[] {
  const rows = withTrueRates(
    toUnitRows(
      units.map((unit, id) => ({
        ...unit,
        id,
        unitId: unit.unitId ?? 0,
        rate: toNumber(unit.rate),
      })),
      relations,
    ),
  )
  return units.map((unit) => {
    const isConverted = !unit.main && relations.some(({ unitFrom }) => unitFrom === unit.unitId)
    const rate = rows.find(({ unitId }) => unitId === unit.unitId)?.rate
    return isConverted && rate ? { ...unit, rate } : unit
  })
}

function withCombination(item: ImportItem, specs: SkuSpecValue[]): ImportItem {
  if (specs.length === 0) return dropSpecs(item)
  const skuPropertyGroup = specs.map(({ pid, pname }) => ({ id: pid, name: pname }))
  const fits = ({ skuProperty }: SpecCombination) => {
    const own = parseSkuProperty(skuProperty)
    return own.length === specs.length && own.every(({ pid }, place) => pid === specs[place]?.pid)
  }
  const kept = item.propertyKeyArr.filter(fits)
  const values = kept.flatMap(({ skuProperty }) => parseSkuProperty(skuProperty).map(toSpecValue))
  return {
    ...item,
    ...{ skuEnable: 1, skuPropertyGroup },
    skuPropertyValue: addValues(values, specs.map(toSpecValue)),
    propertyKeyArr: uniqueArray([...kept, toCombination(specs)], 'key'),
  }
}

/** The row becomes a SKU that the goods item did not have. */
export function addSku(item: ImportItem, place: number, added: AddedSku): ImportItem {
  const { skuPropertyList: specs, unitInfo, goodsUnitRelated } = added
  const row = item.goodsList[place]
  if (!row) return item
  const specified = specs ? withCombination(item, specs) : item
  const goodsUnitRelatedList = goodsUnitRelated
    ? [
        ...item.goodsUnitRelatedList.filter(
          ({ unitFrom }) => unitFrom !== goodsUnitRelated.unitFrom,
        ),
        goodsUnitRelated,
      ]
    : item.goodsUnitRelatedList
  const unitInfoList = withUnitRates(
    setUnitInfoList(item.unitInfoList, unitInfo, undefined, linkedRows(item)),
    goodsUnitRelatedList,
  )
  const unit = unitInfo ?? unitOfRow(item, row) ?? mainUnitOf(item)
  const identity = { propertyKey: specKeyOf(specs ?? []), unitId: unit?.unitId }
  const grown = rebuilt(
    { ...specified, unitInfoList, goodsUnitRelatedList },
    { ...row, ...identity },
  )
  const sku = grown.skuList.find((one) => isSameSku(one, identity))
  return sku ? linkNamedRows(linkRow(grown, place, sku)) : grown
}

/** The number of goods without specs. Those that are stored keep theirs. */
export const withGoodsSn = (item: ImportItem, goodsSn: string): ImportItem =>
  withSkus(
    { ...item, goodsSn },
    item.goodsRelationType || item.skuEnable
      ? item.skuList
      : item.skuList.map((sku) => (sku.isNew ? { ...sku, goodsSn } : sku)),
  )

/** Numbers for the spec combinations that have none, in their order. */
export const withNumbers = (
  item: ImportItem,
  keys: readonly string[],
  goodsSns: readonly string[],
) =>
  withSkus(
    item,
    item.skuList.map((sku) => {
      const place = keys.indexOf(sku.propertyKey ?? '')
      return sku.goodsSn || place < 0 ? sku : { ...sku, goodsSn: goodsSns[place] ?? '' }
    }),
  )

/** Of goods without specs. */
export const goodsSnOf = ({ goodsSn, skuList }: Pick<ImportItem, 'goodsSn' | 'skuList'>) =>
  goodsSn || (skuList[0]?.goodsSn ?? '')

/** Why the item cannot be taken over. Prices are not required. */
export function findItemFault(item: ImportItem): string | undefined {
  if (!item.goodsName.trim()) return '请输入商品名称'
  const lacksNumber = item.skuEnable
    ? getNeedGoodsSnInfo(item).needGoodsSnKeys.length > 0
    : !goodsSnOf(item)
  return lacksNumber ? '请输入货号' : undefined
}

/** The specs of the SKU that a row needs, with the values that its names say. */
export function proposeSpecs(item: ImportItem, place: number, named: ImportItem): SpecEntry[] {
  const specs =
    item.skuEnable || item.goodsRelationType ? item.skuPropertyGroup : named.skuPropertyGroup
  const own = parseSkuProperty(named.goodsList[place]?.skuProperty)
  return specs.map(
    ({ id: pid, name: pname }) => own.find((one) => one.pid === pid) ?? { pid, pname },
  )
}

/** Once it is clear which specs the goods have, the names of the other rows say their SKUs. */
export const addNamedSkus = (item: ImportItem, named: ImportItem) =>
  item.goodsList.reduce((result, row, place) => {
    const specs = proposeSpecs(result, place, named).filter(hasValue)
    const isNamed = specs.length === result.skuPropertyGroup.length && unitOfRow(result, row)
    return result.goodsList[place]?.related || specs.length === 0 || !isNamed
      ? result
      : addSku(result, place, { skuPropertyList: specs })
  }, item)

/** Other specs of new goods. Their rows become SKUs anew, as far as their names say which. */
export function withSpecs(item: ImportItem, specs: readonly SpecEntry[], named: ImportItem) {
  const bare = rebuilt(dropSpecs(item))
  if (specs.length === 0) return linkNamedRows(bare)
  const skuPropertyGroup = specs.map(({ pid, pname }) => ({ id: pid, name: pname }))
  return addNamedSkus({ ...bare, skuEnable: 1, skuPropertyGroup }, named)
}
