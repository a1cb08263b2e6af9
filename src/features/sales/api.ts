import { draftStockQuery } from '@/domain/goods/api/batches'
import {
  accepted,
  diraServices,
  type Envelope,
  ifFound,
  RequestError,
  type SaveTicket,
  StatusCode,
  unlessFailed,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { type PicturePaths, storedPictures } from '@/domain/documents/picturesApi'
import { loadedDelivery } from '@/domain/documents/rules/delivery'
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
import { type OrderReply, toOrderDetail, toOrderGood, toPayments } from './orderWire'

export type SaveOrderReply = Envelope<SaveReplyHeader> &
  Pick<SavedOrder, 'saleCombinedPays' | 'orderDelivery'>

/** Also reads the reply that is found by its key after a killed page. */
export function toSavedOrder(reply: Sent<SaveOrderReply>): SavedOrder {
  const isSoldWithWarning = reply.statusCode === StatusCode.savedWithoutNotice
  const header = isSoldWithWarning ? reply.object : accepted(reply)
  return {
    id: header?.id ?? 0,
    ordersSn: header?.ordersSn ?? '',
    optimisticLockVersion: header?.optimisticLockVersion ?? undefined,
    clientId: header?.clientId ?? 0,
    clientName: header?.clientName ?? '',
    saleCombinedPays: toPayments(reply.saleCombinedPays),
    orderDelivery: reply.orderDelivery ? filled({}, reply.orderDelivery) : undefined,
    warning: (isSoldWithWarning && reply.content) || undefined,
  }
}

/** Sold is only what has a number then. Any other answer says why not. */
export async function saveOrder(request: SaveOrderRequest, ticket: SaveTicket) {
  const path = '/admin/inner/sale/wholesaleOrdersSave.ac'
  const reply = await diraServices.post<SaveOrderReply>(path, request, { ticket })
  const isAccepted = reply.statusCode === StatusCode.success
  if (isAccepted && request.saveType === 'confirm' && !reply.object?.ordersSn) {
    throw new RequestError('refused', { status: 200, body: reply })
  }
  return reply
}

const postWithNumber = <Reply>(path: string, ordersSn: string, more?: object) =>
  diraServices.post<Reply>(path, undefined, { params: { ordersSn, ...more } })

async function getOrderReply(ordersSn: string, itemType: number) {
  const path =
    itemType === 1
      ? '/admin/inner/sale/wholesaleOrdersGet.ac'
      : '/admin/inner/sale/rejectWholesaleOrdersGet.ac'
  const stockQuery = itemType === 1 ? draftStockQuery(undefined) : {}
  const reply = await postWithNumber<Envelope & OrderReply>(path, ordersSn, stockQuery)
  accepted(reply)
  const { order } = reply
  if (!order) throw new RequestError('badReply')
  return { ...reply, order }
}

/**
 * A sale order, or with item type 2 a sale return. Who only shows it does without its serial numbers
 * where they cannot be read.
 */
export async function getOrder(
  ordersSn: string,
  itemType = 1,
  { isOnlyShown = false } = {},
): Promise<OrderDetail> {
  const [reply, staff, accountItems] = await Promise.all([
    getOrderReply(ordersSn, itemType),
    getStaffNames(),
    unlessFailed(getAccountItems()),
  ])
  const detail = toOrderDetail(reply, itemType, { staff, accountItems: accountItems ?? [] })
  const from = itemType === 1 ? SERIAL_FROM_TYPE.FROMSALEORDER : SERIAL_FROM_TYPE.FROMSALERETURN
  const hasSerialNos = detail.orderGood.some((good) => good.serialnoEnable)
  const asked = hasSerialNos ? getOrderSerialNos(ordersSn, from) : Promise.resolve([])
  const rows = isOnlyShown ? ((await unlessFailed(asked)) ?? []) : await asked
  return { ...detail, serialNos: rows.map((row) => ({ ...row, goodsSn: row.goodsSn ?? '' })) }
}

/** A sale's lines and delivery as they are stored now; nothing where the user may not read them. */
export async function getStoredOrder(ordersSn: string) {
  const reply = await ifFound(getOrderReply(ordersSn, 1))
  return (
    reply && {
      orderGood: (reply.orderGood ?? []).map((line) => toOrderGood(line)),
      orderDelivery: loadedDelivery(reply.orderDelivery),
    }
  )
}

export async function getOrderStanding(ordersSn: string, itemType = 1) {
  const { state, optimisticLockVersion } = (await getOrderReply(ordersSn, itemType)).order
  if (!state) throw new RequestError('badReply')
  return { state, optimisticLockVersion: optimisticLockVersion ?? undefined }
}

/** As it is written now, unless the reply does not tell. */
export const getOrderRemark = async (ordersSn: string, itemType: number) =>
  (await getOrderReply(ordersSn, itemType)).order.remark ?? undefined

/** A sale's header, asked for in silence; nothing where there is none, or it is not told. */
export async function findSale(ordersSn: string) {
  const path = '/admin/inner/sale/wholesaleOrdersGet.ac'
  type Reply = Envelope & OrderReply
  const reply = await unlessFailed(
    diraServices.post<Reply>(path, undefined, { params: { ordersSn }, ignoreError: true }),
  )
  return (reply?.statusCode === StatusCode.success && reply.order) || undefined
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

/** The device's own time where the back end does not tell. */
export async function getServerTime(): Promise<number> {
  const reply = await unlessFailed(
    diraServices.post<Envelope<{ serverTimestamp: number }>>('/front/system/getServerInfo.ac'),
  )
  return (reply?.statusCode === StatusCode.success && reply.object?.serverTimestamp) || Date.now()
}

/** Sales and their returns share these. */
export const ORDER_PICTURE_PATHS: PicturePaths = {
  list: '/admin/inner/sale/images/ordersImgs.ac',
  attach: '/admin/inner/sale/images/uploadOrdersImage.ac',
  remove: '/admin/inner/sale/images/deleteOrdersImage.ac',
}

export const storedOrderPictures = (orderId: number) => storedPictures(ORDER_PICTURE_PATHS, orderId)
