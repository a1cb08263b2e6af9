import type { LineBatch } from '@/domain/goods/types/batches'
import type { GoodsUnitRow } from '@/domain/lines/rules/types'
import { toUnitRow } from '@/domain/lines/wire'
import { groupBy } from '@/foundation/core/collections/collections'
import { filled, type Sent } from '@/foundation/core/http/sent'
import {
  add,
  cut,
  parseBig,
  product,
  quotient,
  sumBy,
  toNumber,
} from '@/foundation/core/numbers/exact'
import { withoutNoise } from '../../rules/quantities'
import type {
  CountedBatch,
  CountedGoods,
  CountedUnit,
  CountTotals,
  KeptGoods,
  SavedCountLine,
  WireCountGoods,
  WireCountLine,
  WireCountUnit,
} from '../types'

export const countedUnits = ({ unitList }: CountedBatch) =>
  unitList.filter((unit) => unit.quantity !== undefined)

export const isCounted = (goods: CountedGoods | undefined) =>
  !!goods && countedUnits(goods).length > 0

/** All that is counted of a SKU. Its own batch comes first. */
export const batchesOf = (goods: CountedGoods): CountedBatch[] => [
  goods,
  ...(goods.otherBatches ?? []),
]

const isInBatch = (batch: LineBatch | undefined) => (other: CountedBatch) =>
  other.batch?.batchSn === batch?.batchSn

/** The goods with that batch as their own, where they have it. */
export function inOwnBatch(goods: CountedGoods, batch: LineBatch | undefined): CountedGoods {
  const own = batchesOf(goods).find(isInBatch(batch))
  if (!own || own === goods) return goods
  const others = batchesOf(goods).filter((other) => other !== own)
  const otherBatches = others.map(({ unitList, batch: its }) => ({ unitList, batch: its }))
  return { ...goods, unitList: own.unitList, batch: own.batch, otherBatches }
}

/** What is counted of the goods in a batch. */
export const unitsIn = (goods: CountedGoods, batch: LineBatch | undefined) =>
  batchesOf(goods).find(isInBatch(batch))?.unitList ?? []

export function totalsOf(goods: CountedGoods | undefined): CountTotals {
  const units = goods ? batchesOf(goods).flatMap(({ unitList }) => unitList) : []
  return {
    unitNumber: toNumber(sumBy(units, (unit) => unit.quantity)),
    number: toNumber(sumBy(units, (unit) => product(unit.quantity, unit.rate))),
  }
}

/** Such as "2箱 1个". */
export const countedText = (batch: CountedBatch) =>
  countedUnits(batch)
    .map(({ quantity, unitName }) => `${quantity}${unitName}`)
    .join(' ')

export const withQuantity = (goods: CountedGoods, unitId: number, quantity: number) => ({
  ...goods,
  unitList: goods.unitList.map((unit) => (unit.unitId === unitId ? { ...unit, quantity } : unit)),
})

export const uncounted = (goods: CountedGoods): CountedGoods => ({
  ...goods,
  batch: undefined,
  otherBatches: undefined,
  unitList: goods.unitList.map((unit) => ({ ...unit, quantity: undefined })),
})

const mainFirst = (units: CountedUnit[]) => units.sort((a, b) => b.main - a.main)

/** Adds those of the units that the goods lack, as not counted. */
export function withUnits(goods: CountedGoods, units: readonly CountedUnit[]): CountedGoods {
  const lacking = units
    .filter(({ unitId }) => unitId && !goods.unitList.some((unit) => unit.unitId === unitId))
    .map((unit) => ({ ...unit, quantity: undefined }))
  if (lacking.length === 0) return goods
  // A row without any units has a nameless one in their place.
  const own = goods.unitList.filter((unit) => unit.unitId || unit.quantity !== undefined)
  const unitList = mainFirst([...own, ...lacking])
  return { ...goods, unitList, mainUnitName: unitList[0]?.unitName ?? '' }
}

const quantityIn = (units: readonly CountedUnit[] | undefined, unitId: number) =>
  units?.find((unit) => unit.unitId === unitId)?.quantity

/** Her count moves to a batch. What is there already is added, as a save sets the batch's quantities. */
export function inBatch(goods: CountedGoods, batch: LineBatch | undefined): CountedGoods {
  const there = goods.otherBatches?.find(isInBatch(batch))
  if (!there) return { ...goods, batch }
  const unitList = withUnits(goods, there.unitList).unitList.map((unit) => {
    const more = quantityIn(there.unitList, unit.unitId)
    return more === undefined ? unit : { ...unit, quantity: add(unit.quantity, more) }
  })
  const otherBatches = goods.otherBatches?.filter((other) => other !== there)
  return { ...goods, batch, unitList, otherBatches }
}

/**
 * The figure `now` with what was counted here since `before`. A line that has gone comes back only with
 * more than that, and what was taken off here lowers another device's figure no further than to 0.
 */
function changedSince(now: number | undefined, before = 0, counted = 0): number | undefined {
  const total = add(now, counted, -before)
  if (now === undefined) return total > 0 ? total : undefined
  return Math.max(total, Math.min(now, 0))
}

/**
 * Where the cloud has other quantities by `now` than it was `expected` to, they came from another
 * device. They stand, and what was counted here since `before` is added to them.
 */
function addedTo(
  now: readonly CountedUnit[],
  goods: CountedGoods,
  before: readonly CountedUnit[] | undefined,
  expected: readonly (readonly CountedUnit[])[],
): CountedGoods {
  const isNews = ({ unitId }: CountedUnit) =>
    !expected.some((units) => quantityIn(units, unitId) === quantityIn(now, unitId))
  const known = withUnits(goods, now)
  if (!known.unitList.some(isNews)) return goods
  const unitList = known.unitList.map((unit) => {
    const [there, was] = [now, before].map((units) => quantityIn(units, unit.unitId))
    return isNews(unit) ? { ...unit, quantity: changedSince(there, was, unit.quantity) } : unit
  })
  return { ...known, unitList }
}

/** What a kept record makes of the quantities that the cloud holds now. Its own may have arrived. */
export function rejoined({ goods, held }: KeptGoods, now = uncounted(goods)): Required<KeptGoods> {
  const { unitList, otherBatches } = inOwnBatch(now, goods.batch)
  const joined = held ? addedTo(unitList, goods, held[0], [goods.unitList, ...held]) : goods
  return { goods: { ...joined, otherBatches }, held: [unitList] }
}

const describe = (batches: readonly CountedBatch[] = []) =>
  batches.map((other) => `${other.batch?.batchSn} ${countedText(other)}`).join()

/**
 * The goods as they are to be saved: what the cloud holds by `now`, with what was counted here since it
 * `held` what is known here. One device counts in one batch, so hers follows where another device has
 * moved the goods to a batch of its own.
 */
export function withOthers(
  { goods, held = [] }: KeptGoods,
  now: CountedGoods,
): { goods: CountedGoods; there: readonly CountedUnit[] } {
  const { unitList: there, batch = goods.batch, otherBatches } = inOwnBatch(now, goods.batch)
  // What the cloud does not list, she still counts.
  const joined = addedTo(there, goods, held[0], [[], ...held])
  const isSame = isInBatch(batch)(goods) && describe(otherBatches) === describe(goods.otherBatches)
  return { goods: isSame ? joined : { ...joined, batch, otherBatches }, there }
}

/** A unit that is not counted has no line; one that is counted as 0 has. */
export function savedLines(goods: CountedGoods): SavedCountLine[] {
  return countedUnits(goods).map(({ unitId, unitName, rate, quantity = 0 }) => ({
    goodsSn: goods.goodsSn,
    categoryId: goods.categoryId ?? '',
    unitId,
    unit: unitName,
    unitName,
    rate,
    unitNumber: quantity,
    number: toNumber(product(quantity, rate)),
    beforeNumber: goods.number ?? 0,
    batchId: goods.batch?.batchId ?? '',
    batchSn: goods.batch?.batchSn ?? '',
  }))
}

export function toUnit(sent: Sent<WireCountUnit>, places: number): CountedUnit {
  const rate = Number(sent.rate) || 1
  const counted = parseBig(sent.number)
  return {
    unitId: Number(sent.unitId) || 0,
    unitName: sent.unit ?? sent.unitName ?? '',
    rate,
    main: Number(sent.main) === 1 ? 1 : 0,
    // The cloud multiplied the quantity by the rate. Only cutting the way back would lose a last digit.
    quantity: counted && cut(withoutNoise(quotient(counted, rate)), places),
  }
}

/** Whether the row is a single counted line, and not a SKU with all that was counted of it. */
export const isCountLine = (
  row: Sent<WireCountGoods> | Sent<WireCountLine>,
): row is Sent<WireCountLine> => !('unitList' in row && row.unitList) && 'unitNumber' in row

/** One row for each SKU and batch. Several people may have counted in the same unit. */
export const joinCountLines = (lines: readonly Sent<WireCountLine>[]): Sent<WireCountGoods>[] =>
  [
    ...groupBy(
      lines,
      (line) => `${line.goodsSn} ${line.batch?.batchSn ?? line.batchSn ?? ''}`,
    ).values(),
  ].map((own) => {
    const unitList = [...groupBy(own, (line) => line.unitId).values()].map((same) => {
      const { unitId, unit, unitName, rate, main = Number(rate ?? 1) === 1 ? 1 : 0 } = same[0] ?? {}
      const number = toNumber(sumBy(same, (line) => product(line.unitNumber, line.rate ?? 1)))
      return { unitId, unit, unitName, rate, main, number }
    })
    const { unitNumber, beforeNumber, availableNumber, ...goods } = own[0] ?? {}
    return { ...goods, number: beforeNumber, unitList }
  })

const batchSnOf = ({ batch }: CountedBatch) => batch?.batchSn ?? ''

/** One row for each SKU, from one for each of its batches. She goes on in the same one every time. */
export const joinBatches = (rows: readonly CountedGoods[]): CountedGoods[] =>
  [...groupBy(rows, ({ goodsSn }) => goodsSn).values()].flatMap((own) => {
    const [first, ...others] = own.sort((a, b) => (batchSnOf(a) < batchSnOf(b) ? -1 : 1))
    const otherBatches = others.map(({ unitList, batch }) => ({ unitList, batch }))
    return first ? { ...first, ...(others.length > 0 && { otherBatches }) } : []
  })

/** SKUs of which the sub-order has counted nothing, from the rows of their units. */
export const uncountedGoods = (rows: readonly GoodsUnitRow[], stockOf: number): CountedGoods[] =>
  [...groupBy(rows, (row) => row.goodsSn).values()].flatMap((own) => {
    const sku = own.find((row) => row.main) ?? own[0]
    const unitList = own.map(({ unitId, unitName, rate, main }) => ({
      unitId,
      unitName,
      rate,
      main,
    }))
    return sku ? toCountedGoods({ ...sku, id: sku.goodId, unitList }, stockOf, 0) : []
  })

export function toCountedGoods(
  {
    unitList: sentUnits,
    batch: sentBatch,
    batchId,
    batchSn,
    categoryId,
    ...sent
  }: Sent<WireCountGoods>,
  stockOf: number,
  places: number,
): CountedGoods {
  const row = toUnitRow(sent)
  const units = (sentUnits ?? []).map((unit) => toUnit(unit, places))
  const batch = sentBatch ?? { batchId, batchSn }
  const { unitId, unitName } = row
  const unitList: CountedUnit[] =
    units.length > 0
      ? mainFirst(units)
      : [{ unitId, unitName, rate: 1, main: 1, quantity: undefined }]
  const { goodId, spuId, goodsSn, name, specs, skuProperty, imagine, categoryIds } = row
  const { batchEnable, serialnoEnable, number, availableNumber } = row
  return {
    goodId,
    spuId,
    goodsSn,
    name,
    specs,
    skuProperty,
    imagine,
    categoryIds,
    batchEnable,
    serialnoEnable,
    number,
    availableNumber,
    stockOf,
    unitList,
    categoryId: categoryId || categoryIds[0],
    mainUnitName: unitList.find(({ main }) => main)?.unitName ?? row.mainUnitName,
    storageLocationName: '',
    batch: batch.batchSn ? filled<LineBatch>({ batchSn: '', batchSnNumber: 0 }, batch) : undefined,
  }
}
