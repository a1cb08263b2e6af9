/*
 * Edits one freight template, either a stored one named by the screen's `id` or a new one. The
 * form changes `state.templet` in place, while `opened` keeps the template as it was read. Saving
 * checks the rules, merges the form with what is stored by now, converts the rules and sends the
 * whole. The first rule in the list is the general one, and the others are for chosen provinces.
 */
import { reactive } from 'vue'
import { deepCopy } from '@/foundation/core/collections/records'
import {
  defineWindow,
  keepBothWithin,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { useUnsavedGuard } from '@/foundation/widgets'
import { deleteFreightTemplet, getFreightTemplet, saveFreightTemplet } from '../freightApi'
import {
  findTempletFault,
  type RuleDraft,
  takenProvinces,
  type TempletDraft,
  toRule,
} from '../rules/freight'

const openProvinces = defineWindow(() => import('./ProvinceWindow.vue'))

/** The fees are left to the user: a template that was saved in haste must not deliver free. */
const newRule = (): RuleDraft => ({
  initNumber: 1,
  continuedNumber: 1,
  freeAmountEnable: 0,
  deliveryFeeTempletItemAreaList: [],
})

const newTemplet = (): TempletDraft => ({
  deliveryFeeTempletVO: { templetName: '', isDefault: 0, templateType: 1 },
  deliveryFeeTempletItemList: [newRule()],
})

export function useFreightEdit() {
  const { params, back } = useScreen<'eventmenu.brdFreightgEdit'>()
  const { id } = params
  const state = reactive({ templet: newTemplet() })
  // A second call, not the object in `state`, so that edits of the form do not change the base for
  // comparison.
  let opened = newTemplet()
  const { markSaved } = useUnsavedGuard(() => state.templet)
  const load = useLoad(async () => {
    if (id) {
      opened = await getFreightTemplet(id)
      // The form edits nested rules in place, so a shallow copy would let those edits into
      // `opened` and hide them from the merge.
      state.templet = deepCopy(opened)
      const rules = state.templet.deliveryFeeTempletItemList
      // Gives the form a rule to show. Only the form gets it, and `markSaved` below runs after it,
      // so it does not count as an unsaved change.
      if (rules.length === 0) rules.push(newRule())
    }
    markSaved()
    return true
  })
  const { saving, run } = useSave()
  const deletion = useSave()

  /** A colleague may have changed the template since it was opened. Its rules go together. */
  async function toStore(edited: TempletDraft): Promise<TempletDraft> {
    // A new template has no stored version to merge with.
    if (!id) return edited
    const stored = await whileHere(getFreightTemplet(id))
    return keepBothWithin(['deliveryFeeTempletVO'], stored, opened, edited)
  }

  const saveTemplate = () =>
    run(async (ticket) => {
      const { deliveryFeeTempletVO: templet, deliveryFeeTempletItemList: rules } = state.templet
      const fault = findTempletFault(templet.templetName, rules, opened.deliveryFeeTempletItemList)
      if (fault) return toastShow(fault, { position: 'center' })
      const whole = await toStore(state.templet)
      const saved = {
        ...whole,
        deliveryFeeTempletItemList: whole.deliveryFeeTempletItemList.map(toRule),
      }
      const told = await withSpinner(saveFreightTemplet(saved, ticket))
      // Must come before `back()`, or the guard would still see unsaved changes.
      markSaved()
      toastShow(told, { duration: 'short' })
      await back()
    })

  const deleteTemplate = () =>
    deletion.run(async () => {
      const question = `删除运费模板「${state.templet.deliveryFeeTempletVO.templetName}」？`
      if (!id || !(await showConfirm(question, { buttons: ['取消', '删除'], danger: true }))) return
      const told = await withSpinner(deleteFreightTemplet(id))
      // Edits to a template that is now deleted must not hold the user back.
      markSaved()
      toastShow(told, { duration: 'short' })
      await back()
    })

  async function openSelectProvinceModal(rule: RuleDraft) {
    const chosen = await openProvinces({
      chosen: rule.deliveryFeeTempletItemAreaList,
      taken: takenProvinces(state.templet.deliveryFeeTempletItemList, rule),
    })
    // Without an answer the rule keeps its provinces. An empty list is truthy, so confirming with
    // none chosen clears them.
    if (chosen) rule.deliveryFeeTempletItemAreaList = chosen
  }

  /** Most differ from the general rule by one figure. */
  function addAreaTemplate() {
    const rules = state.templet.deliveryFeeTempletItemList
    const { initNumber, initFee, continuedNumber, continuedFee, freeAmountEnable, freeAmount } =
      rules[0] ?? newRule()
    // With an `initFee` of 8 and a `continuedFee` of 2 in the first rule, the new one also starts
    // with 8 and 2. Its province list is a new array, so the two rules do not share one.
    rules.push({
      initNumber,
      initFee,
      continuedNumber,
      continuedFee,
      freeAmountEnable,
      freeAmount,
      deliveryFeeTempletItemAreaList: [],
    })
  }

  return {
    state,
    load,
    saving,
    isStored: !!id,
    saveTemplate,
    deleteTemplate,
    openSelectProvinceModal,
    addAreaTemplate,
    deleteAreaTemplate: (position: number) =>
      state.templet.deliveryFeeTempletItemList.splice(position, 1),
  }
}
