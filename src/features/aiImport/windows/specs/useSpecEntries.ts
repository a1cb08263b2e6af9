/*
 * Holds the chosen specs in one shallow ref and changes them through pickers. Changes assign the
 * list anew, because altering the array in place would update neither the computed flags nor a
 * caller that watches the ref.
 */
import { computed, shallowRef } from 'vue'
import { pickSpec, pickSpecValue } from '@/domain/goods/pickers/specs'
import { hasValue, withSpec, withSpecValue } from '../../rules/specEntries'
import type { SpecEntry } from '../../types'

const MAX_SPECS = 3

interface Options {
  /** Values that are not free. */
  usedValueIds?: (entries: readonly SpecEntry[], pid: number) => number[]
  /**
   * Awaited once the list already holds the new spec, so it can read the changed choice.
   */
  onSpecChosen?: () => unknown
}

/** The specs of a goods item or of one SKU, and the choice of each. */
export function useSpecEntries(opened: readonly SpecEntry[], options: Options = {}) {
  const skuPropertyList = shallowRef<readonly SpecEntry[]>(opened)

  async function selectValue({ pid, vid }: SpecEntry): Promise<void> {
    const usedIds = options.usedValueIds?.(skuPropertyList.value, pid)
    const value = await pickSpecValue({ specId: pid, selectedId: vid, usedIds, showAddBtn: true })
    // The list is read again after the picker closes, which keeps changes made in the meantime.
    if (value) skuPropertyList.value = withSpecValue(skuPropertyList.value, value)
  }

  /** Another spec in place of `entry`, or one more. */
  async function selectSpec(entry?: SpecEntry): Promise<void> {
    const usedIds = skuPropertyList.value.map(({ pid }) => pid)
    const spec = await pickSpec({ selectedId: entry?.pid, usedIds })
    if (!spec) return
    skuPropertyList.value = withSpec(skuPropertyList.value, spec, entry)
    await options.onSpecChosen?.()
  }

  const deleteProperty = ({ pid }: SpecEntry) =>
    (skuPropertyList.value = skuPropertyList.value.filter((entry) => entry.pid !== pid))

  // An empty list counts as complete; `mayAdd` is true with two entries and false with three.
  return {
    skuPropertyList,
    selectValue,
    selectSpec,
    deleteProperty,
    mayAdd: computed(() => skuPropertyList.value.length < MAX_SPECS),
    isComplete: computed(() => skuPropertyList.value.every(hasValue)),
  }
}

export type SpecEntries = ReturnType<typeof useSpecEntries>
