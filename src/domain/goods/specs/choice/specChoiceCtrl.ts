/*
 * Holds the specs and values chosen for a goods item while they are being edited. `opening` fills
 * in default specs and loads value groups; picking, replacing and removing then assign a new list
 * to `choice`, from which the SKU count is derived. Changes to the dictionary come back through
 * the callbacks given to useSpecDictionary, which update `choice` or pass the news on to the
 * caller's options. For a stored goods item, a back-end check precedes removing or replacing a
 * spec and unselecting values.
 */
import { computed, shallowRef } from 'vue'
import type { ChosenSpec, Spec, SpecValue } from '../../types'
import { defineWindow, toastShow, useLoad, withSpinner } from '@/foundation/platform'
import { getPropertyList, propertyBatchCheckApi, propertyValueCheckApi } from '../../api/specs'
import {
  addValues,
  countSkus,
  MAX_CHOSEN_SPECS,
  refreshValues,
  startSpec,
  valueLimit,
  withoutDisabledValues,
} from '../../rules/specChoice'
import { confirmRemoval, useSpecDictionary } from '../specDictionary'
import { SPEC_IN_USE } from '../../rules/specDictionary'
import type { ValuePicking } from '../../types/specs'

export interface SpecChoiceOptions {
  chosen: ChosenSpec[]
  /** Of a stored goods item, from which only unused specs and values may be removed. */
  spuId?: number
  isCopyAdd?: boolean
  /** The back end has raised the lock version of every SKU with this spec. */
  onSpecRenamed?: (spec: Spec) => void
  onValueRenamed?: (value: SpecValue) => void
  /** These values went with their group or spec, whether or not the window is confirmed. */
  onValuesDeleted?: (valueIds: number[]) => void
}

const openSpecSelect = defineWindow(() => import('../list/SpecSelect.vue'))
const openSpecGroupManage = defineWindow(() => import('../values/SpecGroupManage.vue'))

export function useSpecChoice(options: SpecChoiceOptions) {
  const { chosen, isCopyAdd } = options
  // A copy is treated as not stored, so its removals skip the back-end checks.
  const storedSpuId = isCopyAdd ? undefined : options.spuId
  const choice = shallowRef(isCopyAdd ? withoutDisabledValues(chosen) : chosen)

  const find = (specId: number) => choice.value.find((spec) => spec.propertyId === specId)
  const chosenValues = (specId: number) => find(specId)?.values ?? []

  // Replaces the array and the object instead of changing them, as a shallowRef reacts only to
  // assignment of its value. An id that is not chosen changes nothing.
  function change(specId: number, changes: Partial<ChosenSpec>) {
    choice.value = choice.value.map((spec) =>
      spec.propertyId === specId ? { ...spec, ...changes } : spec,
    )
  }

  function drop(specIds: number[]) {
    choice.value = choice.value.filter((spec) => !specIds.includes(spec.propertyId))
  }

  const dictionary = useSpecDictionary({
    onSpecRenamed(spec) {
      change(spec.id, { propertyName: spec.name })
      options.onSpecRenamed?.(spec)
    },
    onSpecsDeleted(ids) {
      drop(ids)
      // Read from the list that was passed in at the start, because drop has just taken these
      // specs out of `choice`.
      const lost = chosen.filter((spec) => ids.includes(spec.propertyId))
      options.onValuesDeleted?.(lost.flatMap((spec) => spec.values.map(({ id }) => id)))
    },
    onValuesLoaded: (specId, groups, before) =>
      change(specId, { values: refreshValues(chosenValues(specId), groups, before) }),
    onValueRenamed: options.onValueRenamed,
    onGroupDeleted: (group) => options.onValuesDeleted?.(group.values.map(({ id }) => id)),
  })

  async function begin(spec: Spec): Promise<ChosenSpec> {
    const groups = await dictionary.loadGroups(spec.id)
    return startSpec(spec, isCopyAdd ? [] : groups)
  }

  const opening = useLoad(async () => {
    if (chosen.length === 0 && !isCopyAdd) {
      // Defaults come in only when nothing is chosen yet and this is no copy. Promise.all keeps
      // their order, whichever loads first.
      const defaults = (await getPropertyList()).filter((spec) => spec.defaultType === 1)
      choice.value = await Promise.all(defaults.slice(0, MAX_CHOSEN_SPECS).map(begin))
    }
    await Promise.all(choice.value.map((spec) => dictionary.loadGroups(spec.propertyId)))
    return true
  })

  async function checkSpecMayLeave(specId: number) {
    // Awaited before the caller drops or replaces anything, so a rejected check leaves the choice
    // as it was.
    if (storedSpuId) await withSpinner(propertyBatchCheckApi(storedSpuId, [specId]))
  }

  async function removeSpec(specId: number) {
    await checkSpecMayLeave(specId)
    drop([specId])
  }

  async function openSelectSpec() {
    const spec = await openSpecSelect({
      dictionary,
      chosenIds: choice.value.map(({ propertyId }) => propertyId),
      // A chosen spec is let through even at the limit, since picking it again removes it.
      findProblem: ({ id }) =>
        !find(id) && choice.value.length >= MAX_CHOSEN_SPECS ? '最多选择三个规格！' : undefined,
    })
    if (!spec) return
    if (find(spec.id)) return removeSpec(spec.id)
    const added = await withSpinner(begin(spec))
    choice.value = [...choice.value, added]
  }

  async function changeCurSelectSpec(specId: number) {
    const spec = await openSpecSelect({
      dictionary,
      chosenIds: [specId],
      findProblem: ({ id }) => (id !== specId && find(id) ? SPEC_IN_USE : undefined),
    })
    if (!spec || spec.id === specId) return
    await checkSpecMayLeave(specId)
    const successor = await withSpinner(begin(spec))
    // Looked up again because the spec may have been dropped during the awaits. If it is still
    // there, the successor takes its position; otherwise it goes to the end.
    if (find(specId)) change(specId, successor)
    else choice.value = [...choice.value, successor]
  }

  function pickingOf(specId: number): ValuePicking {
    return {
      // A function, so that each call sees the current choice.
      chosenIds: () => new Set(chosenValues(specId).map(({ id }) => id)),
      select(wanted: SpecValue[]) {
        // Values with status 0 are left out without a message; only the limit shows one.
        const enabled = wanted.filter((value) => value.status !== 0)
        const limit = valueLimit(choice.value, specId)
        const { values, isLimited } = addValues(chosenValues(specId), enabled, limit)
        change(specId, { values })
        if (isLimited)
          toastShow('最多选择不超过600个单品', { duration: 'short', position: 'center' })
      },
      async unselect(unwanted: SpecValue[]) {
        const ids = unwanted.map(({ id }) => id)
        if (storedSpuId) await withSpinner(propertyValueCheckApi(storedSpuId, ids))
        // Reads the values again after the check, so any picked while it ran are kept.
        change(specId, { values: chosenValues(specId).filter(({ id }) => !ids.includes(id)) })
      },
    }
  }

  return {
    dictionary,
    opening,
    choice,
    skuCount: computed(() => (choice.value.length > 0 ? countSkus(choice.value) : 0)),
    openSelectSpec,
    changeCurSelectSpec,
    pickingOf,
    manageValues: (specId: number) =>
      openSpecGroupManage({ dictionary, specId, picking: pickingOf(specId) }),
    // After the confirmation this takes the same path as unpicking a spec in the select window,
    // including the check for a stored item.
    async specDelete({ propertyId, propertyName }: ChosenSpec) {
      if (await confirmRemoval(`你确定要删除${propertyName}？`)) await removeSpec(propertyId)
    },
  }
}
