/*
 * Runs the detail screen of one client crowd. The crowd, search text, filter and order are kept in
 * refs, from which query() builds the request for the paged member list; the figures depend on the
 * crowd alone. Stale marks for crowds, clients, documents and balances reload both, whereas a
 * changed visit only updates the rows of that client. Editing the crowd replaces the ref that
 * started from the screen's parameters.
 */
import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { noteContact, openAddVisit, openVisitRecords } from '@/features/clients/contactNotes'
import { contactActions } from '@/features/clients/quickActions'
import { getClientReturnRecord } from '@/features/clients/visits/api'
import { AppContext, getUserAccResource } from '@/foundation/core/appContext'
import { nextSort, type SortChoice } from '@/foundation/core/collections/sortChoice'
import { unlessFailed } from '@/foundation/core/http'
import { identified } from '@/foundation/core/http/identified'
import { setAliLog } from '@/foundation/core/log'
import { dateFormat } from '@/foundation/core/time/dates'
import { isInDays } from '@/foundation/core/time/periods'
import { defineWindow, go, toastShow, useLoad, useScreen, withSpinner } from '@/foundation/platform'
import { usePagedList } from '@/foundation/widgets'
import { addCrowdRead, getCrowdFigures, getMembers } from '../api'
import type { CrowdMember } from '../types'
import { type MemberFilter, noFilter, toConditions } from '../../rules/memberFilter'
import { openCrowdEdit } from '../openCrowdEdit'

const openFilter = defineWindow(() => import('./MemberFilterWindow.vue'))

const PAGE_SIZE = 20
/**
 * Equal to the number below but independent of it: this one decides when a read mark wears off,
 * the other is what the quick filter sets.
 */
const UNREAD_AFTER_DAYS = 7
const NO_VISIT_DAYS = 7

/** Only what happens to these is logged. */
const BUILT_IN_CROWDS = ['高价值客户', '活跃客户', '沉睡客户', '流失预警', '生日客户']

export const SORTS = [
  { sidx: 'lastBusinessTime', text: '最近购买' },
  { sidx: 'lastVisitTime', text: '最近回访' },
  { sidx: 'ordersAmount', text: '累计消费' },
  { sidx: 'createTime', text: '创建时间' },
] as const

type Sort = SortChoice<(typeof SORTS)[number]['sidx']>

/** A member as she is listed, with her latest visit once it has been read. */
export interface MemberRow extends CrowdMember {
  visitUserName?: string
  content?: string
  /** Touched since the list was loaded. */
  isRead?: boolean
}

/**
 * The red point shows unless she was touched since loading or was read within the last 7 days.
 * Someone read 3 days ago has none, someone read 10 days ago or never has one.
 */
export const handleShowRedPoint = ({ isRead, lastReadTime }: MemberRow) =>
  !isRead && !(lastReadTime && isInDays(lastReadTime, Date.now(), UNREAD_AFTER_DAYS))

/**
 * Serves the calls that cannot do without a client id. touch and contactsOf check the id
 * themselves and send or note nothing when it is missing.
 */
const clientIdOf = (member: MemberRow) => identified(member, 'clientId').clientId

export function useCrowdDetail() {
  const screen = useScreen<'eventmenu.salePeopleDetail'>()
  const crowd = shallowRef({ id: screen.params.id, name: screen.params.name })
  const searchKey = ref('')
  const filter = shallowRef<MemberFilter>(noFilter())
  const sort = shallowRef<Sort>({ sidx: 'lastBusinessTime', sord: 'desc' })

  // The search text becomes part of the conditions, and the order is spread into the two fields
  // sidx and sord. It is returned as well, so that the same members can be asked for elsewhere.
  const query = () => ({
    crowdRulesId: crowd.value.id,
    filter: toConditions(filter.value, searchKey.value),
    ...sort.value,
  })
  const mayList = getUserAccResource('clientView')
  const list = usePagedList<MemberRow, ReturnType<typeof query>, { records?: number }>({
    query,
    // Without the right to view clients the list is simply empty, and no request is made. The
    // figures are loaded all the same.
    load: async (page, asked) =>
      mayList ? getMembers(asked, page, PAGE_SIZE) : { rows: [], total: 0 },
    key: ({ id }) => id,
  })
  const figures = useLoad(() => getCrowdFigures(crowd.value.id), { query: () => crowd.value.id })
  const getClientDetailAllData = () => Promise.all([figures.reload(), list.reload()])
  screen.onStale(['crowds', 'clients', 'documents', 'balances'], getClientDetailAllData)

  async function getClientRecord(clientId: number) {
    const latest = await unlessFailed(withSpinner(getClientReturnRecord(clientId, 1)))
    const [visit] = latest?.rows ?? []
    // Rows are keyed by their own id and not by the client's, so those of this client have to be
    // searched for. Without a visit both texts read "无", and the listed visit time is left as it
    // was.
    for (const row of list.rows.value.filter((row) => row.clientId === clientId)) {
      list.update(list.key(row), {
        visitUserName: visit?.visitUserName || '无',
        content: visit?.content || '无',
        ...(visit && { lastVisitTime: visit.visitTime }),
      })
    }
  }
  // The same client may be named more than once, so [5, 5, 8] leads to two reads.
  screen.onStale('clientVisits', (ids) => Promise.all([...new Set(ids)].map(getClientRecord)))

  function logTime(moment: 'start' | 'end') {
    const { name } = crowd.value
    if (!BUILT_IN_CROWDS.includes(name)) return
    const text = `peopleName=${name}_${moment}Time=${dateFormat(Date.now())}`
    setAliLog(`client_marketing_browse_time_${moment}`, text)
  }
  logTime('start')
  // Tied to the end of the scope, so the closing time is logged however the screen is left.
  onScopeDispose(() => logTime('end'))

  /** Every touch of a member marks her as read. */
  async function touch(member: MemberRow) {
    // The row is marked before the request, so the red point goes at once. A member without a
    // client id is marked here too, but nothing is sent for her, and the toast waits until the
    // server has accepted.
    list.update(list.key(member), { isRead: true })
    if (!member.clientId) return
    await addCrowdRead(crowd.value.id, member.clientId, Date.now())
    toastShow('已标识已读', { duration: 'short', position: 'center' })
  }

  // On only when the filter holds exactly 7 days, so another number chosen in the filter window
  // shows it as off. Setting it replaces the whole filter object, because a shallow ref does not
  // notice a change inside it; the other conditions are kept.
  const isWithoutVisit = computed({
    get: () => filter.value.withoutVisitTime === NO_VISIT_DAYS,
    set: (isOn) =>
      (filter.value = { ...filter.value, withoutVisitTime: isOn ? NO_VISIT_DAYS : undefined }),
  })

  async function showFilterModal() {
    // A dismissed window returns nothing, and the present filter then stays.
    filter.value = (await openFilter({ filter: filter.value })) ?? filter.value
  }

  async function openAddClientRuleModel() {
    const edited = await openCrowdEdit(crowd.value.id)
    // A deleted crowd has nothing left to show, so the screen is left. After a save the old id is
    // kept if none came back.
    if (edited === 'deleted') return screen.back()
    if (edited) crowd.value = { id: edited.id ?? crowd.value.id, name: edited.name }
  }

  // The filter count is taken without the search text, so typing a search does not make the filter
  // look active.
  return {
    crowd,
    searchKey,
    sort,
    list,
    mayList,
    figures,
    isWithoutVisit,
    query,
    filters: { count: computed(() => toConditions(filter.value).length), open: showFilterModal },
    sortBy: (sidx: Sort['sidx']) => (sort.value = nextSort(sort.value, sidx)),
    contactsOf: (member: MemberRow) =>
      contactActions(
        member,
        (record) => void (member.clientId && noteContact({ clientId: member.clientId }, record)),
      ),
    // Does nothing for crowds that the shop named itself.
    logIfBuiltIn: (key: string) =>
      BUILT_IN_CROWDS.includes(crowd.value.name) && setAliLog(key, crowd.value.name),
    openDetail: (member: MemberRow) =>
      go(AppContext.clientDetailState, {
        id: clientIdOf(member),
        lastBusinessTime: member.lastBusinessTime,
      }),
    openVisits: (member: MemberRow) =>
      openVisitRecords({ clientId: clientIdOf(member), clientName: member.clientName }),
    openAddRecordModel: (member: MemberRow) => openAddVisit({ clientId: clientIdOf(member) }),
    touch,
    openAddClientRuleModel,
  }
}
