/*
 * Drives the form for one notice. The stored settings are copied into the reactive `notice`, which
 * the choosers and toggles change, while `load.data` keeps them as they were opened. A save needs
 * both: it reads the notice again and merges what the user changed with what others changed
 * meanwhile. A chooser that answers undefined leaves the form as it is.
 */
import { computed, reactive, watch } from 'vue'
import { getSalers } from '@/domain/company/api'
import { getColleagues } from '@/domain/company/staffApi'
import { getClientItems } from '@/domain/goods/api/clientItems'
import { keepBoth, toastShow, useLoad, useSave, useScreen } from '@/foundation/platform'
import { useUnsavedGuard } from '@/foundation/widgets'
import { useChoices } from '../parts/useChoices'
import { getAllRoles, getNotice, saveNotice } from './api'
import { checkedDays, noticeTitle } from './noticeKinds'
import { NoticeRange, type AnyNotice } from './types'

/**
 * The range says whether the ids are roles or staff, so these must be merged as one group. A range
 * from one person with the ids of another would name the wrong receivers.
 */
const RECEIVERS = ['noticeRange', 'roleOrUserIds', 'sellerIds'] as const

export function useNoticeDetail() {
  const { params, back } = useScreen<'eventmenu.noticeSettingDetail'>()
  const { type, noticeType } = params
  const { saving, run } = useSave()
  const notice = reactive<Partial<AnyNotice>>({})
  const { markSaved } = useUnsavedGuard(() => notice)

  const load = useLoad(() => getNotice(type, noticeType))
  watch(load.data, (stored) => {
    Object.assign(notice, stored)
    // Has to follow the copying, or the values just loaded would count as unsaved changes.
    markSaved()
  })
  const roles = useChoices(getAllRoles)
  const staff = useChoices(async () =>
    (await getColleagues()).map(({ id, realName }) => ({ id, text: realName })),
  )
  const clientItems = useChoices(async () =>
    (await getClientItems()).map(({ id, name }) => ({ id, text: name })),
  )
  const salers = useChoices(async () =>
    (await getSalers({ isSearchParam: true })).map(({ val, text }) => ({ id: val, text })),
  )

  const ids = () => notice.roleOrUserIds ?? []
  const isChosen = (range: number) => notice.noticeRange === range

  /** By range: roles that were ticked stay so while she tries out staff, and the other way round. */
  const ticked: Partial<Record<number, number[]>> = {}
  // `take` sets range and ids in one go and the watcher runs afterwards, so the ids are filed
  // under the new range. Roles [4] and then staff [9] leave { 1: [4], 2: [9] }.
  watch(ids, (chosen) => (ticked[notice.noticeRange ?? 0] = chosen))

  async function openSelectRoles() {
    const chosen = ticked[NoticeRange.roles] ?? []
    take(NoticeRange.roles, await roles.tick('选择角色', chosen))
  }

  /** Everybody is ticked at first, as leaving some out is quicker than ticking the rest. */
  async function openSelectUsers() {
    const chosen = ticked[NoticeRange.staff] ?? []
    take(NoticeRange.staff, await staff.tick('选择员工', chosen.length > 0 ? chosen : undefined))
  }

  function take(noticeRange: number, roleOrUserIds?: number[]) {
    // An empty list is taken over as well; `save` then refuses it if the notice is on.
    if (roleOrUserIds) Object.assign(notice, { noticeRange, roleOrUserIds })
  }

  async function openSalerClient() {
    const sellerIds = await salers.tick('选择销售员', notice.sellerIds ?? [])
    if (sellerIds) Object.assign(notice, { noticeRange: NoticeRange.ownSaler, sellerIds })
  }

  async function openSelectClient() {
    const chosen = await clientItems.tick('选择客户分类', notice.clientItemIds ?? [])
    if (chosen) notice.clientItemIds = chosen
  }

  const receivers = computed(() => {
    // `roleOrUserIds` belongs to the current range alone, so the other rows show no names: staff
    // ids looked up among the roles would give wrong ones.
    const row = (range: number, text: string, names: string) => ({
      range,
      text,
      note: isChosen(range) ? names : '',
    })
    const all = [
      { ...row(NoticeRange.roles, '指定角色', roles.namesOf(ids())), choose: openSelectRoles },
      { ...row(NoticeRange.staff, '指定员工', staff.namesOf(ids())), choose: openSelectUsers },
    ]
    const own = row(NoticeRange.ownSaler, '客户的销售员', salers.namesOf(notice.sellerIds))
    return type === 1 ? all : [...all, { ...own, choose: openSalerClient }]
  })

  // Builds a new list each time. `notice` shares its arrays with `load.data`, and changing one in
  // place would also change the opened state that `save` compares with.
  const toggled = (list: number[] = [], value: number) =>
    list.includes(value) ? list.filter((one) => one !== value) : [...list, value]

  function changeDays(typed?: number | null) {
    const { days, problem } = checkedDays(typed)
    notice.dayThreshold = days
    if (problem) toastShow(problem)
  }

  async function save() {
    const opened = load.data.value
    if (!opened) return
    const changed: AnyNotice = { ...opened, ...notice }
    // The clients' own salespersons count as receivers even with none chosen; the other ranges
    // need at least one id.
    const hasReceivers =
      changed.noticeRange === NoticeRange.ownSaler ||
      (!!changed.noticeRange && changed.roleOrUserIds.length > 0)
    // A notice that is off may be saved incomplete.
    if (changed.noticeSwitch && changed.noticeChannelTypes.length === 0) {
      return toastShow('请选择通知方式')
    }
    if (changed.noticeSwitch && !hasReceivers) return toastShow('请选择接收人')
    await run(async (ticket) => {
      // A colleague may have changed the notice since it was opened. A refusal reads as one that is off.
      const now = await getNotice(type, noticeType)
      // Without an id, the fresh answer may be just the blank notice, and merging with that would
      // look as if a colleague had emptied every field.
      const stored = now.noticeId ? now : opened
      await saveNotice(type, await keepBoth(stored, opened, changed, [RECEIVERS]), ticket)
      // Before `back`, so that the guard finds nothing unsaved on leaving.
      markSaved()
      toastShow('保存成功', { duration: 'short' })
      await back()
    })
  }

  return {
    type,
    noticeType,
    load,
    notice,
    saving,
    save,
    receivers,
    changeDays,
    openSelectClient,
    title: noticeTitle(type, noticeType),
    clientItemNames: computed(() => clientItems.namesOf(notice.clientItemIds)),
    isChosen,
    toggleChannel: (channel: number) =>
      (notice.noticeChannelTypes = toggled(notice.noticeChannelTypes, channel)),
    toggleSource: (source: number) =>
      (notice.registerSources = toggled(notice.registerSources, source)),
  }
}
