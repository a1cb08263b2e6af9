import { parseSkuProperty } from '@/domain/goods/rules/skuName'
import { uniqueArray } from '@/foundation/core/collections/collections'
import type {
  ImportItem,
  ImportRow,
  SkuIdentity,
  SkuSpecValue,
  SpecCandidates,
  SpecCombination,
  SpecEntry,
} from '../../types'
import type { AddedSku } from '../newSku'
import { isSameSku, setUnitInfoList } from '../skus'
import { hasValue } from '../specEntries'
import { addValues, specKeyOf, specValuesOf, toCombination, toSpecValue } from '../specs'
import { withUnitRates } from './mainUnit'
import {
  mainUnitOf,
  linkedRows,
  unitOfRow,
  rebuilt,
  linkRow,
  linkNamedRows,
  dropSpecs,
} from './rowLinks'

/**
 * The specs of a row are put right. A new SKU that is there for this row alone turns into what the row
 * is, with its codes and prices. What the company has stays, and so does what another row stands for.
 */
function respecified(item: ImportItem, row: ImportRow, specs: SkuSpecValue[]): ImportItem {
  const combination = toCombination(specs)
  const { goodsList, relationGoodsList, skuList, propertyKeyArr } = item
  const others = linkedRows(item).filter((one) => one !== row)
  const isFormer = ({ propertyKey }: SkuIdentity) => propertyKey === row.propertyKey
  const isHere = skuList.some(({ propertyKey }) => propertyKey === combination.key)
  if (!row.related || isHere || [...others, ...relationGoodsList].some(isFormer)) return item
  return {
    ...item,
    propertyKeyArr: propertyKeyArr.map((one) => (one.key === row.propertyKey ? combination : one)),
    skuList: skuList.map((sku) => (isFormer(sku) ? { ...sku, propertyKey: combination.key } : sku)),
    goodsList: goodsList.map((one) =>
      one === row ? { ...row, propertyKey: combination.key } : one,
    ),
  }
}

function withCombination(item: ImportItem, specs: SkuSpecValue[]): ImportItem {
  if (specs.length === 0) return dropSpecs(item)
  const skuPropertyGroup = specs.map(({ pid, pname }) => ({ id: pid, name: pname }))
  const fits = ({ skuProperty }: SpecCombination) => {
    const own = parseSkuProperty(skuProperty)
    return own.length === specs.length && own.every(({ pid }, place) => pid === specs[place]?.pid)
  }
  const kept = item.propertyKeyArr.filter(fits)
  return {
    ...item,
    skuEnable: 1,
    skuPropertyGroup,
    skuPropertyValue: addValues(specValuesOf(kept), specs.map(toSpecValue)),
    propertyKeyArr: uniqueArray([...kept, toCombination(specs)], 'key'),
  }
}

/** The row becomes a SKU that the goods item did not have. */
export function addSku(item: ImportItem, place: number, added: AddedSku): ImportItem {
  const { skuPropertyList: specs, unitInfo, goodsUnitRelated } = added
  const row = item.goodsList[place]
  if (!row) return item
  const specified = specs ? withCombination(respecified(item, row, specs), specs) : item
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

/**
 * Where only rows bring specs and units to goods, those that no row stands for any more were chosen
 * by mistake. They would be stored for good.
 */
export function withoutUnused(item: ImportItem): ImportItem {
  const { propertyKeyArr, unitInfoList, goodsUnitRelatedList, relationGoodsList } = item
  const skus = [...linkedRows(item), ...relationGoodsList]
  /** Also the units that others are converted by. A set ends a chain that comes back to its start. */
  const needed = new Set(skus.map(({ unitId }) => unitId))
  for (const id of needed) {
    const steps = goodsUnitRelatedList.filter(({ unitFrom }) => unitFrom === id)
    steps.forEach(({ unitTo }) => needed.add(unitTo))
  }
  const combinations = propertyKeyArr.filter(({ key }) =>
    skus.some(({ propertyKey }) => propertyKey === key),
  )
  return rebuilt({
    ...item,
    propertyKeyArr: combinations,
    skuPropertyValue: addValues([], specValuesOf(combinations)),
    unitInfoList: unitInfoList.filter(({ main, unitId }) => main || needed.has(unitId)),
    goodsUnitRelatedList: goodsUnitRelatedList.filter(({ unitFrom }) => needed.has(unitFrom)),
  })
}

/** A name that several specs have means the one that is left for it. Both are taken in their order. */
function settleShared(entries: SpecEntry[], shared: readonly SpecCandidates[]): SpecEntry[] {
  const bare = entries.filter((entry) => !hasValue(entry))
  if (bare.length !== shared.length) return entries
  return entries.map((entry) => {
    const value = shared[bare.indexOf(entry)]?.arr.find(
      ({ propertyId }) => propertyId === entry.pid,
    )
    return value ? { ...entry, vid: value.id, vname: value.name } : entry
  })
}

/** The specs of the SKU that a row needs, with the values that its names say. */
export function proposeSpecs(item: ImportItem, place: number, named: ImportItem): SpecEntry[] {
  const specs =
    item.skuEnable || item.goodsRelationType ? item.skuPropertyGroup : named.skuPropertyGroup
  const row = named.goodsList[place]
  const own = parseSkuProperty(row?.skuProperty)
  const entries = specs.map(
    ({ id: pid, name: pname }): SpecEntry => own.find((one) => one.pid === pid) ?? { pid, pname },
  )
  return settleShared(entries, row?.hasPropertyArr ?? [])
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
  const bare = dropSpecs(item)
  if (specs.length === 0) return linkNamedRows(rebuilt(bare))
  const skuPropertyGroup = specs.map(({ pid, pname }) => ({ id: pid, name: pname }))
  return addNamedSkus(rebuilt({ ...bare, skuEnable: 1, skuPropertyGroup }), named)
}
