/*
 * Lists what clients bought in a period, and the return visits made to them. Both handlers first
 * let the client search decide who is asked about and pass the ids into SQL as one JSON list.
 * Purchases then come from two grouped line queries joined to the clients, and visits from the
 * shared reader of visits. Paging happens last, on the finished query.
 */
import { askedOrder, groupLines, type LineQuery, orderBy } from '../../books/lineReport'
import { findClients } from '../../clients/records/search'
import { lastPurchaseSql, numbersAsSeenBy } from '../../clients/records/read'
import { readVisits } from '../../clients/visits'
import { type Call, endpoint } from '../../frame/area'
import type { SqlValue } from '../../frame/database'
import { daysSince } from '../../frame/days'
import { readPage } from '../../frame/pages'
import { ok } from '../../frame/replies'
import { askedDays } from '../asked'
import { listOfIds } from '../goods/goodsFilters'

/** The ids of the clients whom the panel and the search text let through, as a JSON list. */
function askedClients({ db, input, user }: Call, words: Record<string, string>): string {
  // The search also gets the user, so the same request may find different clients for different
  // staff. Nobody found gives the list `[]`, which matches no client in the queries below.
  const clients = findClients(db, user, {
    ...words,
    clientItem: input.number('clientItem'),
    clientTagIds: input.list('clientTagIds').map(Number),
    registerSource: input.number('registerSource'),
    storeId: input.number('storeId'),
    status: input.number('status'),
    createTimeBegin: input.number('createTimeBegin'),
    createTimeEnd: input.number('createTimeEnd'),
    userId: input.number('userId'),
  })
  return JSON.stringify(clients.map(({ id }) => id))
}

/**
 * The columns handed to `orderBy` along with the order that was asked for. Their names are the
 * aliases in the SQL of `activity`, so renaming one there means renaming it here.
 */
const COLUMNS = [
  ...['clientName', 'clientItemName', 'salerName', 'orderNumber', 'saleQuantity', 'saleAmount'],
  ...['averageAmount', 'rejectAmount', 'lastTime', 'restDays', 'createTime'],
]

/**
 * What `numbersAsSeenBy` needs to know of a client. `userId` and `phone` are selected for this and
 * do not leave with the reply.
 */
interface ClientNumbers {
  userId: number | null
  cellphone: string
  phone: string
}

/** Clients with what they bought in the period, net of what they brought back. */
function activity(call: Call) {
  const { input, user } = call
  const query: LineQuery = {
    kinds: ['sale', 'saleReturn'],
    counts: 'out',
    user,
    filters: askedDays(call),
  }
  const net = groupLines(query, 'client', ['quantity', 'trueAmount', 'rejectAmount'])
  // Orders and their average are taken from sales alone, as a return would lower both. One order
  // of 120 with 24 brought back has a `saleAmount` of 96 but an `averageAmount` of 120.
  const sold = groupLines({ ...query, kinds: ['sale'] }, 'client', ['orderCount', 'trueAmount'])
  // The inner query names `lastTime`, which the outer one needs to work out `restDays`. Unless
  // `noSales` is set, a client must have a row in `net`; one who only brought goods back has it,
  // and shows 0 orders and a null average.
  const sql = `
    SELECT *, ${daysSince('lastTime')} AS restDays FROM (
      SELECT clients.id AS clientId, clients.clientName, cellphone, phone, userId, createTime,
        coalesce((SELECT name FROM clientItems WHERE id = clientItem), '') AS clientItemName,
        coalesce((SELECT name FROM staff WHERE id = userId), '') AS salerName,
        coalesce(orderCount, 0) AS orderNumber, coalesce(quantity, 0) AS saleQuantity,
        coalesce(net.trueAmount, 0) AS saleAmount,
        coalesce(rejectAmount, 0) AS rejectAmount,
        round(sold.trueAmount / orderCount, 2) AS averageAmount,
        (${lastPurchaseSql('clients.id')}) AS lastTime
      FROM clients LEFT JOIN (${net.sql}) AS net ON net.clientId = clients.id
        LEFT JOIN (${sold.sql}) AS sold ON sold.clientId = clients.id
      WHERE clients.id IN (SELECT value FROM json_each(:asked))
        AND (:chosen IS NULL OR clients.id IN (SELECT value FROM json_each(:chosen)))
        AND (:noSales OR net.clientId IS NOT NULL))
    ${orderBy(askedOrder(input), COLUMNS, 'saleAmount DESC', 'lastTime DESC', 'clientId')}`
  const words = {
    clientName: input.text('clientName'),
    cellphone: input.text('cellphone'),
    serialCardNumber: input.text('serialCardNumber'),
  }
  // Both subqueries share this one set of named values, so wherever they use the same name it must
  // mean the same. `asked`, `chosen` and `noSales` must not clash with their names either.
  const values: Record<string, SqlValue> = {
    ...net.values,
    ...sold.values,
    asked: askedClients(call, words),
    chosen: listOfIds(input, 'clientIds'),
    noSales: input.flag('noSales'),
  }
  const page = readPage<ClientNumbers>(call, sql, values)
  // The number is replaced after paging, row by row, since whether it may be seen depends on the
  // user and on who looks after the client.
  const rows = page.rows.map(({ userId, phone, ...row }) => ({
    ...row,
    cellphone: numbersAsSeenBy(user, { userId, phone, cellphone: row.cellphone }).cellphone,
  }))
  return ok({ ...page, rows })
}

/** The return visits of all clients, the latest first. */
function visits(call: Call) {
  const { input } = call
  const { begin, end } = askedDays(call)
  const key = input.text('searchKey')
  const categories = input.list('clientItems').map(Number)
  // An open end becomes 9e15, later than any date JavaScript can hold. Filters that were not sent
  // are NULL and let everything through, and for categories the text `[]` plays that part.
  const where = `clientId IN (SELECT value FROM json_each(:asked))
    AND visitTime >= :begin AND visitTime < coalesce(:end, 9e15)
    AND (:visitUserId IS NULL OR clientVisits.userId = :visitUserId)
    AND (:visitType IS NULL OR visitType = :visitType)
    AND (:categories = '[]' OR clientItem IN (SELECT value FROM json_each(:categories)))`
  // The one search text is tried as name, as phone number and as card number.
  const values = {
    begin,
    end,
    categories: JSON.stringify(categories),
    asked: askedClients(call, { clientName: key, cellphone: key, serialCardNumber: key }),
    visitUserId: input.number('visitUserId'),
    visitType: input.number('visitType'),
  }
  const names = 'clientId, clientName,'
  return ok(readVisits(call.db, { where, values, page: input.number('page'), names }))
}

export const clientActivityEndpoints = [
  endpoint('/admin/inner/report/sale/queryClientActiveReport.ac', 'clientProfileView', activity),
  endpoint('/admin/inner/client/visit/queryReportList.ac', 'clientView', visits),
]
