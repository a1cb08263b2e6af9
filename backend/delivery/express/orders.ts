/*
 * Lists, adds, changes and deletes express orders, which either belong to a document or are
 * waybills added by hand. A save with an id goes through change and one without through add; both
 * give back the order's number, by which the order is read again, subscribed if asked, and read
 * once more for the reply. Changing and deleting share readToChange, which checks the rights to
 * the order and to its document. Once a waybill has a number its receiver is fixed and it cannot
 * be deleted, until it is unsubscribed.
 */
import { DeliveryServiceType } from '@/domain/documents/delivery/types'
import type { ExpressOrder } from '@/features/delivery/expressTypes'
import { readDocument } from '../../books/documents'
import { checkMayChange, within } from '../../books/scope'
import { type Call, endpoint, requireRight } from '../../frame/area'
import type { Database } from '../../frame/database'
import { readTime } from '../../frame/days'
import { ok, paging, refuse, rowsPage, sliceOf } from '../../frame/replies'
import type { Shape } from '../../frame/shapes'
import { areaText } from '../shipping/areaText'
import { companyFor } from '../shipping/companies'
import { expressCompanyOf } from '../shipping/expressCompanies'
import { addExpressOrder, type ExpressOrderRow, readExpressOrder } from '../shipping/expressOrders'
import { subscribe } from '../shipping/waybills'

const PAGE_SIZE = 18
const { cainiao } = DeliveryServiceType

/**
 * Gives the area without the street, so callers append recipientDetailsAddr themselves. The
 * address filter, the sheet and the waybill all use it and so agree on the text.
 */
export const areaOf = (to: Partial<ExpressOrder>) =>
  areaText(to.recipientProvincesId, to.recipientCityId, to.recipientCountyId)

function toReply(row: ExpressOrderRow): ExpressOrder {
  // These columns serve the queries and checks here and are kept out of the reply.
  const { documentId, createTime, businessTime, storeId, hasOwnRemark, ...order } = row
  return { ...order, wxCode: expressCompanyOf(order.logisticsCompanyId)?.kdnCode }
}

/**
 * The names serve both as request parameters and as columns. They are put into the SQL text
 * itself, so they must stay fixed words and never come from a request.
 */
const EQUAL = [
  ...['deliveryType', 'businessStatus', 'clientId'],
  ...['deliverySenderId', 'logisticsCompanyId', 'deliveryCompanyId'],
]
/**
 * These match any part of the column, regardless of case as far as SQLite's upper goes, which
 * covers ASCII letters.
 */
const CONTAINED = [
  ...['orderSn', 'businessSn', 'deliverySn'],
  ...['recipientName', 'recipientCellphone', 'remark'],
]

function listOrders({ db, input, user }: Call) {
  const text = (name: string) => input.text(name) || undefined
  // Who handles the micro-shop's orders ships them, and so sees the parcels of each.
  const memberOrdersSn = text('memberOrdersSn')
  // The same parameter chooses the right here and the scope below, so the two must change
  // together.
  requireRight(user, memberOrdersSn ? 'shopOrderView' : 'expressOrderView')
  // Pairs each piece of SQL with its one value, so that dropping an absent filter drops both and
  // the placeholders stay in step. The test is for undefined, not for falsy, because isPrinted = 0
  // is a real filter. The commas around orderSns make whole numbers match: in ',A12,A3,' the
  // number A12 is found and A1 is not.
  const conditions = [
    ...EQUAL.map((name) => [`${name} = ?`, input.number(name)] as const),
    ...CONTAINED.map((name) => [`instr(upper(${name}), upper(?))`, text(name)] as const),
    ['businessTime >= ?', readTime(input, 'businessTimeBegin')] as const,
    ['businessTime < ?', readTime(input, 'businessTimeEnd')] as const,
    ['(printCounts > 0) = ?', input.number('isPrinted')] as const,
    ["(deliverySn != '') = ?", input.number('isSubscribed')] as const,
    ["instr(',' || ? || ',', ',' || orderSn || ',')", text('orderSns')] as const,
    [
      'documentId = (SELECT documentId FROM preOrders WHERE memberOrdersSn = ?)',
      memberOrdersSn,
    ] as const,
  ].filter(([, value]) => value !== undefined)
  // Seeing a shop order's parcels does not depend on whose they are, so '1' lets all rows through
  // and the number of the order narrows them.
  const scope = memberOrdersSn ? '1' : within(user.scope.view)
  // The scope comes first, so the clause is never empty. It must hold no placeholder, as only the
  // values of the conditions are passed on.
  const where = [scope, ...conditions.map(([sql]) => sql)].join(' AND ')
  // The area is stored as ids and becomes text only in areaOf, so SQL cannot search it. Paging
  // therefore has to wait until after this filter, or pages would come out short and the count too
  // high. An empty address matches every row.
  const address = input.text('recipientFullAddr')
  const found = db
    .all<ExpressOrderRow>(
      `SELECT * FROM expressOrderRows WHERE ${where} ORDER BY businessTime DESC, id DESC`,
      ...conditions.map(([, value]) => value),
    )
    .filter((row) => (areaOf(row) + row.recipientDetailsAddr).includes(address))
  const page = paging(input.number('page'), input.number('pageSize') ?? PAGE_SIZE)
  return {
    ...rowsPage(sliceOf(found, page).map(toReply), found.length, page),
    records: found.length,
  }
}

/**
 * The fields that a save reads. deliveryType is not among them: add uses cainiao, and change keeps
 * the stored kind.
 */
const ORDER_SHAPE: Shape<Partial<ExpressOrder>> = {
  id: 'number',
  deliveryCompanyId: 'number',
  deliverySenderId: 'number',
  recipientName: 'text',
  recipientCellphone: 'text',
  recipientDetailsAddr: 'text',
  recipientProvincesId: 'number',
  recipientCityId: 'number',
  recipientCountyId: 'number',
  deliverySn: 'text',
  remark: 'text',
}

/** What stands on the waybill, as it is stored. */
function addressed(db: Database, sent: Partial<ExpressOrder>, deliveryType: number) {
  const company = companyFor(db, sent.deliveryCompanyId, deliveryType)
  // A masked number such as 138**** would otherwise replace the full one in the order.
  if (sent.recipientCellphone?.includes('*')) refuse('请填写完整的联系电话')
  const sender = 'SELECT id FROM deliverySenders WHERE id = ?'
  // Brings absent values to one form, null for ids and '' for texts, because change compares these
  // fields strictly with the stored row. Number(undefined) is NaN, which falls to null just as 0
  // does. A sender's id that finds no row is refused instead of being stored.
  return {
    deliveryCompanyId: company.id,
    deliverySenderId: sent.deliverySenderId
      ? (db.value<number>(sender, sent.deliverySenderId) ?? refuse('发件人不存在或已被删除'))
      : null,
    recipientName: sent.recipientName ?? '',
    recipientCellphone: sent.recipientCellphone ?? '',
    recipientProvincesId: Number(sent.recipientProvincesId) || null,
    recipientCityId: Number(sent.recipientCityId) || null,
    recipientCountyId: Number(sent.recipientCountyId) || null,
    recipientDetailsAddr: sent.recipientDetailsAddr ?? '',
  }
}

function readToChange(call: Call, id: number): ExpressOrderRow {
  // The request names an id, but orders are read by number, so the id is translated first.
  const orderSn = call.db.value<string>('SELECT orderSn FROM expressOrders WHERE id = ?', id)
  const order = readExpressOrder(call, orderSn ?? '')
  requireRight(call.user, 'expressOrderEdit')
  // An order made from a document is part of it, so the user must be allowed to change that
  // document too. A waybill added by hand has none.
  if (order.documentId) checkMayChange(call.user, readDocument(call.db, order.documentId))
  return order
}

const carrierOf = (db: Database, companyId: number, deliveryType: number) =>
  companyFor(db, companyId, deliveryType).logisticsCompanyId ?? null

/** Only waybills are added by hand. */
function add({ db, user }: Call, sent: Partial<ExpressOrder>): string {
  requireRight(user, 'expressOrderNew')
  // A number sent along is not passed on, so a new waybill starts without one and gets it from
  // subscribe alone.
  const fields = addressed(db, sent, cainiao)
  return addExpressOrder(db, {
    ...fields,
    deliveryType: cainiao,
    logisticsCompanyId: carrierOf(db, fields.deliveryCompanyId, cainiao),
    remark: sent.remark ?? '',
  })
}

/** The number of a waybill is never taken from a request, and of a subscribed one only the remark. */
function change(call: Call, id: number, sent: Partial<ExpressOrder>): string {
  const { db } = call
  const order = readToChange(call, id)
  const isWaybill = order.deliveryType === cainiao
  const fields = addressed(db, sent, order.deliveryType)
  // Catches a copy read before the waybill was unsubscribed: it still sends the old number while
  // the stored one is ''. Without this the save would go on and could subscribe the waybill anew.
  // A copy without a number passes.
  if (isWaybill && sent.deliverySn && sent.deliverySn !== order.deliverySn) {
    refuse('该运单号已取消订阅，请返回列表后重试')
  }
  const remark = sent.remark ?? ''
  // The remark is written before the other fields are looked at, since it may change on a
  // subscribed waybill too. The mark is set only when the text really differs, so saving an order
  // untouched does not make its remark its own.
  if (remark !== order.remark) db.update('expressOrders', id, { remark, hasOwnRemark: 1 })
  if (isWaybill && order.deliverySn) {
    const names = Object.keys(fields) as (keyof typeof fields)[]
    // Sending the same receiver again is fine, so a remark can be saved with the whole order. One
    // differing field refuses the save.
    if (names.some((name) => fields[name] !== order[name])) refuse('编辑物流需取消订阅')
  } else {
    // An unsubscribed waybill keeps an empty number whatever was sent, while for the other kinds
    // the number is typed in by hand and trimmed. The carrier follows the company, so both are
    // written together.
    db.update('expressOrders', id, {
      ...fields,
      logisticsCompanyId: carrierOf(db, fields.deliveryCompanyId, order.deliveryType),
      deliverySn: isWaybill ? '' : (sent.deliverySn?.trim() ?? ''),
    })
  }
  return order.orderSn
}

export const orderEndpoints = [
  endpoint('/admin/inner/express/getExpressOrderListJSON.ac', listOrders),

  endpoint('/admin/inner/express/getExpressOrderOnline.ac', 'expressOrderView', ({ db }) =>
    ok(db.get('SELECT id FROM expressOrderRows WHERE deliveryType = ? LIMIT 1', cainiao)),
  ),

  endpoint('/admin/inner/express/saveExpressOrder.ac', (call) => {
    const sent = call.input.json<Partial<ExpressOrder>>(ORDER_SHAPE)
    // An id of 0 counts as none and adds a waybill.
    const orderSn = sent.id ? change(call, sent.id, sent) : add(call, sent)
    // Read again because subscribe needs the row as it is now stored. The reply reads it a second
    // time, to include the number that subscribe may have given it.
    const order = readExpressOrder(call, orderSn)
    if (call.input.flag('isSubscribe') && order.deliveryType === cainiao) subscribe(call.db, order)
    return ok(toReply(readExpressOrder(call, orderSn)))
  }),

  endpoint('/admin/inner/express/deleteExpressOrder.ac', (call) => {
    const order = readToChange(call, call.input.requiredNumber('id'))
    if (order.deliverySn) refuse('无法删除已订阅的物流信息！')
    // For a waybill without a document the second statement deletes nothing, as id = NULL is true
    // for no row.
    call.db.run('DELETE FROM expressOrders WHERE id = ?', order.id)
    // Its document would name a parcel that nobody can subscribe any more. It is picked up instead.
    call.db.run('DELETE FROM deliveries WHERE id = ?', order.documentId)
    return ok()
  }),
]
