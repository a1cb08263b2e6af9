import { stableSort } from '@/foundation/core/collections/sorting'
import type { ChosenSpec, Spec, SpecValue } from '../types'
import type { ValueGroup } from '../types/specs'
import { valuesOf } from './specDictionary'

export const MAX_CHOSEN_SPECS = 3
const MAX_SKUS = 600

export const countSkus = (choice: ChosenSpec[]) =>
  choice.reduce((count, spec) => count * spec.values.length, 1)

/** How many values a spec may have beside the others. One without a value yet counts as one. */
export function valueLimit(choice: ChosenSpec[], propertyId: number): number {
  const others = choice.filter((spec) => spec.propertyId !== propertyId && spec.values.length > 0)
  return Math.floor(MAX_SKUS / countSkus(others))
}

/** Adds as many of the values as the limit allows, and tells whether some were left out. */
export function addValues(chosen: SpecValue[], wanted: SpecValue[], limit: number) {
  const missing = wanted.filter((value) => !chosen.some(({ id }) => id === value.id))
  const added = missing.slice(0, Math.max(0, limit - chosen.length))
  return {
    values: stableSort([...chosen, ...added], multSort),
    isLimited: added.length < missing.length,
  }
}

const multSort = (a: SpecValue, b: SpecValue) =>
  a.groupId - b.groupId || (a.showOrder ?? 0) - (b.showOrder ?? 0)

/** A spec as it enters a goods item: with the last of its default values, if it has any. */
export function startSpec({ id, name }: Spec, groups: ValueGroup[]): ChosenSpec {
  const defaults = valuesOf(groups).filter((value) => value.defaultType === 1)
  return { propertyId: id, propertyName: name, values: defaults.slice(-1) }
}

/**
 * The chosen values as the dictionary now has them: renamed, reordered, or gone. `before` is what it
 * had when it was read last. A spec without groups lists no values, but SKUs may hang on them.
 */
export function refreshValues(
  chosen: SpecValue[],
  groups: ValueGroup[],
  before?: ValueGroup[],
): SpecValue[] {
  const isIn = (listed: SpecValue[], { id }: SpecValue) => listed.some((value) => value.id === id)
  const isGone = (value: SpecValue) => (before ? isIn(valuesOf(before), value) : groups.length > 0)
  const listed = valuesOf(groups).filter((value) => isIn(chosen, value))
  return [...listed, ...chosen.filter((value) => !isIn(listed, value) && !isGone(value))]
}

/** A copy of a goods item does not take over values that are out of use. */
export const withoutDisabledValues = (choice: ChosenSpec[]) =>
  choice.map((spec) => ({ ...spec, values: spec.values.filter((value) => value.status !== 0) }))

export function findChoiceProblem(choice: ChosenSpec[]): string | undefined {
  if (choice.length === 0) return '请选择规格'
  const empty = choice.find((spec) => spec.values.length === 0)
  return empty && `请选择${empty.propertyName}`
}
