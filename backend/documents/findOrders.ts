/*
 * Finds one page of document ids for an order list. Each filter in CONDITIONS pairs a reader with
 * an SQL condition; findOrders reads them all, keeps those that have a value and joins them with
 * the kind and the user's view scope. The same conditions and values serve the count and the page,
 * so the two agree. Callers get ids, the total and the page, and load the rows themselves.
 */
import { LIST_STATE } from '@/domain/documents/types'
import { within } from '../books/scope'
import type { DocumentKind } from '../books/types'
import type { Call } from '../frame/area'
import type { SqlValue } from '../frame/database'
import { readTime } from '../frame/days'
import type { Input } from '../frame/input'
import { paging } from '../frame/replies'

const PAGE_SIZE = 50
const FROM_PHONE = 1
const FROM_SHOP = 3

/** Orders come from the app, or from the micro-shop. */
export const orderSourceOf = (id: string) =>
  `iif(${id} IN (SELECT documentId FROM preOrders), ${FROM_SHOP}, ${FROM_PHONE})`

/**
 * Undefined means that the filter wasn't asked for; other values, 0 among them, switch it on.
 */
type Read = (input: Input, name: string) => SqlValue

const number: Read = (input, name) => input.number(name)
/**
 * An empty text counts as not asked for.
 */
const text: Read = (input, name) => input.text(name) || undefined
/**
 * False becomes undefined, so a flag can only switch its condition on, never ask for the opposite.
 */
const flag: Read = (input, name) => input.flag(name) || undefined

/**
 * Each key is both the request's field and the SQL parameter, so the two must be spelt alike.
 * Conditions are joined with AND, hence the brackets around those with OR. Yes-or-no filters
 * compare a truth value with the number sent: printStatus 0 finds orders never printed, 1 the
 * others. createTimeEnd itself is excluded. The plus before kind keeps SQLite from using an index
 * on it there. For debtStatus, sales and purchase returns are open when asked is above 0, other
 * kinds when it is below.
 */
const CONDITIONS = {
  state: [
    number,
    `(state = :state OR :state = ${LIST_STATE.all} OR (:state = ${LIST_STATE.notRevoked} AND state != 9))`,
  ],
  createTimeBegin: [readTime, 'businessTime >= :createTimeBegin'],
  createTimeEnd: [readTime, 'businessTime < :createTimeEnd'],
  clientId: [number, 'clientId = :clientId'],
  supplierId: [number, 'supplierId = :supplierId'],
  clientIsNull: [flag, '(clientId IS NULL) = :clientIsNull'],
  ordersSn: [text, 'instr(ordersSn, upper(:ordersSn))'],
  purchaseSn: [text, 'instr(ordersSn, upper(:purchaseSn))'],
  salerId: [number, 'salerId = :salerId'],
  handlerId: [number, 'handlerId = :handlerId'],
  depotId: [number, 'storehouseId = :depotId'],
  storeId: [number, 'storeId = :storeId'],
  hasRefund: [
    number,
    `EXISTS (SELECT 1 FROM documents
      WHERE sourceId = orders.id AND +kind = 'saleReturn' AND state = 2) = :hasRefund`,
  ],
  orderSource: [number, `:orderSource = ${orderSourceOf('id')}`],
  usedPromotion: [number, '(promotionAmount + couponPromotionAmount > 0) = :usedPromotion'],
  printStatus: [number, '(printCounts > 0) = :printStatus'],
  debtStatus: [
    number,
    `state = 2 AND :debtStatus = iif(kind IN ('sale', 'purchaseReturn'),
      id IN (SELECT id FROM openOrders WHERE asked > 0), id IN (SELECT id FROM openOrders WHERE asked < 0))`,
  ],
  deliveryCompanyId: [
    number,
    'id IN (SELECT id FROM deliveries WHERE deliveryId = :deliveryCompanyId)',
  ],
  deliverySn: [
    text,
    'id IN (SELECT id FROM deliveries WHERE instr(upper(deliverySn), upper(:deliverySn)))',
  ],
  remark: [text, 'instr(lower(remark), lower(:remark))'],
  remarkKey: [text, 'instr(lower(remark), lower(:remarkKey))'],
} satisfies Record<string, [Read, string]>

/** The page of an order list that a request asks for, newest first. Each kind makes its own rows. */
export function findOrders({ db, input, user }: Call, kind: DocumentKind) {
  const chosen = Object.entries(CONDITIONS)
    .map(([name, [read, sql]]) => ({ name, sql, value: read(input, name) }))
    .filter(({ value }) => value !== undefined)
  // The scope is always part of the condition, so no filter can widen what the user may view.
  const where = ['kind = :kind', within(user.scope.view), ...chosen.map(({ sql }) => sql)].join(
    ' AND ',
  )
  // Only the chosen filters are bound, matching the parameters that appear in the SQL.
  const values = { kind, ...Object.fromEntries(chosen.map(({ name, value }) => [name, value])) }
  const from = `FROM documentAmounts AS orders WHERE ${where}`

  const page = paging(input.number('page'), PAGE_SIZE)
  const records = db.value<number>(`SELECT count(*) ${from}`, values) ?? 0
  // The id settles the order of documents with equal times; without it a row could show on two
  // pages or on none.
  const ids = db.all<{ id: number }>(
    `SELECT id ${from} ORDER BY businessTime DESC, id DESC LIMIT :size OFFSET :offset`,
    { ...values, size: page.size, offset: page.offset },
  )
  return { ids: ids.map(({ id }) => id), records, page }
}
