import type { OrderFacts } from '@/features/stock/picking/types'
import { findClient } from '../../books/clients'
import type { DocumentRow } from '../../books/types'
import { numbersAsSeenBy } from '../../clients/records/read'
import { orderSourceOf } from '../../documents/findOrders'
import type { Call } from '../../frame/area'
import type { SqlValue } from '../../frame/database'
import { readTime } from '../../frame/days'
import type { Input } from '../../frame/input'

// The conditions here speak of `source`, the order, and `own`, the listed document: the order
// itself, or a store document that serves it.

type Read = (input: Input, name: string) => SqlValue

/** By the member of the request. `$` stands for its value. */
export type Conditions = Record<string, [Read, string]>

export const number: Read = (input, name) => input.number(name)
export const text: Read = (input, name) => input.text(name).trim().toLowerCase() || undefined
export const time: Read = readTime
const ids: Read = (input, name) => {
  const sent = input.list(name)
  return sent.length > 0 ? JSON.stringify(sent.map(Number)) : undefined
}

const AMONG = 'IN (SELECT value FROM json_each($))'
const CLIENT_NAME = '(SELECT clientName FROM clients WHERE id = source.clientId)'

export const ORDER_CONDITIONS: Conditions = {
  remarkKey: [text, 'instr(lower(source.remark), $) OR instr(lower(own.remark), $)'],
  logisticsRouteIds: [
    ids,
    `source.clientId IN (SELECT clientId FROM clientRoutes WHERE routeId ${AMONG})`,
  ],
  clientTagIds: [
    ids,
    `source.clientId IN (SELECT clientId FROM clientTagRelations WHERE tagId ${AMONG})`,
  ],
  orderSource: [number, `$ = ${orderSourceOf('source.id')}`],
  printStatus: [number, '(own.printCounts > 0) = $'],
}

export const LIST_CONDITIONS: Conditions = {
  ...ORDER_CONDITIONS,
  searchKey: [
    text,
    `instr(lower(source.ordersSn), $) OR instr(lower(own.ordersSn), $) OR instr(lower(${CLIENT_NAME}), $)
      OR EXISTS (SELECT 1 FROM documentLines CROSS JOIN goods ON goods.id = goodsId
        WHERE documentId = source.id AND (instr(lower(name), $) OR $ IN (lower(goodsSn), barCode)))`,
  ],
  pickingStatus: [number, 'EXISTS (SELECT 1 FROM picks WHERE documentId = source.id) = ($ > 0)'],
}

/** The conditions that a request asks for, and their values by name. */
export function askedConditions(input: Input, conditions: Conditions, joint: 'AND' | 'OR' = 'AND') {
  const asked = Object.entries(conditions)
    .map(([name, [read, sql]]) => ({ name, sql, value: read(input, name) }))
    .filter(({ value }) => value !== undefined)
  return {
    where:
      asked.map(({ name, sql }) => `(${sql.replaceAll('$', `:${name}`)})`).join(` ${joint} `) ||
      '1',
    values: Object.fromEntries(asked.map(({ name, value }) => [name, value])),
  }
}

/** The column of `pickableLines` that says what is left: to store out, or without store documents to pick. */
export type Rest = 'waiting' | 'unpicked'

export const restOfOrder = (rest: Rest, id = 'source.id') =>
  `(SELECT round(total(${rest}), 6) FROM pickableLines WHERE documentId = ${id})`

/** What goes before the list's usual order. */
export function askedOrder(input: Input, rest: Rest): string {
  const sorted = new Map([
    ['createTime', 'own.businessTime'],
    ['clientName', CLIENT_NAME],
    ['pendingQuantityTotal', restOfOrder(rest)],
  ]).get(input.text('sidx'))
  return sorted ? `${sorted} ${input.text('sord') === 'asc' ? 'ASC' : 'DESC'},` : ''
}

/** Where an order goes, and how much of it is left. */
export function orderFacts({ db, user }: Call, order: DocumentRow, rest: Rest): OrderFacts {
  const client = findClient(db, order.clientId ?? undefined)
  const facts = db.get<OrderFacts>(
    `SELECT provinceId, cityId, countyId, address, longitude, latitude,
      (SELECT name FROM staff WHERE id = source.salerId) AS salerName,
      (SELECT group_concat(name, '、') FROM clientRoutes JOIN logisticsRoutes ON id = routeId
        WHERE clientId = source.clientId) AS logisticsRouteNames,
      ${restOfOrder(rest)} AS pendingQuantityTotal
    FROM documents AS source LEFT JOIN clients ON clients.id = source.clientId
    LEFT JOIN clientPositions ON clientPositions.clientId = source.clientId WHERE source.id = ?`,
    order.id,
  )
  return {
    ...facts,
    phoneDesensitizeFlag: !!client && numbersAsSeenBy(user, client).phoneDesensitizeFlag,
  }
}
