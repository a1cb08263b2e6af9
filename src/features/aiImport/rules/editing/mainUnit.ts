import { MAIN_UNIT, toUnitRows, withTrueRates } from '@/domain/goods/rules/unitChain'
import { priceByRates, priceOf, valuesOf } from '@/domain/goods/rules/unitPrices'
import { groupBy } from '@/foundation/core/collections/collections'
import { isDeepEqual } from '@/foundation/core/collections/records'
import { toNumber } from '@/foundation/core/numbers/exact'
import type { ImportItem, ImportSku, ImportUnitRelation, UnitEntry } from '../../types'
import { isSameSku, setUnitInfoList } from '../skus'
import {
  linkNamedRows,
  linkRow,
  mainUnitOf,
  namedUnitOf,
  namesOneUnit,
  rebuilt,
  withSkus,
} from './rowLinks'

type Units = Pick<ImportItem, 'unitInfoList' | 'goodsUnitRelatedList'>

/** Whether the import may still choose the main unit. Stored goods keep the one that they have. */
export const isMainUnitOpen = (item: Pick<ImportItem, 'unitInfoList'>) => {
  const mainUnit = mainUnitOf(item)
  return !mainUnit?.unitId || mainUnit.isNew
}

/**
 * A new main unit takes the place of the former one, and what the paper counts in its only unit is
 * counted in it. A unit that the goods still have counts as before, and a row whose unit is gone
 * waits for the user.
 */
export function withUnits(item: ImportItem, units: Units): ImportItem {
  const { unitInfoList, goodsUnitRelatedList } = units
  const { unitId, unitName } = mainUnitOf(units) ?? { unitName: '' }
  const formerId = mainUnitOf(item)?.unitId
  const isReplaced =
    isMainUnitOpen(item) && !(formerId && unitInfoList.some((unit) => unit.unitId === formerId))
  const rename = <One extends ImportSku>(one: One) =>
    isReplaced && one.main && (!one.isNew || namesOneUnit(item))
      ? { ...one, unitId, unitName }
      : one
  const edited = rebuilt({
    ...item,
    unitInfoList,
    goodsUnitRelatedList,
    skuList: item.skuList.map(rename),
    goodsList: item.goodsList.map((row) => (row.related ? rename(row) : row)),
  })
  return inAddedUnits(item, linkNamedRows(edited))
}

const unitKeyOf = ({ main, unitId = 0 }: Pick<UnitEntry, 'main' | 'unitId'>) =>
  main ? MAIN_UNIT : unitId

const ratesOf = ({ unitInfoList }: ImportItem) =>
  unitInfoList.map((unit) => ({ key: unitKeyOf(unit), rate: toNumber(unit.rate) }))

/**
 * The prices of an edited item follow its units, as they do in the goods editor. Only what a new SKU
 * costs is for the paper to say.
 */
export function pricedByRates(before: ImportItem, item: ImportItem, precision: number): ImportItem {
  const isSameGoods = before.relationGoodsSpuId === item.relationGoodsSpuId
  if (!isSameGoods || isDeepEqual(ratesOf(before), ratesOf(item))) return item

  function priced(skus: ImportSku[]): ImportSku[] {
    const valuesIn = ({ tradePrice: salePrice, factoryPrice, lowestTradePrice }: ImportSku) => ({
      ...valuesOf({}, MAIN_UNIT),
      salePrice,
      factoryPrice,
      lowestTradePrice,
    })
    const units = Object.fromEntries(skus.map((sku) => [unitKeyOf(sku), valuesIn(sku)]))
    const result = priceByRates(units, ratesOf(before), ratesOf(item), precision)
    return skus.map((sku) => ({
      ...sku,
      factoryPrice: sku.isNew ? sku.factoryPrice : priceOf(result, unitKeyOf(sku), 'factoryPrice'),
      tradePrice: priceOf(result, unitKeyOf(sku), 'salePrice'),
      lowestTradePrice: priceOf(result, unitKeyOf(sku), 'lowestTradePrice'),
    }))
  }
  const bySpecs = groupBy(item.skuList, ({ propertyKey = '' }) => propertyKey)
  return withSkus(item, [...bySpecs.values()].flatMap(priced))
}

/** Rows of new goods that counted in the main unit, until the goods got the unit that they name. */
function inAddedUnits(before: ImportItem, item: ImportItem): ImportItem {
  const added = item.unitInfoList.filter(
    ({ main, unitId }) => !main && !before.unitInfoList.some((unit) => unit.unitId === unitId),
  )
  if (item.goodsRelationType || added.length === 0) return item
  return item.goodsList.reduce((result, row, place) => {
    const unit = added.find(({ unitName }) => unitName === row.originItem.unitName)
    const identity = { propertyKey: row.propertyKey, unitId: unit?.unitId }
    const sku =
      row.related && row.main && unit && result.skuList.find((one) => isSameSku(one, identity))
    return sku ? linkRow(result, place, sku) : result
  }, item)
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
  return lacksUnit && id && name
    ? withMainUnit(item, { id, name })
    : linkNamedRows(item, namedUnitOf)
}

/** Without a main unit there are no other units, and its rows are again as the paper has them. */
export const withoutMainUnit = (item: ImportItem, onPaper: ImportItem): ImportItem =>
  rebuilt({
    ...item,
    unitInfoList: [{ unitName: '', main: 1, rate: 1, isNew: true }],
    goodsUnitRelatedList: item.relatedGoodsUnitRelatedList,
    goodsList: onPaper.goodsList,
  })

/** The rate of each unit to the main unit, multiplied exactly along its conversions. */
export function withUnitRates<Unit extends Omit<UnitEntry, 'isNew'>>(
  units: readonly Unit[],
  relations: readonly ImportUnitRelation[],
): Unit[] {
  const rows = withTrueRates(
    toUnitRows(
      units.map((unit, id) => ({
        ...unit,
        id,
        unitId: unit.unitId ?? 0,
        main: unit.main ?? 0,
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
