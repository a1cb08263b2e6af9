/*
 * Holds the filters and the paged list of fans, and links fans to clients or unties them. The
 * filter refs feed the list's query, and a change to the name or to either date drops the id of
 * the single fan that the screen may have been opened with. Linking and untying end in one shared
 * routine: it sends the request, marks the clients stale, and then goes back if the screen was
 * opened for a client, or else shows the whole list.
 */
import { ref, watch } from 'vue'
import { identified } from '@/foundation/core/http/identified'
import { setLog } from '@/foundation/core/log'
import { getDayBegin, getOffsetDayBegin } from '@/foundation/core/time/dates'
import {
  markStale,
  showConfirm,
  toastShow,
  useSave,
  useScreen,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { pickDate, usePagedList } from '@/foundation/widgets'
import { pickClient } from '@/features/clients/pickers/clients'
import type { ClientChoice } from '@/features/clients/types'
import { getFansRelatedClient, getUsers, relateOrUntieUser } from '../api'
import type { FanRow } from '../types'

const LINK = 1
const UNLINK = 2

/** One client has one fan. Answers whether a link to another fan may take the place of hers. */
async function mayLink({ val }: Pick<ClientChoice, 'val'>): Promise<boolean> {
  // Needs nothing but `val`, so that it can judge both a client picked in the picker and the one
  // the screen was opened for.
  const related = await whileHere(getFansRelatedClient(val))
  if (!related) return true
  const question = `该客户已关联粉丝：${related.nickname}，选择该客户与新粉丝关联后，会自动取消与老粉丝的关联，是否确认更新?`
  return showConfirm(question, { title: '注意' })
}

export function useFans() {
  const screen = useScreen<'eventmenu.fansManagement'>()
  const { keyWord, useIdSearch, clientObj } = screen.params
  /** Only until the list begins anew or something is searched for: then all fans count. */
  const id = ref(useIdSearch ? keyWord : undefined)
  const nickname = ref('')
  const startTime = ref<number>()
  const endTime = ref<number>()
  const { run } = useSave()
  // With `flush: 'sync'` the id is gone before the next statement runs, so a query built right
  // after the change never pairs a new filter with the old id.
  watch([nickname, startTime, endTime], () => (id.value = undefined), { flush: 'sync' })

  const list = usePagedList({
    // A date that is not set passes through `&&` as undefined, so no beginning of a day is worked
    // out for it.
    query: () => ({
      id: id.value,
      nickname: nickname.value,
      startTime: startTime.value && getDayBegin(startTime.value).getTime(),
      endTime: endTime.value && getOffsetDayBegin(endTime.value, 1).getTime(),
    }),
    load: (page, query) => getUsers(query, page),
    key: (fan) => fan.id,
  })

  // Clearing the id changes the query, and the list is relied upon to follow that. Only when there
  // is no id to clear does it need an explicit refresh.
  function showAll(): Promise<void> {
    if (id.value === undefined) return list.refresh()
    id.value = undefined
    return Promise.resolve()
  }
  screen.onReturn(showAll)

  async function setBeginTime() {
    const day = (await pickDate({ date: startTime.value }))?.getTime()
    if (day === undefined) return
    // Equal times pass. A refused choice leaves the former date in place.
    if (endTime.value && day > endTime.value) return toastShow('开始时间不得大于结束时间！')
    startTime.value = day
  }

  async function setEndTime() {
    const day = (await pickDate({ date: endTime.value }))?.getTime()
    if (day === undefined) return
    if (startTime.value && day < startTime.value) return toastShow('结束时间不得小于开始时间！')
    endTime.value = day
  }

  function clearTimes() {
    startTime.value = undefined
    endTime.value = undefined
  }

  const relate = (link: Parameters<typeof relateOrUntieUser>[0]) =>
    run(async () => {
      const message = await withSpinner(relateOrUntieUser(link))
      // Comes before `screen.back()`, so that the mark is already set when the user leaves for the
      // former screen.
      markStale('clients')
      toastShow(message, { duration: 'short' })
      await (clientObj ? screen.back() : showAll())
    })

  async function cancelConnect(fan: FanRow) {
    setLog(screen.name, 'cancel_related_customers', '点击【去关联】')
    const message =
      '取消关联后，该粉丝将不再接收开单通知，无法参与下单领劵活动、查看客户对账单。\n是否确认取消？'
    if (await showConfirm(message, { title: '取消关联须知' })) {
      const { id: userId, clientId } = identified(fan, 'id')
      await relate({ userId, clientId, operate: UNLINK })
    }
  }

  /** Where the list was opened for one client, she is the one. */
  async function connect(fan: FanRow) {
    const { id: userId } = identified(fan, 'id')
    setLog(screen.name, 'related_customers', '点击【去关联】')
    const known = clientObj && { val: clientObj.id }
    // No picker opens for a known client, so the question that `mayChoose` would raise there is
    // asked here.
    const isKnownFree = known && (await mayLink(known))
    // A refusal for the known client gives false and a picker left without a choice gives nothing.
    // Either way no request is sent.
    const client = known ? isKnownFree && known : await pickClient({ mayChoose: mayLink })
    if (client) await relate({ userId, clientId: client.val, operate: LINK })
  }

  // The list's own `refresh` is replaced by `showAll`, so that a refresh from the view also lets
  // go of the single fan.
  return {
    clientObj,
    nickname,
    startTime,
    endTime,
    list: { ...list, refresh: showAll },
    setBeginTime,
    setEndTime,
    clearTimes,
    cancelConnect,
    connect,
  }
}
