import { isRecord } from '@/foundation/core/keyValueStore'
import { isDeepEqual } from '@/foundation/core/collections/records'
import { priceByRates } from '../unitPrices'
import { type GoodsDraft, type SkuDraft, skusOf } from './goodsDraft'

/** Member by member, what I changed stays mine and the rest becomes theirs. Lists go whole. */
function mergeChanges<Value>(base: Value, mine: Value, theirs: Value): Value {
  if (isDeepEqual(mine, base)) return theirs
  if (!isRecord(base) || !isRecord(mine) || !isRecord(theirs)) return mine
  const members = Object.keys({ ...theirs, ...mine }).map((key) => [
    key,
    mergeChanges(base[key], mine[key], theirs[key]),
  ])
  return { ...mine, ...Object.fromEntries(members) }
}

function structureOf(draft: GoodsDraft) {
  return {
    units: draft.unitList.map(({ key, unitId, rate }) => [key, unitId, rate]),
    skus: skusOf(draft).map((sku) => [sku.id, sku.specValues.map((value) => value.vid)]),
  }
}

/** As if only the units had been changed: the prices that follow from them are no edits of mine. */
function inUnitsOf({ unitList }: GoodsDraft, draft: GoodsDraft, precision: number): GoodsDraft {
  const priced = (sku: SkuDraft): SkuDraft => ({
    ...sku,
    units: priceByRates(sku.units, draft.unitList, unitList, precision),
  })
  const { single, selectedSpecList } = draft
  return {
    ...draft,
    unitList,
    single: priced(single),
    selectedSpecList: selectedSpecList.map(priced),
  }
}

/**
 * My edits of `opened` on top of what somebody else has saved meanwhile. There is no such thing when
 * they changed its units or its SKUs, because my prices and codes hang on those.
 */
export function mergeDrafts(
  opened: GoodsDraft,
  mine: GoodsDraft,
  saved: GoodsDraft,
  precision: number,
): GoodsDraft | undefined {
  if (!isDeepEqual(structureOf(opened), structureOf(saved))) return undefined
  const [base, theirs] = isDeepEqual(opened.unitList, mine.unitList)
    ? [opened, saved]
    : [inUnitsOf(mine, opened, precision), inUnitsOf(mine, saved, precision)]
  const selectedSpecList = mine.selectedSpecList.map((sku) => {
    const before = skusOf(base).find(({ id }) => id === sku.id)
    const after = skusOf(theirs).find(({ id }) => id === sku.id)
    if (!before || !after) return sku
    const { optimisticLockVersion } = after
    return { ...mergeChanges(before, sku, after), optimisticLockVersion }
  })
  return { ...mergeChanges(base, mine, theirs), selectedSpecList }
}

/**
 * My edits since `sent`, on top of what `sent` became when it was booked. New SKUs have got their
 * ids there, so they are told by their goods numbers.
 */
export function changesOnBooked(
  sent: GoodsDraft,
  mine: GoodsDraft,
  booked: GoodsDraft,
): GoodsDraft {
  const selectedSpecList = mine.selectedSpecList.map((sku) => {
    const keyOf = ({ id, specValues }: typeof sku) => id ?? specValues.map(({ vid }) => vid).join()
    const before = skusOf(sent).find((other) => keyOf(other) === keyOf(sku))
    const after = skusOf(booked).find(({ goodsSn }) => goodsSn === before?.goodsSn)
    return before && after ? mergeChanges(before, sku, after) : sku
  })
  return { ...mergeChanges(sent, mine, booked), selectedSpecList }
}
