/*
 * Holds the state and actions of the window that edits a crowd's rules, or makes a new crowd when
 * no id is given. A loaded crowd passes through `take`, which fills the form and keeps a snapshot
 * of its parts in `opened`. Saving validates the form, reads the stored crowd again and merges the
 * user's edits against that snapshot before sending. Saving, resetting and deleting share one
 * `run`, and the window refuses to be dismissed while `saving` is set.
 */
import { computed, ref, watch } from 'vue'
import { getClientItems } from '@/domain/goods/api/clientItems'
import { pickClientItems } from '@/features/clients/pickers/clientItems'
import { pickClientTags } from '@/features/clients/pickers/tags'
import { getTagsToChoose } from '@/features/clients/tags/api'
import type { ClientTag } from '@/features/clients/types'
import { getUserAccResource } from '@/foundation/core/appContext'
import { RequestError } from '@/foundation/core/http'
import { refilled } from '@/foundation/core/http/sent'
import {
  keepBothInParts,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  useWindow,
  whileHere,
} from '@/foundation/platform'
import { useForm, useUnsavedGuard } from '@/foundation/widgets'
import { type CrowdDraft, deleteCrowd, getCrowd, resetCrowd, saveCrowd } from '../api'
import type { Crowd } from '../types'
import {
  conditionName,
  type CrowdForm,
  emptyForm,
  problemOf,
  toForm,
  toRules,
} from '../../rules/crowdRules'

/** What became of the crowd: it has this name now, or it is gone. */
export type CrowdEdited = { id?: number; name: string } | 'deleted'

/**
 * Compared with the name of the crowd as read, not with the one being typed, so renaming in the
 * form does not switch the view.
 */
const BIRTHDAY_CROWD = '生日客户'

const partsOf = (form: CrowdForm) => ({
  texts: { name: form.name.trim(), remark: form.remark.trim() },
  rules: toRules(form),
})

/** Some names may be unknown, as to a user without the right to see them. */
function namesOf(ids: number[], known: ClientTag[] = []): string {
  // Names are listed only if there is one for each id. With ids 3 and 8 and a name for 3 alone,
  // the text is "已选 2 个", not a list that hides one.
  const names = known.filter(({ id }) => ids.includes(id)).map(({ name }) => name)
  if (ids.length === 0) return '全部'
  return names.length === ids.length ? names.join('、') : `已选 ${ids.length} 个`
}

export function useCrowdEdit(
  crowdRulesId: number | undefined,
  close: (edited: CrowdEdited) => void,
) {
  const { saving, run } = useSave()
  useWindow().beforeDismiss(async () => !saving.value)
  const fields = useForm()
  const form = ref<CrowdForm>(emptyForm())
  const crowd = ref<Crowd>()
  let opened = partsOf(form.value)
  const { markSaved } = useUnsavedGuard(() => form.value)

  function take(read: Crowd) {
    crowd.value = read
    form.value = toForm(read)
    // The snapshot comes from a second `toForm`, as the pickers change `form.value.chosen` in
    // place.
    opened = partsOf(toForm(read))
    markSaved()
  }
  const load = useLoad(async () => (crowdRulesId ? getCrowd(crowdRulesId) : null))
  watch(load.data, (read) => read && take(read))

  // Only for the names of what is chosen, and for those who may see them.
  const tags = useLoad(async () => (getUserAccResource('clientTagView') ? getTagsToChoose() : []))
  const categories = useLoad(() => getClientItems())

  async function chooseTags() {
    const { chosen } = form.value
    const picked = await pickClientTags({
      selected: chosen.rulesClientTag.map((id) => ({ id })),
      isFilter: true,
    })
    if (picked) chosen.rulesClientTag = picked.map(({ id }) => id)
  }

  async function openClientAddItemModal() {
    const { chosen } = form.value
    const picked = await pickClientItems(chosen.rulesClientItem.map((id) => ({ id })))
    if (picked) chosen.rulesClientItem = picked.map(({ id }) => id)
  }

  /** A colleague may have changed the crowd since it was opened. */
  async function toStore(id?: number): Promise<CrowdDraft> {
    const told = id ? await whileHere(getCrowd(id)) : undefined
    // A stored crowd without a name is taken for a broken reply, before its empty texts can enter
    // the merge.
    if (told && !told.name) throw new RequestError('badReply')
    const stored = told && refilled(told, crowd.value ?? {})
    // A new crowd has nothing stored, so `now` is the same as `opened` and the user's edits are
    // the only changes.
    const now = stored ? partsOf(toForm(stored)) : opened
    const edited = partsOf(form.value)
    const { lay, layRows, ask } = keepBothInParts()
    const texts = lay(now.texts, opened.texts, edited.texts)
    const rules = layRows(now.rules, opened.rules, edited.rules, conditionName)
    await ask()
    // Missing rules differ from an empty list, which would say that all conditions were removed.
    // So `undefined` is sent, unless the user has added a condition.
    const keepsUnknownRules = stored && !stored.rules && rules.length === 0
    return { id: id ?? '', ...texts, rules: keepsUnknownRules ? undefined : rules }
  }

  function save() {
    if (!fields.validate()) return undefined
    const problem = problemOf(form.value)
    if (problem) return toastShow(problem)
    // The second read and the questions of the merge happen inside `run`, so that they belong to
    // the same save as the request itself.
    return run(async (ticket) => {
      const saved = await saveCrowd(await toStore(crowdRulesId), ticket)
      toastShow('保存人群规则成功')
      close(saved)
    })
  }

  async function resetRule(id: number) {
    const question = '确定重置条件，回复到初始值设置？'
    if (!(await showConfirm(question, { title: '重置', buttons: ['取消', '重置'] }))) return
    await run(async (ticket) => {
      // The crowd that comes back becomes the form and the new base for merging. The window stays
      // open, unlike after a save.
      take(await resetCrowd(id, ticket))
      toastShow('操作成功')
    })
  }

  async function deleteRule(id: number) {
    const options = { title: '删除人群', buttons: ['取消', '删除'], danger: true } as const
    if (!(await showConfirm('确定删除此人群？', options))) return
    await run(async (ticket) => {
      await deleteCrowd(id, ticket)
      toastShow('删除成功')
      close('deleted')
    })
  }

  return {
    load,
    form,
    crowd,
    saving,
    noEdit: computed(() => crowd.value?.defaultCrowdRules === 1),
    onlyShowBirthday: computed(() => crowd.value?.name === BIRTHDAY_CROWD),
    tagNames: computed(() => namesOf(form.value.chosen.rulesClientTag, tags.data.value)),
    categoryNames: computed(() =>
      namesOf(form.value.chosen.rulesClientItem, categories.data.value),
    ),
    chooseTags,
    openClientAddItemModal,
    save,
    resetRule,
    deleteRule,
  }
}
