import { computed, reactive, watch } from 'vue'
import { getSalers } from '@/domain/company/api'
import { getStaffPage } from '@/domain/company/staffApi'
import { getClientItems } from '@/domain/goods/api/clientItems'
import { allPages } from '@/foundation/core/http/allPages'
import { back, toastShow, useLoad, useSave, useScreen } from '@/foundation/platform'
import { chooseMany, useUnsavedGuard } from '@/foundation/widgets'
import { getAllRoles, getNotice, saveNotice } from './api'
import { checkedDays, noticeTitle } from './noticeKinds'
import { NoticeRange, type AnyNotice } from './types'

interface Choice {
  id: number
  text: string
}

const namesOf = (choices: Choice[], ids: readonly number[]) =>
  choices
    .filter(({ id }) => ids.includes(id))
    .map(({ text }) => text)
    .join('、')

/** Answers the ticked ids, or nothing. */
async function tick(title: string, items: Choice[], selected: readonly number[]) {
  const chosen = await chooseMany({
    ...{ title, items, selected },
    key: ({ id }) => id,
    text: ({ text }) => text,
  })
  return chosen?.map(({ id }) => id)
}

export function useNoticeDetail() {
  const { type, noticeType } = useScreen<'eventmenu.noticeSettingDetail'>().params
  const { saving, run } = useSave()
  const notice = reactive<Partial<AnyNotice>>({})
  const { markSaved } = useUnsavedGuard(() => notice)

  const load = useLoad(async () => {
    const [roles, clientItems, salers] = await Promise.all([
      getAllRoles(),
      getClientItems(),
      getSalers({ isSearchParam: true }),
    ])
    const [stored, staff] = await Promise.all([
      getNotice(type, noticeType),
      allPages((page) => getStaffPage(page, { settingT: true })),
    ])
    return {
      stored,
      roles: roles.map(({ roleId, roleName }) => ({ id: roleId, text: roleName })),
      staff: staff.map(({ id, realName }) => ({ id, text: realName })),
      clientItems: clientItems.map(({ id, name }) => ({ id, text: name })),
      salers: salers.map(({ val, text }) => ({ id: val, text })),
    }
  })
  watch(load.data, (data) => {
    Object.assign(notice, data?.stored)
    markSaved()
  })

  const ids = () => notice.roleOrUserIds ?? []
  const isChosen = (range: number) => notice.noticeRange === range

  async function openSelectRoles() {
    const selected = isChosen(NoticeRange.roles) ? ids() : []
    take(NoticeRange.roles, await tick('选择角色', load.data.value?.roles ?? [], selected))
  }

  /** Everybody is ticked at first, as leaving some out is quicker than ticking the rest. */
  async function openSelectUsers() {
    const staff = load.data.value?.staff ?? []
    const chosen = isChosen(NoticeRange.staff) ? ids() : []
    const selected = chosen.length > 0 ? chosen : staff.map(({ id }) => id)
    take(NoticeRange.staff, await tick('选择员工', staff, selected))
  }

  function take(noticeRange: number, roleOrUserIds?: number[]) {
    if (roleOrUserIds) Object.assign(notice, { noticeRange, roleOrUserIds })
  }

  async function openSalerClient() {
    const salers = load.data.value?.salers ?? []
    const sellerIds = await tick('选择销售员', salers, notice.sellerIds ?? [])
    if (sellerIds) Object.assign(notice, { noticeRange: NoticeRange.ownSaler, sellerIds })
  }

  async function openSelectClient() {
    const items = load.data.value?.clientItems ?? []
    notice.clientItemIds =
      (await tick('选择客户类型', items, notice.clientItemIds ?? [])) ?? notice.clientItemIds
  }

  const receivers = computed(() => {
    const { roles = [], staff = [], salers = [] } = load.data.value ?? {}
    const row = (range: number, text: string, choices: Choice[], chosen: readonly number[]) => ({
      ...{ range, text, note: isChosen(range) ? namesOf(choices, chosen) : '' },
    })
    const all = [
      { ...row(NoticeRange.roles, '指定角色', roles, ids()), choose: openSelectRoles },
      { ...row(NoticeRange.staff, '指定员工', staff, ids()), choose: openSelectUsers },
    ]
    const own = row(NoticeRange.ownSaler, '客户的销售员', salers, notice.sellerIds ?? [])
    return type === 1 ? all : [...all, { ...own, choose: openSalerClient }]
  })

  const toggled = (list: number[] = [], value: number) =>
    list.includes(value) ? list.filter((one) => one !== value) : [...list, value]

  function changeDays(typed?: number | null) {
    const { days, problem } = checkedDays(typed)
    notice.dayThreshold = days
    if (problem) toastShow(problem)
  }

  async function save() {
    const { stored } = load.data.value ?? {}
    if (!stored) return
    const changed: AnyNotice = { ...stored, ...notice }
    const hasReceivers =
      changed.noticeRange === NoticeRange.ownSaler ||
      (!!changed.noticeRange && changed.roleOrUserIds.length > 0)
    if (changed.noticeSwitch && changed.noticeChannelTypes.length === 0) {
      return toastShow('请选择通知方式')
    }
    if (changed.noticeSwitch && !hasReceivers) return toastShow('请选择接收人')
    await run(async (ticket) => {
      await saveNotice(type, changed, ticket)
      markSaved()
      toastShow('保存成功', { duration: 'short' })
      await back()
    })
  }

  return {
    ...{ type, noticeType, load, notice, saving, save, receivers, changeDays, openSelectClient },
    title: noticeTitle(type, noticeType),
    clientItemNames: computed(() =>
      namesOf(load.data.value?.clientItems ?? [], notice.clientItemIds ?? []),
    ),
    isChosen,
    toggleChannel: (channel: number) =>
      (notice.noticeChannelTypes = toggled(notice.noticeChannelTypes, channel)),
    toggleSource: (source: number) =>
      (notice.registerSources = toggled(notice.registerSources, source)),
  }
}
