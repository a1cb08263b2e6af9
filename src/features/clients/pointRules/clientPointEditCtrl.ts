/*
 * Runs the screen that edits one point rule: which client categories it covers, its discount and
 * its goods. The edits collect in `rule`, a copy of the one in the screen's params, which stays as
 * it was opened and serves as the base for merging on save. A new rule already exists in the cloud
 * when the screen opens, so leaving without saving deletes it again. An existing rule has the
 * usual guard against losing edits instead.
 */
import { computed, reactive, ref } from 'vue'
import {
  defineWindow,
  keepBoth,
  showAlert,
  showConfirm,
  toastHint,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { useForm, useUnsavedGuard } from '@/foundation/widgets'
import { getClientItems } from '@/domain/goods/api/clientItems'
import { deletePointRules, getPointRules, saveOrUpdatePointRules } from './api'
import { covers, coversAll } from '../rules/pointRule'
import type { ClientItem } from '@/domain/goods/types'

const openDiscountWindow = defineWindow(() => import('./PointDiscountWindow.vue'))
const openCategoriesWindow = defineWindow(() => import('./PointCategoriesWindow.vue'))

export function useClientPointEdit() {
  const screen = useScreen<'eventmenu.clientPointEdit'>()
  const { others, isNew } = screen.params
  // The copy is shallow, so nested lists are still shared with the params. Replace
  // `clientItemPointRules`, as the code below does, and never push to it, or the opened state
  // changes too.
  const rule = reactive({ ...screen.params.rule })
  const items = useLoad(() => getClientItems())
  const form = useForm()
  const { saving, run } = useSave()

  // Keeps the switch off after the user turned it off, even while the ticks still cover all
  // categories.
  const isPartChosen = ref(false)
  // Tells whether the switch was turned on during this visit; then turning it off clears the ticks
  // that it set.
  let isAllChosenHere = false
  // Stored rule covering all, switched off: the ticks stay. Switched on here and then off: the
  // list becomes empty. Switching on ticks the categories loaded so far, so none if they have not
  // arrived.
  const isForAll = computed({
    get: () => !isPartChosen.value && coversAll(rule, items.data.value ?? []),
    set(isOn) {
      isPartChosen.value = !isOn
      // What was stored stays ticked, so that a few can be taken out.
      if (!isOn && !isAllChosenHere) return
      isAllChosenHere = isOn
      const covered = isOn ? (items.data.value ?? []) : []
      rule.clientItemPointRules = covered.map(({ id }) => ({ clientItem: id }))
    },
  })

  // With 3 and 5 ticked, toggling 5 leaves 3, and toggling 7 gives 3, 5, 7. The switch for all
  // goes off in either case.
  function toggleCategory(item: ClientItem) {
    isPartChosen.value = true
    const rest = rule.clientItemPointRules.filter(({ clientItem }) => clientItem !== item.id)
    rule.clientItemPointRules = covers(rule, item) ? rest : [...rest, { clientItem: item.id }]
  }

  async function editDiscount() {
    // Object.assign skips undefined, so a window that answers nothing leaves the rule untouched.
    Object.assign(rule, await openDiscountWindow({ rule, items: items.data.value ?? [] }))
  }

  let isUnsaved = !!isNew
  // For a new rule the guard watches nothing, since the hook below already asks, and the user
  // would otherwise be asked twice.
  const { markSaved } = useUnsavedGuard(() => !isNew && rule)
  screen.beforeLeave(async () => {
    if (!isUnsaved) return true
    const options = { buttons: ['取消', '确认'], danger: true } as const
    if (!(await showConfirm('你还未保存客户积分，确认要离开？', options))) return false
    // Should the cloud keep a company's only rule: it covers nobody until it is saved.
    return (await run(discard)) ?? others.length === 0
  })

  // The `true` marks success, as `run` gives undefined when the deletion did not go through.
  async function discard() {
    await withSpinner(deletePointRules([rule.id]))
    return true
  }

  // Both flags are cleared before going back. Otherwise the leave hook would still see a new rule
  // as unsaved and offer to delete what was just saved.
  async function leave(message: string) {
    isUnsaved = false
    markSaved()
    toastShow(message)
    await screen.back()
  }

  async function saveRule() {
    if (rule.clientItemPointRules.length === 0) return toastHint('请选择适用的客户分类')
    if (!form.validate()) return
    // What was emptied in a part that is switched off has not been checked.
    const opened = screen.params.rule
    // With `cashState` off, the opened point and amount are sent. Opened with 10 and 5 and then
    // emptied, the rule still goes out with 10 and 5.
    const { point, amount } = opened
    const edited = rule.cashState ? rule : { ...rule, point, amount }
    await run(async (ticket) => {
      // A colleague may have changed the rule since it was opened.
      const stored = (await getPointRules()).find(({ id }) => id === rule.id)
      // Merges three states: what is stored now, what was opened and what was edited. If the rule
      // is no longer stored there is nothing to merge, and the edited one is sent.
      const sent = stored ? await keepBoth(stored, opened, edited) : edited
      await saveOrUpdatePointRules(sent, ticket)
      await leave('保存成功')
    })
  }

  async function removeRule() {
    // `others` comes from the screen's params, so it counts the rules known when the screen was
    // opened.
    if (others.length === 0) return showAlert('至少存在一条客户积分规则！')
    const options = { buttons: ['取消', '删除'], danger: true } as const
    if (!(await showConfirm('确定要删除该客户积分吗？', options))) return
    if (await run(discard)) await leave('删除成功')
  }

  return {
    rule,
    isNew,
    items,
    isForAll,
    toggleCategory,
    // Tells whether another rule already covers the category, judged by the same `others`.
    isUnderAnotherRule: (item: ClientItem) => others.some((other) => covers(other, item)),
    editDiscount,
    editGoods: () => openCategoriesWindow({ ruleId: rule.id }),
    saving,
    saveRule,
    removeRule,
  }
}
