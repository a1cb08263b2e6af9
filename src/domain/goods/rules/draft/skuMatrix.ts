import { stableSort } from '@/foundation/core/collections/sorting'
import type { ChosenSpec, SkuSpecValue, Spec } from '../../types'
import { type GoodsDraft, newSku, type SkuDraft } from './goodsDraft'
import type { UnitRow } from '../unitChain'
import { fillBlankPrices, valuesOf, withBarCode } from '../unitPrices'

const valueIdsOf = (sku: SkuDraft) => sku.specValues.map((value) => value.vid)

/** What tells a SKU from its sisters, such as "101-205". */
export const idsOf = (sku: SkuDraft) => valueIdsOf(sku).join('-')

/** Specs stand in the order of their ids, however they were picked. */
export function orderSpecs(specs: ChosenSpec[]): ChosenSpec[] {
  return [...specs].sort((a, b) => a.propertyId - b.propertyId)
}

type Specified = Pick<GoodsDraft, 'defaultSpecList' | 'selectedSpecList'>
type Renamed = Pick<Spec, 'id' | 'name'>

/** SKUs hold the names of their specs and values, and a save stores them. */
export function renameSpec(goods: Specified, { id, name }: Renamed): void {
  for (const spec of goods.defaultSpecList) if (spec.propertyId === id) spec.propertyName = name
  for (const value of goods.selectedSpecList.flatMap((sku) => sku.specValues))
    if (value.pid === id) value.pname = name
}

export function renameValue(goods: Specified, { id, name }: Renamed): void {
  for (const value of goods.defaultSpecList.flatMap((spec) => spec.values))
    if (value.id === id) value.name = name
  for (const value of goods.selectedSpecList.flatMap((sku) => sku.specValues))
    if (value.vid === id) value.vname = name
}

/** The specs without these values, and without those of which none is left. */
export function withoutValues(specs: ChosenSpec[], valueIds: number[]): ChosenSpec[] {
  return specs
    .map((spec) => ({ ...spec, values: spec.values.filter(({ id }) => !valueIds.includes(id)) }))
    .filter((spec) => spec.values.length > 0)
}

/** Every combination of one value of each spec. The first spec varies slowest. */
function combineValues(specs: ChosenSpec[]): SkuSpecValue[][] {
  if (specs.length === 0) return []
  return orderSpecs(specs).reduce<SkuSpecValue[][]>(
    (combinations, { propertyId: pid, propertyName: pname, values }) =>
      combinations.flatMap((start) =>
        values.map(({ id, name }) => [...start, { pid, pname, vid: id, vname: name }]),
      ),
    [[]],
  )
}

function skuOrder(sku: SkuDraft, specs: ChosenSpec[]): number {
  return sku.specValues.reduce((order, { pid, vid }) => {
    const values = specs.find((spec) => spec.propertyId === pid)?.values ?? []
    const position = values.findIndex((value) => value.id === vid)
    return order * 1000 + Math.max(position, 0) + 1
  }, 0)
}

export function sortSkus(skus: SkuDraft[], specs: ChosenSpec[]): SkuDraft[] {
  return [...skus].sort((a, b) => skuOrder(a, specs) - skuOrder(b, specs))
}

interface Succession {
  candidates: SkuDraft[]
  leastOverlap: number
  defaultValueIds: number[]
}

function findHeir(gone: SkuDraft, { candidates, leastOverlap, defaultValueIds }: Succession) {
  const lackedBy = (sku: SkuDraft) => valueIdsOf(gone).filter((id) => !valueIdsOf(sku).includes(id))
  const overlaps = candidates.map((sku) => gone.specValues.length - lackedBy(sku).length)
  const best = Math.max(leastOverlap, ...overlaps)
  const closest = candidates.filter((_, index) => overlaps[index] === best)
  const replacesDefault = (sku: SkuDraft) =>
    lackedBy(sku).some((id) => defaultValueIds.includes(id))
  return closest.find(replacesDefault) ?? closest[0]
}

/** Two SKUs with one heir: a stored one keeps its identity, the other fills missing prices. */
function merge(first: SkuDraft, later: SkuDraft): SkuDraft {
  const [kept, other] = !first.id && later.id ? [later, first] : [first, later]
  return { ...kept, units: fillBlankPrices(kept.units, other.units) }
}

function findLegacies(fresh: SkuDraft[], previous: SkuDraft[], specs: ChosenSpec[]) {
  const freshIds = new Set(fresh.map(idsOf))
  const previousIds = new Set(previous.map(idsOf))
  const succession = {
    candidates: fresh.filter((sku) => !previousIds.has(idsOf(sku))),
    leastOverlap: previous.length >= fresh.length ? 1 : 0,
    defaultValueIds: specs.flatMap(
      (spec) => spec.values.find((value) => value.defaultType === 1)?.id ?? [],
    ),
  }
  const chosenIds = specs.flatMap((spec) => spec.values.map(({ id }) => id))
  const lostValues = (sku: SkuDraft) => valueIdsOf(sku).filter((id) => !chosenIds.includes(id))
  const legacies = new Map<SkuDraft, SkuDraft>()
  const replaced = previous.filter((sku) => !freshIds.has(idsOf(sku)))
  // What was entered for red/M belongs to red/M/cotton, before anything of a red/S that is gone.
  for (const gone of stableSort(replaced, (a, b) => lostValues(a).length - lostValues(b).length)) {
    const heir = findHeir(gone, succession)
    if (!heir) continue
    const earlier = legacies.get(heir)
    legacies.set(heir, earlier ? merge(earlier, gone) : gone)
  }
  return legacies
}

/**
 * The SKUs of a new choice of values. One whose values did not change keeps exactly its own data.
 * One that is gone passes its data to the closest new SKU, unless a whole spec was removed.
 */
export function rebuildSkus(
  specs: ChosenSpec[],
  previous: SkuDraft[],
  isSpecRemoved = false,
): SkuDraft[] {
  const fresh = combineValues(specs).map((specValues) => newSku(specValues))
  const unchanged = new Map(previous.map((sku) => [idsOf(sku), sku]))
  const legacies = isSpecRemoved ? undefined : findLegacies(fresh, previous, specs)
  return fresh.map((sku) => {
    const data = unchanged.get(idsOf(sku)) ?? legacies?.get(sku) ?? sku
    return { ...data, specValues: sku.specValues }
  })
}

/**
 * A value that was removed and is chosen again before the save brings its stored SKUs back, also
 * from the new SKUs that had inherited them: stock and documents hang on their ids.
 */
export function recallStored(specs: ChosenSpec[], previous: SkuDraft[], stored: SkuDraft[]) {
  const wanted = new Set(combineValues(specs).map((specValues) => idsOf(newSku(specValues))))
  const present = new Set(previous.map(idsOf))
  const recalled = stored.filter((sku) => wanted.has(idsOf(sku)) && !present.has(idsOf(sku)))
  const recalledIds = new Set(recalled.map((sku) => sku.id))
  return [...previous.filter((sku) => !recalledIds.has(sku.id)), ...recalled]
}

/** Makes a SKU the stored goods `source`, whose stock and documents hang on its id. */
function becomeGoods(sku: SkuDraft, source: SkuDraft): SkuDraft {
  const withSourceCode = (units: SkuDraft['units'], unitKey: number) =>
    withBarCode(units, unitKey, valuesOf(source.units, unitKey).barCode)
  const prices = fillBlankPrices(sku.units, source.units)
  const units = Object.keys(source.units).map(Number).reduce(withSourceCode, prices)
  return { ...source, specValues: sku.specValues, units }
}

/** A stored SKU with what has been entered for it since. Only its values are those it was stored with. */
export const asEntered = (stored: SkuDraft, skus: SkuDraft[]): SkuDraft => ({
  ...(skus.find(({ id }) => id === stored.id) ?? stored),
  specValues: stored.specValues,
})

/**
 * A stored goods item that is turned into SKUs, or a stored SKU that got more specs, lives on as
 * exactly one of those that have all its values.
 */
export function takeOverSource(skus: SkuDraft[], source: SkuDraft): SkuDraft[] {
  if (!source.id || skus.some((sku) => sku.id === source.id)) return skus
  const heirs = skus.filter((sku) => valueIdsOf(source).every((id) => valueIdsOf(sku).includes(id)))
  const heir = heirs.find((sku) => !sku.id) ?? heirs[0]
  return skus.map((sku) => (sku === heir ? becomeGoods(sku, source) : sku))
}

/** The SKU as the stored goods item `other`, or why that cannot be: its stock must stay true. */
export function relateToSku(
  draft: GoodsDraft,
  sku: SkuDraft,
  other: GoodsDraft,
): SkuDraft | string {
  const twinOf = ({ unitId, rate }: UnitRow) =>
    draft.unitList.find((row) => row.unitId === unitId && row.rate === rate)
  const pairs = other.unitList.map((row) => ({ row, twin: twinOf(row) }))
  if (pairs.some(({ twin }) => !twin)) return '该商品的单位或换算关系与本商品不同，不能关联'
  const isTrackedAlike =
    other.good.batchEnable === draft.good.batchEnable &&
    other.good.serialnoEnable === draft.good.serialnoEnable
  if (!isTrackedAlike) return '该商品的批次或序列号设置与本商品不同，不能关联'
  const units = pairs.map(({ row, twin }) => [twin?.key, valuesOf(other.single.units, row.key)])
  const { specValues } = sku
  return { ...other.single, specValues, units: Object.fromEntries(units), isSpuSkuRelation: true }
}

/** The value ids let through, by spec. A spec that is not named lets all its values through. */
export type SpecFilter = Record<number, number[] | undefined>

export function filterSpecList(skus: SkuDraft[], filter: SpecFilter): SkuDraft[] {
  return skus.filter((sku) =>
    sku.specValues.every(({ pid, vid }) => filter[pid]?.includes(vid) ?? true),
  )
}

/** A tap on a value's chip, or without `valueId` on the chip "all". */
export function toggleFilter(filter: SpecFilter, spec: ChosenSpec, valueId?: number): SpecFilter {
  const before = filter[spec.propertyId]
  if (valueId === undefined) return { ...filter, [spec.propertyId]: before ? undefined : [] }
  const others = (before ?? []).filter((id) => id !== valueId)
  const after = before?.includes(valueId) ? others : [...others, valueId]
  return { ...filter, [spec.propertyId]: after.length === spec.values.length ? undefined : after }
}
