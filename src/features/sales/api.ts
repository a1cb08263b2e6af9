import { draftStockQuery } from '@/domain/goods/api/batches'
import {
  accepted,
  diraServices,
  type Envelope,
  RequestError,
  type SaveTicket,
  StatusCode,
} from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { type PicturePaths, storedPictures } from '@/domain/documents/picturesApi'
import type {
  OrderDetail,
  OrderEditCheck,
  SavedOrder,
  SaveOrderRequest,
  SaveReplyHeader,
} from './types'
import { getAccountItems } from '@/domain/accounts/api'
import { getStaffNames } from '@/domain/company/api'
import { getOrderSerialNos, SERIAL_FROM_TYPE } from '@/domain/lines/serialNoApi'
import { type OrderReply, toOrderDetail, toPayments } from './orderWire'

export type SaveOrderReply = Envelope<SaveReplyHeader> &
  Partial<Pick<SavedOrder, 'saleCombinedPays' | 'orderDelivery'>>

/** Also reads the reply that is found by its key after a killed page. */
export function toSavedOrder(reply: SaveOrderReply): SavedOrder {
  const isSoldWithWarning = reply.statusCode === StatusCode.savedWithoutNotice
  const header = isSoldWithWarning ? reply.object : accepted(reply)
  const { id, ordersSn, optimisticLockVersion, clientId, clientName } = header
  return {
    id,
    ordersSn,
    optimisticLockVersion,
    clientId: clientId ?? 0,
    clientName: clientName ?? '',
    saleCombinedPays: toPayments(reply.saleCombinedPays),
    orderDelivery: reply.orderDelivery ?? undefined,
    warning: isSoldWithWarning ? reply.content : undefined,
  }
}

export const saveOrder = (request: SaveOrderRequest, ticket: SaveTicket) =>
  diraServices.post<SaveOrderReply>('/admin/inner/sale/wholesaleOrdersSave.ac', request, { ticket })

const postWithNumber = <Reply>(path: string, ordersSn: string, more?: object) =>
  diraServices.post<Reply>(path, undefined, { params: { ordersSn, ...more } })

async function getOrderReply(ordersSn: string, itemType: number): Promise<OrderReply> {
  const path =
    itemType === 1
      ? '/admin/inner/sale/wholesaleOrdersGet.ac'
      : '/admin/inner/sale/rejectWholesaleOrdersGet.ac'
  const stockQuery = itemType === 1 ? draftStockQuery(undefined) : {}
  const reply = await postWithNumber<Envelope & OrderReply>(path, ordersSn, stockQuery)
  accepted(reply)
  if (!reply.order) throw new RequestError('badReply')
  return reply
}

/** A sale order, or with item type 2 a sale return. */
export async function getOrder(ordersSn: string, itemType = 1): Promise<OrderDetail> {
  const [reply, staff, accountItems] = await Promise.all([
    getOrderReply(ordersSn, itemType),
    getStaffNames(),
    getAccountItems().catch(() => []),
  ])
  const detail = toOrderDetail(reply, itemType, { staff, accountItems })
  const from = itemType === 1 ? SERIAL_FROM_TYPE.FROMSALEORDER : SERIAL_FROM_TYPE.FROMSALERETURN
  const hasSerialNos = detail.orderGood.some((good) => good.serialnoEnable)
  const rows = hasSerialNos ? await getOrderSerialNos(ordersSn, from) : []
  return { ...detail, serialNos: rows.map((row) => ({ ...row, goodsSn: row.goodsSn ?? '' })) }
}

export const getOrderState = async (ordersSn: string, itemType = 1) =>
  (await getOrderReply(ordersSn, itemType)).order.state

/** The micro-shop's order that a sale was made from; nothing when there is none, or no such sale. */
export async function getPreOrdersSn(ordersSn: string): Promise<string | undefined> {
  const path = '/admin/inner/sale/wholesaleOrdersGet.ac'
  type Reply = Envelope & Partial<OrderReply>
  const reply = await diraServices
    .post<Reply>(path, undefined, { params: { ordersSn }, ignoreError: true })
    .catch(() => undefined)
  const order = reply?.statusCode === StatusCode.success ? reply.order : undefined
  return order?.preOrdersSn ?? undefined
}

export async function validateOrderEdit(ordersSn: string): Promise<OrderEditCheck> {
  const reply = await postWithNumber<Envelope>('/admin/inner/sale/checkOrderEdit.ac', ordersSn)
  if (reply.statusCode === StatusCode.success) return { allowed: true }
  return { allowed: false, message: reply.content || '该销售单不允许修改' }
}

/** Only a draft can be deleted. */
export async function deleteOrder(ordersSn: string): Promise<void> {
  accepted(await postWithNumber<Envelope>('/admin/inner/sale/orderDelete.ac', ordersSn), '删除失败')
}

export async function getServerTime(): Promise<number> {
  const reply = await diraServices.post<Envelope<Sent<{ serverTimestamp: number }> | null>>(
    '/front/system/getServerInfo.ac',
  )
  return (reply.statusCode === StatusCode.success && reply.object?.serverTimestamp) || Date.now()
}

/** Sales and their returns share these. */
export const ORDER_PICTURE_PATHS: PicturePaths = {
  list: '/admin/inner/sale/images/ordersImgs.ac',
  attach: '/admin/inner/sale/images/uploadOrdersImage.ac',
  remove: '/admin/inner/sale/images/deleteOrdersImage.ac',
}

export const storedOrderPictures = (orderId: number) => storedPictures(ORDER_PICTURE_PATHS, orderId)
