/*
 * Stores how the goods of a document travel, and the default way for a client. Both pass through
 * toRow, which checks what was sent and gives every column a value, so that a new row can be
 * compared with the stored one field by field. For a sale or a storeOut the result is then carried
 * over to an express order, which exists only while a company is chosen. A subscribed waybill
 * freezes what is printed on it, and a version number guards against saving over another user's
 * change.
 */
import { type Delivery, DeliveryServiceType } from '@/domain/documents/delivery/types'
import type { Right } from '@/foundation/core/constants/rights'
import { readClient } from '../../books/clients'
import { readAsked } from '../../books/documents'
import { checkMayChange } from '../../books/scope'
import { type DocumentKind, type DocumentRow, STATE } from '../../books/types'
import { type Call, endpoint, requireRight } from '../../frame/area'
import type { Database } from '../../frame/database'
import { checkLockVersion, ok, refuse } from '../../frame/replies'
import type { Shape } from '../../frame/shapes'
import { companyFor, findCompany } from './companies'
import { addExpressOrder } from './expressOrders'
import { goodsRemark } from './goodsRemark'
import { defaultSenderId } from './senders'

const { selfPickUp, normal, cainiao } = DeliveryServiceType

/**
 * Names what a request may set. The orderOnlineType is not among them, as readDelivery takes it
 * from the company.
 */
export const DELIVERY_SHAPE = {
  id: 'number',
  optimisticLockVersion: 'number',
  clientId: 'number',
  deliveryType: 'number',
  deliveryId: 'number',
  deliveryNetId: 'number',
  deliveryNetPhone: 'text',
  deliverySn: 'text',
  contact: 'text',
  contactNumber: 'text',
  recipientProvincesId: 'number',
  recipientCityId: 'number',
  recipientCountyId: 'number',
  toPoint: 'text',
  fixedPoint: 'text',
  beginPoint: 'text',
  carNumber: 'text',
  driverName: 'text',
  driverPhone: 'text',
} as const satisfies Shape<Delivery>

/** The kinds of document that have a delivery, with the right to change it afterwards. */
const DELIVERED: Partial<Record<DocumentKind, Right>> = {
  sale: 'wholesaleOrderEdit',
  saleReturn: 'wholesaleRejectOrderEdit',
  storeOut: 'storeOutOrderApproval',
  storeIn: 'storeInOrderApproval',
}

/**
 * Refuses an unknown type, a phone number masked with asterisks and a company that does not fit.
 * The rest is brought into one form, with empty texts and nulls for what is missing.
 */
function toRow(db: Database, sent: Delivery) {
  const { deliveryType } = sent
  if (!Object.values<number>(DeliveryServiceType).includes(deliveryType)) refuse('发货方式不正确')
  if (sent.contactNumber?.includes('*')) refuse('请填写完整的联系电话')
  // A waybill always needs a company, so a missing one is refused in companyFor. A normal delivery
  // may go without, and then stores null.
  const goesByCompany = deliveryType === cainiao || (deliveryType === normal && sent.deliveryId)
  const deliveryId = goesByCompany ? companyFor(db, sent.deliveryId, deliveryType).id : null
  // A net point is kept only if it belongs to the chosen company; otherwise it becomes null.
  const netPoint = 'SELECT id FROM netPoints WHERE id = ? AND deliveryCompanyId = ?'
  // No field is left undefined, which saveDelivery needs to tell a change from a missing value.
  // Only a normal delivery takes its number from the request. An area id of 0 becomes null.
  return {
    deliveryType,
    deliveryId,
    deliveryNetId: db.value<number>(netPoint, sent.deliveryNetId, deliveryId) ?? null,
    deliveryNetPhone: sent.deliveryNetPhone ?? '',
    deliverySn: deliveryType === normal ? (sent.deliverySn?.trim() ?? '') : '',
    contact: sent.contact ?? '',
    contactNumber: sent.contactNumber ?? '',
    recipientProvincesId: Number(sent.recipientProvincesId) || null,
    recipientCityId: Number(sent.recipientCityId) || null,
    recipientCountyId: Number(sent.recipientCountyId) || null,
    toPoint: sent.toPoint ?? '',
    fixedPoint: sent.fixedPoint ?? '',
    beginPoint: sent.beginPoint ?? '',
    carNumber: sent.carNumber ?? '',
    driverName: sent.driverName ?? '',
    driverPhone: sent.driverPhone ?? '',
  }
}

type DeliveryRow = ReturnType<typeof toRow>
type StoredDelivery = DeliveryRow & { id: number; optimisticLockVersion: number }
type Delivered = Pick<DocumentRow, 'id' | 'kind' | 'clientId' | 'createTime'>

/**
 * A delivery has the same id as its document.
 */
const findDelivery = (db: Database, documentId: number) =>
  db.get<StoredDelivery>('SELECT * FROM deliveries WHERE id = ?', documentId)

/**
 * A document without a stored delivery reads as picked up by the client, at version 0.
 */
export function readDelivery(db: Database, { id, clientId }: Delivered): Delivery {
  const row = findDelivery(db, id)
  if (!row) return { id, optimisticLockVersion: 0, clientId, deliveryType: selfPickUp }
  return { ...row, clientId, orderOnlineType: findCompany(db, row.deliveryId)?.orderOnlineType }
}

export const readExpressInfo = (db: Database, documentId: number) =>
  db.get<{ printCounts: number }>(
    'SELECT printCounts FROM expressOrders WHERE documentId = ?',
    documentId,
  )

/** What stands on a waybill. */
const ON_WAYBILL = [
  ...['deliveryType', 'deliveryId', 'contact', 'contactNumber', 'toPoint'],
  ...['recipientProvincesId', 'recipientCityId', 'recipientCountyId'],
] as (keyof DeliveryRow)[]

/**
 * Brings the express order in line with the delivery: deleted without a company, updated when
 * there is one, added otherwise.
 */
function keepExpressOrder(db: Database, document: Delivered, row: DeliveryRow): void {
  const company = findCompany(db, row.deliveryId)
  const stored = db.get<{ id: number; deliveryCompanyId: number; hasOwnRemark: number }>(
    'SELECT id, deliveryCompanyId, hasOwnRemark FROM expressOrders WHERE documentId = ?',
    document.id,
  )
  if (!company) return void db.run('DELETE FROM expressOrders WHERE id = ?', stored?.id)
  // Carrier and sender are taken from the company only for a new order or a changed company, so a
  // later save with the same company leaves them alone. The remark is worked out from the goods
  // until the order has one of its own.
  const fields = {
    ...(stored?.deliveryCompanyId !== company.id && {
      deliveryCompanyId: company.id,
      logisticsCompanyId: company.logisticsCompanyId,
      deliverySenderId: company.deliverySenderId ?? defaultSenderId(db),
    }),
    ...(!stored?.hasOwnRemark && { remark: goodsRemark(db, document.id, row.deliveryType) }),
    deliveryType: row.deliveryType,
    deliverySn: row.deliverySn,
    recipientName: row.contact,
    recipientCellphone: row.contactNumber,
    recipientProvincesId: row.recipientProvincesId,
    recipientCityId: row.recipientCityId,
    recipientCountyId: row.recipientCountyId,
    recipientDetailsAddr: row.toPoint,
  }
  // A new order takes the document's time, which also sets the day in its number.
  if (stored) db.update('expressOrders', stored.id, fields)
  else addExpressOrder(db, { ...fields, documentId: document.id, createTime: document.createTime })
}

/** Stores how a document's goods travel. A sale that goes by a company has one express order. */
export function saveDelivery(db: Database, document: Delivered, sent: Delivery): void {
  const stored = findDelivery(db, document.id)
  const row = toRow(db, sent)
  // Holds only once a waybill has its number. Fields that are not on it, such as the driver's, may
  // still change.
  if (stored?.deliveryType === cainiao && stored.deliverySn) {
    if (ON_WAYBILL.some((field) => row[field] !== stored[field])) {
      refuse('电子面单已订阅，请先取消订阅再修改发货方式')
    }
    // toRow empties the number of a waybill delivery, so it is put back here. Without this the
    // save would lose it.
    row.deliverySn = stored.deliverySn
  }
  const fields = Object.keys(row) as (keyof DeliveryRow)[]
  // An unchanged delivery is neither checked nor written, so its version stays. A change at
  // version 3 stores version 4, and a request that sends no version is taken to mean the current
  // one.
  if (!stored) {
    db.insert('deliveries', { id: document.id, ...row })
  } else if (fields.some((field) => row[field] !== stored[field])) {
    const version = stored.optimisticLockVersion
    checkLockVersion(version, sent.optimisticLockVersion ?? version)
    db.update('deliveries', stored.id, { ...row, optimisticLockVersion: version + 1 })
  }
  // Runs even if the delivery is unchanged, so the remark can follow the document's goods.
  if (document.kind === 'sale' || document.kind === 'storeOut') keepExpressOrder(db, document, row)
}

/**
 * Replaces the client's default as a whole. Picking up is stored as no row at all, and a default
 * never has a parcel number.
 */
export function saveClientDelivery(db: Database, clientId: number, sent: Delivery): void {
  const row = toRow(db, { ...sent, deliverySn: '' })
  db.run('DELETE FROM clientDeliveries WHERE clientId = ?', clientId)
  if (row.deliveryType !== selfPickUp) db.insert('clientDeliveries', { clientId, ...row })
}

const sentDelivery = ({ input }: Call) => input.jsonWith<Delivery>(DELIVERY_SHAPE, 'deliveryType')

export const deliveryEndpoints = [
  endpoint('/admin/inner/delivery/clientDeliveryGet.ac', ({ db, input }) => {
    const sql = 'SELECT * FROM clientDeliveries WHERE clientId = ?'
    // A client without a default gets an empty body.
    return db.get<Delivery>(sql, input.requiredNumber('clientId')) ?? new Response('')
  }),

  endpoint('/admin/inner/delivery/clientDeliverySave.ac', (call) => {
    const { db, input, user } = call
    const client = readClient(db, input.requiredNumber('clientId'))
    // Who may add a client gives her the first default delivery.
    const hasOne = db.get('SELECT 1 FROM clientDeliveries WHERE clientId = ?', client.id)
    // The right clientAdd is enough only while no default is stored; after that clientEdit is
    // needed. A saved pick-up leaves no row and so still counts as none.
    if (hasOne || !user.can('clientAdd')) requireRight(user, 'clientEdit')
    saveClientDelivery(db, client.id, sentDelivery(call))
    return ok()
  }),

  endpoint('/admin/inner/delivery/orderDeliverySave.ac', (call) => {
    const { db, input, user } = call
    const document = readAsked(call, input.text('ordersSn'))
    // The right depends on the kind of document, and a kind that DELIVERED does not list is
    // refused.
    requireRight(user, DELIVERED[document.kind] ?? refuse('该单据没有发货方式'))
    checkMayChange(user, document)
    if (document.state === STATE.revoked) refuse('单据已撤销，不能修改')
    saveDelivery(db, document, sentDelivery(call))
    return ok()
  }),

  endpoint('/admin/inner/delivery/lastEorderDeliveryGet.ac', ({ db }) =>
    ok(db.get('SELECT deliveryId FROM deliveries WHERE deliveryType = 5 ORDER BY id DESC LIMIT 1')),
  ),
]
