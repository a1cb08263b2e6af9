/*
 * Serves the saved client crowds: listing, editing, resetting and deleting them, showing or
 * exporting their members, and noting when a member was read. A crowd row keeps its conditions as
 * JSON in `rules`; rulesOf gives them back as a list and findMembers works out the membership anew
 * on each request, as that user sees it. The member list and the export share one path, where
 * wantedMembers filters and sorts before pagingOf and sliceOf cut out a page. Handlers count on
 * refuse not returning, so their checks stand before the writes. A few counts for the marketing
 * pages and the point rate are answered here too.
 */
import writeXlsxFile from 'write-excel-file/universal'
import type { Condition, Crowd, CrowdMember, CrowdRow } from '@/features/marketing/crowds/types'
import { pointRuleOf, readClient } from '../../books/clients'
import { numbersAsSeenBy } from '../../clients/records/read'
import { type Area, type Call, endpoint } from '../../frame/area'
import { momentOf, wallClock } from '../../frame/days'
import { ok, paging, refuse, rowsPage, sliceOf } from '../../frame/replies'
import type { Shape } from '../../frame/shapes'
import {
  crowdSchema,
  furnishCrowds,
  readCrowd,
  rulesOf,
  seedCrowds,
  type StoredCrowd,
  toCrowd,
} from './crowds'
import { type CrowdClient, findMembers } from './members'

const CONDITION: Shape<Condition> = { field: 'text', values: ['value'] }
const PATH = '/admin/inner/client/clientMarketingCenter'
/**
 * Caps the page size of both the member list and the export, which page in the same way.
 */
const MOST_AT_ONCE = 10_000

/**
 * `member` names the input that carries the crowd's id: the member list sends it as
 * `crowdRulesId`, the other callers as `id`.
 */
const crowdNamed = ({ db, input }: Call, member = 'id') =>
  readCrowd(db, input.requiredNumber(member))

/**
 * Each call runs the full client query, so a list of ten crowds reads the clients ten times.
 */
const countMembers = ({ db, user }: Call, crowd: StoredCrowd) =>
  findMembers(db, user, rulesOf(crowd)).length

const allCrowds = ({ db }: Call) => db.all<StoredCrowd>('SELECT * FROM clientCrowds ORDER BY id')

function listCrowds(call: Call) {
  return ok(
    allCrowds(call).map((crowd): CrowdRow => {
      // The list shows a count in place of the conditions, so `rules` is taken out before the rest
      // is spread.
      const { rules, ...row } = toCrowd(crowd)
      return { ...row, clientCount: countMembers(call, crowd) }
    }),
  )
}

function saveCrowd({ db, input }: Call) {
  const sent = input.json<Crowd>({
    id: 'number',
    name: 'text',
    remark: 'text',
    rules: [CONDITION],
  })
  const name = (sent.name ?? '').trim() || refuse('请输入人群名称')
  // A new crowd is compared as id 0, so a namesake under another id counts against it. An edited
  // crowd leaves out its own row and may keep its name.
  if (db.value('SELECT 1 FROM clientCrowds WHERE name = ? AND id != ?', name, sent.id || 0)) {
    refuse('人群名称已存在')
  }
  const fields = { name, remark: sent.remark ?? '', rules: JSON.stringify(sent.rules ?? []) }
  // Only a crowd sent without an id, or with id 0, is inserted here. For an existing one the id
  // passes through and the update follows below.
  const id = Number(sent.id) || db.insert('clientCrowds', fields)
  if (sent.id) {
    // This must come before the update: a crowd with defaultCrowdRules refuses the whole save, a
    // new name or remark included.
    if (readCrowd(db, id).defaultCrowdRules) refuse('系统人群的规则不可修改')
    db.update('clientCrowds', id, fields)
  }
  return ok({ id, name })
}

function resetCrowd(call: Call) {
  const { id, initialRules } = crowdNamed(call)
  // Only crowds stored with initialRules have something to go back to. The same field bars a crowd
  // from deletion in deleteCrowd.
  if (!initialRules) refuse('该人群没有初始规则')
  call.db.update('clientCrowds', id, { rules: initialRules })
  // Read again, because the row fetched above still holds the rules from before the update.
  return ok(toCrowd(readCrowd(call.db, id)))
}

function deleteCrowd(call: Call) {
  const { id, initialRules } = crowdNamed(call)
  if (initialRules) refuse('系统人群不可删除')
  call.db.run('DELETE FROM clientCrowds WHERE id = ?', id)
  return ok()
}

/**
 * Figures that members can be sorted by. A client without a sale or visit counts as time 0, so she
 * comes last in descending order and first in ascending order.
 */
const ORDERS: Record<string, (client: CrowdClient) => number> = {
  lastBusinessTime: ({ lastBusinessTime }) => lastBusinessTime ?? 0,
  lastVisitTime: ({ lastVisitTime }) => lastVisitTime ?? 0,
  ordersAmount: ({ ordersAmount }) => ordersAmount,
  createTime: ({ createTime }) => createTime,
}

function wantedMembers(call: Call): CrowdClient[] {
  const { db, input, user } = call
  const { filter } = input.json<{ filter: Condition[] }>({ filter: [CONDITION] })
  const rules = rulesOf(crowdNamed(call, 'crowdRulesId'))
  // The filter's conditions join the crowd's own, and a client has to meet them all, so a filter
  // can narrow a crowd but not widen it.
  const found = findMembers(db, user, [...rules, ...(filter ?? [])])
  const sidx = input.text('sidx')
  // hasOwn keeps inherited names such as `constructor` from passing as a sort key. An unknown or
  // empty key falls back to the last sale.
  const figure = (Object.hasOwn(ORDERS, sidx) && ORDERS[sidx]) || ORDERS.lastBusinessTime
  const direction = input.text('sord') === 'asc' ? 1 : -1
  // With amounts 300 and 120 in descending order, -1 * (300 - 120) is -180, so 300 comes first.
  // Equal figures go by ascending id in both directions, which keeps the pages stable.
  return figure ? found.sort((a, b) => direction * (figure(a) - figure(b)) || a.id - b.id) : found
}

/**
 * Without a pageSize a page has 20 clients; a request for 50,000 gets 10,000.
 */
const pagingOf = ({ input }: Call) =>
  paging(input.number('page'), Math.min(input.number('pageSize') ?? 20, MOST_AT_ONCE))

function listMembers(call: Call) {
  const { db, input, user } = call
  const members = wantedMembers(call)
  const asked = pagingOf(call)
  const reads = db.all<{ clientId: number; lastReadTime: number }>(
    'SELECT clientId, lastReadTime FROM clientCrowdReads WHERE crowdRulesId = ?',
    input.requiredNumber('crowdRulesId'),
  )
  // Looked up by client id below. A client without an entry has not been marked as read in this
  // crowd and gets null.
  const readTimes = new Map(reads.map(({ clientId, lastReadTime }) => [clientId, lastReadTime]))
  const rows = sliceOf(members, asked).map((client) => {
    const { id, clientName, clientItem, headImg, birthday, lastBusinessTime, lastVisitTime } =
      client
    // The numbers must come from here and not from `client`, since what is shown depends on the
    // user.
    const { cellphone, phone } = numbersAsSeenBy(user, client)
    return {
      id,
      clientId: id,
      clientName,
      clientItem,
      headImg,
      cellphone,
      phone,
      birthday,
      lastBusinessTime,
      lastVisitTime,
      lastReadTime: readTimes.get(id) ?? null,
    } satisfies { [Member in keyof CrowdMember]: CrowdMember[Member] | null }
  })
  // The total is that of all members found, not of the rows on this page.
  return ok({ ...rowsPage(rows, members.length, asked), records: members.length })
}

/**
 * Exports the same page that listMembers would show for the same input, so a larger file needs a
 * larger pageSize.
 */
async function exportMembers(call: Call): Promise<Response> {
  const { user } = call
  const day = (time: number | null) => (time ? wallClock(time).format('YYYY-MM-DD') : '')
  const lines = sliceOf(wantedMembers(call), pagingOf(call)).map((client) => {
    const { cellphone, phone } = numbersAsSeenBy(user, client)
    // The cells follow the order of `header` below; a column added to one must be added to the
    // other at the same place.
    return [
      ...[client.clientName, cellphone || phone, client.clientItemName, client.ordersAmount],
      ...[client.balance, day(client.lastBusinessTime), day(client.lastVisitTime)],
    ]
  })
  const header = ['客户名称', '电话', '客户分类', '累计消费', '欠款', '最近购买', '最近回访']
  // The writer takes rows of cell objects, so each plain value is wrapped, header included.
  const data = [header, ...lines].map((line) => line.map((value) => ({ value })))
  return new Response(await writeXlsxFile(data).toBlob())
}

function summary(call: Call) {
  const { db, user } = call
  const rules = rulesOf(crowdNamed(call))
  // Last sale 0 to 30 days ago, both ends included. It is added to the crowd's rules, so the
  // second count can't exceed the first.
  const recently = { field: 'ordersBusinessDays', values: [0, 30] }
  return ok({
    clientCount: findMembers(db, user, rules).length,
    consumption30DaysClientCount: findMembers(db, user, [...rules, recently]).length,
  })
}

function markRead({ db, input }: Call) {
  const read = {
    crowdRulesId: readCrowd(db, input.requiredNumber('crowdRulesId')).id,
    clientId: input.requiredNumber('clientId'),
    lastReadTime: input.number('lastReadTime') ?? Date.now(),
  }
  if (!db.value('SELECT 1 FROM clients WHERE id = ?', read.clientId)) refuse('客户不存在或已被删除')
  // VALUES names no columns, so the three parameters must stay in the column order of the table.
  db.run(
    'INSERT OR REPLACE INTO clientCrowdReads VALUES (:crowdRulesId, :clientId, :lastReadTime)',
    read,
  )
  return ok(read)
}

function pointRate({ db, input }: Call) {
  const client = readClient(db, input.requiredNumber('clientId'))
  // Without a point rule, or with cashState off, the reply leaves out both offset fields instead
  // of sending zeros.
  const { cashState, point, amount } = pointRuleOf(db, client) ?? {}
  const worth = cashState ? { offsetPoints: point, offsetAmount: amount } : {}
  return ok({ clientName: client.clientName, clientScore: client.score, ...worth })
}

/** The four crowds on home's panel. */
const countEmphatic = (call: Call) =>
  ok(
    allCrowds(call)
      .filter(({ type }) => type)
      .map((crowd) => ({ type: crowd.type, clientCount: countMembers(call, crowd) })),
  )

/**
 * The position here decides the `type` in the reply, from 1 for clientVisits to 4 for documents. A
 * new entry belongs at the end, or the later types shift.
 */
const REACHED = [
  { table: 'clientVisits', time: 'visitTime' },
  { table: 'shopVisits', time: 'visitTime' },
  { table: 'clientCoupons', time: 'receiveTime' },
  { table: 'documents', time: 'businessTime', condition: "kind = 'sale' AND state = 2" },
]

/** How many clients were contacted, came to the micro-shop, got a coupon and bought, by `type`. */
function countReached({ db, input }: Call) {
  // Any other searchType, an empty one included, counts from the start of today.
  const unit = input.text('searchType') === 'thisMonth' ? 'month' : 'day'
  const begin = momentOf(wallClock().startOf(unit))
  return ok(
    REACHED.map(({ table, time, condition = '1' }, index) => {
      // Table, column and condition come from the constants above; only the time is bound.
      // DISTINCT counts a client with three visits once.
      const sql = `SELECT count(DISTINCT clientId) FROM ${table} WHERE ${time} >= ? AND ${condition}`
      return { type: index + 1, value: db.value<number>(sql, begin) ?? 0 }
    }),
  )
}

export const crowdsArea: Area = {
  schema: crowdSchema,
  furnish: furnishCrowds,
  seed: seedCrowds,
  endpoints: [
    endpoint(`${PATH}/getClientCrowdRulesList.ac`, 'marketingManagement', listCrowds),
    endpoint(`${PATH}/getClientCrowdRulesById.ac`, 'marketingManagement', (call) => {
      const crowd = crowdNamed(call)
      // `rules` stands after the spread so that the list of conditions replaces what toCrowd gives
      // under that name.
      return ok({ ...toCrowd(crowd), rules: rulesOf(crowd) })
    }),
    endpoint(`${PATH}/saveOrUpdateClientCrowdRules.ac`, 'marketingcenterEdit', saveCrowd),
    endpoint(`${PATH}/resetDefaultClientCrowdRules.ac`, 'marketingcenterEdit', resetCrowd),
    endpoint(`${PATH}/deleteClientCrowdRules.ac`, 'marketingcenterEdit', deleteCrowd),
    endpoint(`${PATH}/getClientCrowdRulesSummer.ac`, 'marketingManagement', summary),
    endpoint(`${PATH}/getClientCrowdRulesClientList.ac`, 'clientView', listMembers),
    endpoint(`${PATH}/addClientCrowdRulesRead.ac`, 'clientView', markRead),
    endpoint(`${PATH}/exportClientList.ac`, 'marketingcenterExport', exportMembers),
    endpoint('/admin/inner/finance/banlance/getClientPointRateConfig.ac', 'clientView', pointRate),
    endpoint(`${PATH}/emphaticCrowds.ac`, countEmphatic),
    endpoint(`${PATH}/dataIndicator.ac`, countReached),
  ],
}
