/*
 * Holds the state and actions of the visitors screen. The period, the access source and the chosen
 * client feed one load, whose days are flattened into rows: a heading for each day, followed by
 * its visits. Switching between detail and client view regroups the loaded days without asking the
 * server again. The actions lead from a visit to the member or client behind it, or switch that
 * client's access to the shop and write the result into the loaded record.
 */
import { computed, reactive, ref, shallowRef, triggerRef } from 'vue'
import { batchUpdateClientShopVisible } from '@/features/clients/api'
import { changeMember } from '@/features/clients/pickers/member'
import type { ClientChoice } from '@/features/clients/types'
import { AppContext } from '@/foundation/core/appContext'
import { compareDatesByParts, getOffsetDayBegin } from '@/foundation/core/time/dates'
import {
  checkRight,
  go,
  ticketOf,
  toastShow,
  useLoad,
  useSave,
  useScreen,
} from '@/foundation/platform'
import { pickDate, showActions, showOptions } from '@/foundation/widgets'
import { withBegin, withEnd } from '../rules/visitPeriod'
import { hasClient, isGuest, visitsByClient } from '../rules/visits'
import type { VisitRecord } from '../settingsTypes'
import { getVisits, type VisitQuery } from './api'

export const ACCESSSOURCE = [
  { val: '', text: '全部' },
  { val: 'wxa-deposit', text: '小程序' },
  { val: 'wxa-common', text: '公共小程序' },
  { val: 'common', text: '网页' },
]

const RECORDTYPELIST = {
  byDetail: { val: 'byDetail', text: '按明细' },
  byCustomer: { val: 'byCustomer', text: '按客户' },
} as const

export type VisitRow =
  | { kind: 'day'; key: string; day: string }
  | { kind: 'visit'; key: string; visit: VisitRecord; earlier: VisitRecord[] }

export function useVisitors() {
  const screen = useScreen()
  const now = Date.now()
  // Offset -6 from today makes seven calendar days with today counted: opened on the 10th, the
  // period begins on the 4th.
  const queryCondition = reactive<VisitQuery>({
    createTimeBegin: getOffsetDayBegin(now, -6).getTime(),
    createTimeEnd: now,
    accessSource: '',
  })
  const recordTypeObj = shallowRef<{ val: string; text: string }>(RECORDTYPELIST.byDetail)
  const client = shallowRef<ClientChoice>()

  /** A period that reaches today goes on to the moment of asking. */
  function latestEnd() {
    // Asking again for the time on each load lets a screen left open pick up visits made since. An
    // end on an earlier day is passed on unchanged.
    const { createTimeEnd: end } = queryCondition
    const isToday = compareDatesByParts(end, Date.now(), ['year', 'month', 'day'])
    return isToday ? Date.now() : end
  }
  // The refreshed end goes into the request alone and is not written back to queryCondition, which
  // is also what the query below is made of. The spread there reads each field of the reactive
  // condition, not just the object.
  const load = useLoad(
    () => getVisits({ ...queryCondition, createTimeEnd: latestEnd(), clientId: client.value?.val }),
    { query: () => [{ ...queryCondition }, client.value] },
  )
  screen.onStale('clients', load.reload)

  const rows = computed((): VisitRow[] =>
    (load.data.value?.days ?? []).flatMap(({ day, visits }) => {
      // In client view the latest visit leads the row and the others follow backwards: a visitList
      // of [a, b, c] gives earlier as [b, a]. slice makes a copy, so reverse leaves the grouped
      // list as it was.
      const entries =
        recordTypeObj.value.val === 'byDetail'
          ? visits.map((visit) => ({ visit, earlier: [] }))
          : visitsByClient(visits).map(({ latest, visitList }) => ({
              visit: latest,
              earlier: visitList.slice(0, -1).reverse(),
            }))
      // Positions start at 0 again under each heading, so the day in the key keeps rows of
      // different days apart.
      return [
        { kind: 'day', key: day, day },
        ...entries.map((entry, index): VisitRow => ({
          kind: 'visit',
          key: `${day}-${index}`,
          ...entry,
        })),
      ]
    }),
  )

  async function setCreateTimeBegin() {
    const date = await pickDate({ date: queryCondition.createTimeBegin, mode: 'date' })
    if (!date) return
    // The period is applied even when a warning comes with it; the toast informs and does not hold
    // the change back.
    const { period, warning } = withBegin(queryCondition, date.getTime())
    Object.assign(queryCondition, period)
    if (warning) toastShow(warning)
  }

  async function setCreateTimeEnd() {
    // Taken before the picker opens, because the wait for a choice can be long and withEnd is to
    // get the moment of opening.
    const openedAt = Date.now()
    const date = await pickDate({ date: queryCondition.createTimeEnd, mode: 'date' })
    if (!date) return
    const { period, warning } = withEnd(queryCondition, date.getTime(), openedAt)
    Object.assign(queryCondition, period)
    if (warning) toastShow(warning)
  }

  const openSelectTypePopover = (tap: Event) =>
    showOptions(
      tap,
      Object.values(RECORDTYPELIST).map((value) => ({ value, text: value.text })),
      recordTypeObj.value,
      (type) => (recordTypeObj.value = type),
    )

  const openAccessSourcePopover = (tap: Event) =>
    showOptions(
      tap,
      ACCESSSOURCE.map(({ val, text }) => ({ value: val, text })),
      queryCondition.accessSource,
      (source) => (queryCondition.accessSource = source),
    )

  function goMemberEdit(visit: VisitRecord) {
    // Guests are turned away first, so a record that is both guest and deleted gets the guest
    // message. Number accepts the deletion mark as text or as a number.
    if (isGuest(visit)) return toastShow('无法查看游客信息！')
    if (Number(visit.isDelete) === 1) return toastShow('客户已删除，无法查看详细信息！')
    return go('eventmenu.brdMemberEdit', { id: Number(visit.memberId) })
  }

  // A condition that does not hold leaves false in the list in place of its action.
  const showActionsheet = (visit: VisitRecord) =>
    showActions([
      hasClient(visit) && {
        text: '查看客户信息',
        run: () => go(AppContext.clientDetailState, { id: visit.clientId }),
      },
      !isGuest(visit) && {
        text: '更换绑定用户',
        run: () => changeMember(Number(visit.memberId)),
      },
    ])

  /** A slow answer holds up no other client's switch. */
  const setVisitState = (visit: VisitRecord) =>
    useSave().run(
      async () => {
        const toast = '权限不足，请联系贵公司负责人授权!'
        if (!checkRight('clientEdit', { toast }) || !visit.clientId) return
        // State 1 becomes 0, and whatever else, a missing state included, becomes 1. The record
        // changes only after the request has succeeded, so a failure leaves the old state on show.
        const state = visit.viewShopState === 1 ? 0 : 1
        toastShow(await batchUpdateClientShopVisible([visit.clientId], state))
        visit.viewShopState = state
        // The record was changed in place, so the ref is triggered by hand to have rows computed
        // again.
        triggerRef(load.data)
      },
      ticketOf(`shop access ${visit.clientId}`),
    )

  const keyword = ref('')
  // Calling it without a choice removes the client condition, since clientId is then undefined.
  function chooseClient(chosen?: ClientChoice) {
    client.value = chosen
    keyword.value = ''
  }

  return {
    load,
    rows,
    queryCondition,
    recordTypeObj,
    keyword,
    client,
    chooseClient,
    setCreateTimeBegin,
    setCreateTimeEnd,
    openSelectTypePopover,
    openAccessSourcePopover,
    goMemberEdit,
    showActionsheet,
    setVisitState,
  }
}
