/*
 * Keeps the list of specs and, for each spec opened, its groups with their values, and runs the
 * popups that change them. Changes are sent to the back end first and then brought into the local
 * state, either by a reload or by swapping the changed entry; only reordering shows its result
 * before it is stored. Groups pass through one setter, so that listeners hear of each new list
 * together with the one it replaces.
 */
import { shallowReactive } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { markGoodsStale } from '../staleMarks'
import type { Spec, SpecGroup, SpecValue } from '../types'
import { defineWindow, showConfirm, toastShow, useLoad, withSpinner } from '@/foundation/platform'
import { promptName } from '@/foundation/widgets'
import * as api from '../api/specs'
import {
  findGroupNameProblem,
  findSpecNameProblem,
  MAX_DEFAULT_SPECS,
  MAX_NAME_LENGTH,
  MAX_SPECS,
  moveValue,
} from '../rules/specDictionary'
import type { SpecValueDraft, ValueGroup } from '../types/specs'

/** What a goods item that is being edited must hear of, since changes are stored at once. */
interface Listeners {
  onSpecRenamed?(spec: Spec): void
  onSpecsDeleted?(ids: number[]): void
  /** `before` is what was listed until now, if anything. */
  onValuesLoaded?(specId: number, groups: ValueGroup[], before?: ValueGroup[]): void
  /**
   * Called before the groups are reloaded, so the list known to the listener still has the old
   * name.
   */
  onValueRenamed?(value: SpecValue): void
  onGroupDeleted?(group: ValueGroup): void
}

const openValueForm = defineWindow(() => import('./values/SpecValueForm.vue'))

const NAME_FIELD = { placeholder: '请输入', maxlength: MAX_NAME_LENGTH }

export const mayChangeSpecs = () => getUserAccResource('goodsManEdit')

export const confirmRemoval = (question: string) =>
  showConfirm(question, { buttons: ['取消', '删除'], danger: true })

function useSpecs(listeners: Listeners) {
  const specs = useLoad(api.getPropertyList)

  async function showAddSpecPopup(name = '') {
    // A list that has not loaded counts as 0, so the limit holds back nobody until then.
    const isFull = (specs.data.value?.length ?? 0) >= MAX_SPECS
    if (isFull) return void toastShow('系统的规格上限为30个')
    const spec = await promptName('新增规格', {
      name,
      ...NAME_FIELD,
      check: findSpecNameProblem,
      async save(typed, ticket) {
        // With a pending key an earlier attempt may already have created the spec, and the check
        // would then find its own name taken. The check is skipped and the same ticket goes out
        // again.
        if (ticket.pendingKey || (await api.isSpecNameFree(typed))) {
          return api.createSpec(typed, ticket)
        }
        return void toastShow('规格名称重复!')
      },
    })
    if (!spec) return undefined
    await specs.reload()
    return spec
  }

  // Swaps in the changed spec by id within a new array, which spares a reload. A list that has not
  // loaded stays undefined.
  function take(changed: Spec) {
    specs.data.value = specs.data.value?.map((spec) => (spec.id === changed.id ? changed : spec))
    return changed
  }

  const showChangeSpecName = (spec: Spec) =>
    promptName('修改规格名称', {
      name: spec.name,
      ...NAME_FIELD,
      check: findSpecNameProblem,
      async save(name, ticket) {
        const renamed = { ...spec, name }
        await api.updateSpec(renamed, ticket)
        // Saving the same name again is no rename, so listeners hear nothing.
        if (name !== spec.name) listeners.onSpecRenamed?.(renamed)
        return take(renamed)
      },
    })

  async function changeDefaultSpec(spec: Spec) {
    const changed: Spec = { ...spec, defaultType: spec.defaultType ? 0 : 1 }
    if (changed.defaultType) {
      // Counts on a fresh list, since the one held here may have fallen behind. Only switching on
      // is checked: with a limit of 3, a third default passes because 2 are found, and a fourth is
      // refused because 3 are found. Switching off skips this.
      const defaults = (await withSpinner(api.getPropertyList())).filter((one) => one.defaultType)
      if (defaults.length >= MAX_DEFAULT_SPECS) return toastShow('最多只能设置3个默认规格')
    }
    await withSpinner(api.updateSpec(changed))
    take(changed)
  }

  async function deleteSpecs(unwanted: readonly Spec[]): Promise<boolean> {
    const names = unwanted.map(({ name }) => name).join('、')
    if (!(await confirmRemoval(`你确定要删除${names}及其全部规格值？`))) return false
    const ids = unwanted.map(({ id }) => id)
    await withSpinner(api.deleteSpecs(ids))
    // Told before the reload, so listeners hear of the deletion even if reading the list again
    // fails.
    listeners.onSpecsDeleted?.(ids)
    await specs.reload()
    return true
  }

  const findSpec = (id: number) => specs.data.value?.find((spec) => spec.id === id)

  return { specs, findSpec, showAddSpecPopup, showChangeSpecName, changeDefaultSpec, deleteSpecs }
}

export function useSpecValues(listeners: Listeners = {}) {
  // Only setting or deleting an entry is reactive, not a change inside its array. Groups must
  // therefore be replaced through `setGroups` and never altered in place.
  const loaded = shallowReactive(new Map<number, ValueGroup[]>())
  const groupsOf = (specId: number) => loaded.get(specId) ?? []

  function setGroups(specId: number, groups: ValueGroup[]) {
    // Must be read before the new list is set, as it would otherwise be the new list. It is
    // undefined on the first load.
    const before = loaded.get(specId)
    loaded.set(specId, groups)
    listeners.onValuesLoaded?.(specId, groups, before)
  }

  const reload = async (specId: number) =>
    setGroups(specId, await withSpinner(api.getPropertyDetailById(specId)))

  /** Asks the back end only the first time. */
  async function loadGroups(specId: number): Promise<ValueGroup[]> {
    // An empty list is stored too and counts as loaded. A failed request stores nothing, so the
    // next call asks again.
    if (!loaded.has(specId)) setGroups(specId, await api.getPropertyDetailById(specId))
    return groupsOf(specId)
  }

  function replaceGroup(changed: ValueGroup) {
    const groups = groupsOf(changed.propertyId)
    setGroups(
      changed.propertyId,
      groups.map((one) => (one.id === changed.id ? changed : one)),
    )
  }

  const showAddSpecGroupPopup = (specId: number) =>
    promptName<SpecGroup>('新增分组', {
      ...NAME_FIELD,
      check: findGroupNameProblem,
      async save(name, ticket) {
        const isFree = ticket.pendingKey || (await api.isGroupNameFree(specId, name))
        if (!isFree) return void toastShow('规格分组名称重复')
        const group = await api.createGroup(specId, name, ticket)
        // The new group goes last and starts empty, so no reload is needed.
        setGroups(specId, [...groupsOf(specId), { ...group, values: [] }])
        return group
      },
    })

  const updateSpecGroupPopup = (group: ValueGroup) =>
    promptName('编辑分组', {
      name: group.name,
      ...NAME_FIELD,
      check: (name) => findGroupNameProblem(name, '规格分组名最大不能超过16个字'),
      async save(name) {
        await api.updateGroup({ ...group, name })
        replaceGroup({ ...group, name })
        return name
      },
    })

  async function deleteSpecGroupPopup(group: ValueGroup): Promise<boolean> {
    if (!(await confirmRemoval('你确定要删除该分组？'))) return false
    await withSpinner(api.deleteGroup(group.id))
    setGroups(
      group.propertyId,
      groupsOf(group.propertyId).filter(({ id }) => id !== group.id),
    )
    // By now `onValuesLoaded` has already been called with the list that lacks this group.
    listeners.onGroupDeleted?.(group)
    return true
  }

  async function editValue(value: SpecValueDraft): Promise<SpecValue | undefined> {
    const { propertyId } = value
    const saved = await openValueForm({
      value,
      groups: groupsOf(propertyId),
    })
    if (!saved) return undefined
    // The names of SKUs hold those of their values.
    if (value.id && saved.name !== value.name) {
      markGoodsStale()
      listeners.onValueRenamed?.(saved)
    }
    // The reload brings in the saved value wherever the form has put it, even in another group.
    await reload(propertyId)
    return saved
  }

  /** A value always belongs to a group, so a spec's first value brings one with it. */
  async function addValue(propertyId: number, start: { name?: string; groupId?: number } = {}) {
    // Spec groups that were never loaded look empty here as well, so call `loadGroups` first;
    // otherwise a spec that has groups gets another default one. The new group is kept even when
    // the value form is then cancelled.
    if (groupsOf(propertyId).length === 0) {
      const group = await withSpinner(api.createGroup(propertyId, '默认分组'))
      setGroups(propertyId, [{ ...group, values: [] }])
    }
    // Without a chosen group the value goes to the first one, which is the group just made when
    // there was none.
    const { name = '', groupId = groupsOf(propertyId)[0]?.id } = start
    return editValue({ propertyId, groupId, name, defaultType: 0, status: 1 })
  }

  async function deleteSpecPopup(group: ValueGroup, value: SpecValue) {
    if (!(await confirmRemoval('你确定要删除该规格值？'))) return
    await withSpinner(api.deleteValue(value.id))
    toastShow('删除成功!')
    // Built from the group as the caller passed it, so that must be the current one, or newer
    // changes to its values are lost.
    replaceGroup({ ...group, values: group.values.filter(({ id }) => id !== value.id) })
  }

  async function reorderSpecValue(group: ValueGroup, from: number, to: number) {
    const reordered = { ...group, values: moveValue(group.values, from, to) }
    // Shows the new order at once, while it is still being saved.
    replaceGroup(reordered)
    try {
      await withSpinner(api.saveValueOrder(reordered))
      toastShow('规格值排序成功！')
    } catch (error) {
      // Puts the order from before the move back, then passes the error on to the caller.
      replaceGroup(group)
      throw error
    }
  }

  return {
    groupsOf,
    loadGroups,
    showAddSpecGroupPopup,
    updateSpecGroupPopup,
    deleteSpecGroupPopup,
    addValue,
    editValue,
    deleteSpecPopup,
    reorderSpecValue,
  }
}

/** The company's specs with their groups and values, shared by the windows of one visit. */
export function useSpecDictionary(listeners: Listeners = {}) {
  // Both halves get the same listeners, but each call makes a new list and a new store of groups,
  // so windows that should share them must be handed the same result.
  return { ...useSpecs(listeners), ...useSpecValues(listeners) }
}

export type SpecDictionary = ReturnType<typeof useSpecDictionary>
