/*
 * Holds the state and the actions of the assistant's settings screen. Loading reads the shared
 * agent profile anew and copies it twice: into the form, which the taps change, and into opened,
 * which stays as the base for comparison. Taps on options go through one table of clicks, while
 * new or renamed options are stored at once, apart from the form. Saving checks the form, reads
 * the profile again, merges both sides against opened and only then writes and leaves.
 */
import { computed, reactive, shallowRef } from 'vue'
import { deepCopy } from '@/foundation/core/collections/records'
import { unlessFailed } from '@/foundation/core/http'
import { refilled } from '@/foundation/core/http/sent'
import { cityOnce } from '@/foundation/core/places/addressTexts'
import { getAreaByCode } from '@/foundation/core/places/areas'
import {
  defineWindow,
  keepBoth,
  reportFailure,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  whileHere,
} from '@/foundation/platform'
import { confirmPastedAddress } from '@/foundation/services/address/pasteAddress'
import { pickArea, promptName, useUnsavedGuard } from '@/foundation/widgets'
import {
  childrenOf,
  newProfile,
  problemOf,
  showCard,
  takesSecondCategory,
  toggled,
  toggledBusiness,
} from '../rules/agentProfile'
import { agent, mergeTagList, reloadAgent, saveSetting } from './agentProfile'
import { saveTag } from './profileApi'
import { type AiTag, TagType } from './profileTypes'
import { TAG_LISTS, type TagListName } from './tagLists'

const MAX_ADDRESS_LENGTH = 50

const openAgeWindow = defineWindow(() => import('./AgeWindow.vue'))

export function useAgentSetting() {
  const { back } = useScreen()
  const form = reactive(newProfile())
  // The profile as it was last read, with the relations stored since. Both relate and save compare
  // with it, so edits must go to form and not here.
  let opened = newProfile()
  // A shallowRef notices only a new array, so changes to the tags have to replace the list instead
  // of pushing into it.
  const tags = shallowRef<AiTag[]>([])
  const areaText = shallowRef('')
  const { markSaved } = useUnsavedGuard(() => form)

  async function showArea() {
    const names = await unlessFailed(getAreaByCode(form.cityCodeList))
    areaText.value = cityOnce(names?.join(' ').trim())
  }

  const loaded = useLoad(async () => {
    await reloadAgent()
    // Without the options the rest can be filled in. They are read again when one is added.
    tags.value = (await mergeTagList().catch(reportFailure)) ?? []
    // Two separate copies: if form shared its lists with opened or with the agent's own data, an
    // edit there could change the base too, and the merge in save could no longer tell what was
    // edited.
    opened = deepCopy(agent.aiSettingModalData)
    Object.assign(form, deepCopy(opened))
    // Sub-categories mean nothing without their business category. They go before markSaved, so
    // that this tidying is not taken for an edit by the user.
    if (!form.firstCategoryId) form.secondCategoryIdList = []
    markSaved()
    await showArea()
    return true
  })

  const ofType = (type: number) => tags.value.filter((tag) => tag.type === type)
  const secondCategories = computed(() => childrenOf(tags.value, form))
  const optionsOf = (list: TagListName) =>
    list === 'secondCategory' ? secondCategories.value : ofType(TAG_LISTS[list].type)

  function handleAssistantIndustryClick(id: number) {
    form.assistantIndustryIdList = toggledBusiness(form.assistantIndustryIdList, id)
    // Sub-categories stay as long as one of the chosen main businesses has them; once none does,
    // they are dropped, since the form would otherwise save choices that are no longer offered.
    if (!takesSecondCategory(tags.value, form.assistantIndustryIdList)) {
      form.secondCategoryIdList = []
    }
  }

  function firstCategoryClick(id: number) {
    // Without this, a second tap on the chosen category would empty its sub-categories.
    if (id === form.firstCategoryId) return
    form.firstCategoryId = id
    form.secondCategoryIdList = []
  }

  /** What a tap on an option does. */
  const CLICKS: Record<TagListName, (id: number) => void> = {
    firstCategory: firstCategoryClick,
    secondCategory: (id) => (form.secondCategoryIdList = toggled(form.secondCategoryIdList, id)),
    // Holds one id at most: with [3] chosen, a tap on 5 gives [5], and a tap on 3 gives [].
    clientFeature: (id) =>
      (form.goodsClientFeatureIdList = form.goodsClientFeatureIdList.includes(id) ? [] : [id]),
    role: (id) => (form.roleId = form.roleId === id ? '' : id),
    applyAge: (id) => (form.goodsApplyAgeId = form.goodsApplyAgeId === id ? '' : id),
  }

  const CHOSEN: Record<TagListName, () => (number | '')[]> = {
    firstCategory: () => [form.firstCategoryId],
    secondCategory: () => form.secondCategoryIdList,
    clientFeature: () => form.goodsClientFeatureIdList,
    role: () => [form.roleId],
    applyAge: () => [form.goodsApplyAgeId],
  }

  /** Puts a new sub-category under the chosen business category, for everybody at once. */
  async function relate(id: number) {
    // Taken before the first await, so that a tap on another category meanwhile does not move the
    // new sub-category there.
    const first = String(form.firstCategoryId)
    // A colleague may have changed the profile since it was opened.
    await reloadAgent()
    const stored = refilled(agent.aiSettingModalData, opened)
    const { categoryRelation = {} } = stored
    // Adds to what is stored now: with category 8, id 12 and { 8: [3], 9: [4] } it becomes { 8:
    // [3, 12], 9: [4] }.
    const changed = { ...categoryRelation, [first]: [...(categoryRelation[first] ?? []), id] }
    form.categoryRelation = changed
    // Writes the stored profile with the new relation, not the form, so the other edits on the
    // screen stay unsaved until save.
    await saveSetting({ ...stored, categoryRelation: changed })
    // The relation is stored now, so the base must hold it as well; otherwise the later merge
    // would count it as an edit of this form.
    opened.categoryRelation = deepCopy(changed)
  }

  /** An option keeps its former name until the new one is stored. */
  async function store(list: TagListName, tag: AiTag, name: string): Promise<AiTag> {
    const saved = { ...tag, ...(await saveTag({ ...tag, name })), name }
    const id = Number(saved.id)
    // A tag that had an id takes the place of the very object that was edited; a new one goes to
    // the end.
    tags.value = tag.id
      ? tags.value.map((one) => (one === tag ? saved : one))
      : [...tags.value, saved]
    if (list === 'secondCategory' && !tag.id) await relate(id)
    // For some lists a click on a chosen option takes it out, so a renamed option that is already
    // chosen must not be clicked again.
    if (!CHOSEN[list]().includes(id)) CLICKS[list](id)
    return saved
  }

  /** Asks for the name of an option, which is stored and chosen. */
  async function editTag(list: TagListName, tag: AiTag) {
    // The options may have failed to load with the screen. They are needed here, or the check for
    // a name already taken would have nothing to compare with.
    if (tags.value.length === 0) tags.value = await whileHere(mergeTagList())
    const { title, taken } = TAG_LISTS[list]
    const problem = (name: string) =>
      optionsOf(list).some((one) => one !== tag && one.name === name) ? taken : undefined
    // An empty or unchanged name sends nothing and gives the tag back as it was.
    const save = async (name: string) => (!name || name === tag.name ? tag : store(list, tag, name))
    if (list === 'applyAge') await openAgeWindow({ title, name: tag.name, problem, save })
    else await promptName(title, { name: tag.name, check: problem, save })
  }

  function handleAddLabel(list: TagListName) {
    if (list === 'secondCategory' && !form.firstCategoryId) return toastShow('请先选择大类！')
    return editTag(list, { id: '', name: '', isCustom: true, type: TAG_LISTS[list].type })
  }

  async function changeArea() {
    const area = await pickArea(form.cityCodeList)
    if (!area) return
    form.cityCodeList = area.areaDataId.map(String)
    await showArea()
  }

  async function pasteAddress() {
    const pasted = await confirmPastedAddress()
    if (!pasted) return
    form.comAddress = pasted.detail.slice(0, MAX_ADDRESS_LENGTH)
    const codes = [pasted.provinceCode, pasted.cityCode, pasted.areaCode]
    // If the pasted text yields no code at all, the area chosen before stays.
    if (codes.some(Boolean)) form.cityCodeList = codes
    await showArea()
  }

  const { saving, run } = useSave()

  async function save() {
    const problem = problemOf(form)
    if (problem) return toastShow(problem)
    await run(async (ticket) => {
      // A colleague may have changed the profile since it was opened.
      await reloadAgent()
      // The sub-categories belong to the first category, so the two enter the merge as one group.
      const groups = [['firstCategoryId', 'secondCategoryIdList']] as const
      const whole = await keepBoth(agent.aiSettingModalData, opened, form, groups)
      await saveSetting(deepCopy(whole), ticket)
      // Must come before back, or the guard would still compare the form with its state before
      // saving.
      markSaved()
      await back()
    })
  }

  return {
    form,
    loaded,
    areaText,
    saving,
    save,
    optionsOf,
    editTag,
    handleAddLabel,
    handleAssistantIndustryClick,
    // An empty choice comes out as 0 here, because Number('') is 0.
    chosenOf: (list: TagListName) => CHOSEN[list]().map(Number),
    click: (list: TagListName, id: number) => CLICKS[list](id),
    showCard: (card: number) => showCard(card, form),
    shopLocations: computed(() => ofType(TagType.shopLocation)),
    assistantIndustrys: computed(() => ofType(TagType.mainBusiness)),
    showSecondCategory: computed(() =>
      takesSecondCategory(tags.value, form.assistantIndustryIdList),
    ),
    changeArea,
    pasteAddress,
  }
}

export type AgentSetting = ReturnType<typeof useAgentSetting>
