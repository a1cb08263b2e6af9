/*
 * Finds express orders, checks who may see them, and adds new ones. Reading goes through the view
 * expressOrderRows, while writing goes to the table expressOrders itself.
 */
import { checkMayView } from '../../books/scope'
import { readDocument } from '../../books/documents'
import type { Call } from '../../frame/area'
import type { Database } from '../../frame/database'
import { wallClock } from '../../frame/days'
import { refuse } from '../../frame/replies'

export interface ExpressOrderFields {
  deliveryType: number
  deliveryCompanyId: number
  logisticsCompanyId: number | null
  deliverySenderId: number | null
  recipientName: string
  recipientCellphone: string
  recipientProvincesId: number | null
  recipientCityId: number | null
  recipientCountyId: number | null
  recipientDetailsAddr: string
  /**
   * Empty until the parcel has a number.
   */
  deliverySn: string
  remark: string
}

/** A row of the view `expressOrderRows`. */
export interface ExpressOrderRow extends ExpressOrderFields {
  id: number
  orderSn: string
  /**
   * Null for an order that was made without a document.
   */
  documentId: number | null
  senderMobile: string
  hasOwnRemark: number
  printCounts: number
  createTime: number
  businessSn: string
  businessStatus: number
  businessTime: number
  clientId: number | null
  storeId: number | null
}

/** By its own number, or by its document's. */
export const findExpressOrder = (db: Database, sn: string) =>
  db.get<ExpressOrderRow>(
    "SELECT * FROM expressOrderRows WHERE :sn != '' AND :sn IN (orderSn, businessSn)",
    { sn },
  )

/** The same, refused when it is gone or belongs to a store that the user may not see. */
export function readExpressOrder({ db, user }: Pick<Call, 'db' | 'user'>, sn: string) {
  // An order without a document has no scope to check, so it is given to whoever asks by its
  // number.
  const order = findExpressOrder(db, sn) ?? refuse('物流信息不存在或已被删除')
  if (order.documentId) checkMayView(user.scope, readDocument(db, order.documentId))
  return order
}

/** Gives the new express order's number. */
export function addExpressOrder(
  db: Database,
  fields: Partial<ExpressOrderFields> & { documentId?: number; createTime?: number },
): string {
  const createTime = fields.createTime ?? Date.now()
  // The number contains the row's id, which exists only after the insert, so it is filled in by a
  // second step. Until then it is empty, and findExpressOrder finds nothing by an empty number.
  const id = db.insert('expressOrders', { ...fields, createTime, orderSn: '' })
  // Id 42 ends the number with 0042, while 12345 stays whole.
  const orderSn = `KD${wallClock(createTime).format('YYYYMMDD')}${String(id).padStart(4, '0')}`
  db.update('expressOrders', id, { orderSn })
  return orderSn
}
