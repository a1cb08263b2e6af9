import { draftStockQuery } from '@/domain/goods/api/batches'
import {
  accepted,
  diraServices,
  type Envelope,
  type SaveTicket,
  StatusCode,
} from '@/foundation/core/http'
import type { OrderDetail, OrderEditCheck, SaleOrder, SavedOrder, SaveOrderRequest } from './types'
import type { OrderImage, StoredPictures } from '@/foundation/services/attachments/types'

export type SaveOrderReply = Envelope<SaleOrder> &
  Partial<Pick<SavedOrder, 'saleCombinedPays' | 'orderDelivery'>>

/** Also reads the reply that `settleTicket` finds after a killed page. */
export function toSavedOrder(reply: SaveOrderReply): SavedOrder {
  const isSoldWithWarning = reply.statusCode === StatusCode.savedWithoutNotice
  return {
    order: isSoldWithWarning ? reply.object : accepted(reply),
    saleCombinedPays: reply.saleCombinedPays ?? [],
    orderDelivery: reply.orderDelivery,
    warning: isSoldWithWarning ? reply.content : undefined,
  }
}

export async function saveOrder(request: SaveOrderRequest, ticket: SaveTicket) {
  return toSavedOrder(
    await diraServices.post<SaveOrderReply>('/admin/inner/sale/wholesaleOrdersSave.ac', request, {
      ticket,
    }),
  )
}

const postWithNumber = <Reply>(path: string, ordersSn: string, more?: object) =>
  diraServices.post<Reply>(path, undefined, { params: { ordersSn, ...more } })

/** A sale order, or with item type 2 a sale return. */
export async function getOrder(ordersSn: string, itemType = 1): Promise<OrderDetail> {
  const path =
    itemType === 1
      ? '/admin/inner/sale/wholesaleOrdersGet.ac'
      : '/admin/inner/sale/rejectWholesaleOrdersGet.ac'
  const stockQuery = itemType === 1 ? draftStockQuery(undefined) : {}
  const reply = await postWithNumber<Envelope & OrderDetail>(path, ordersSn, stockQuery)
  accepted(reply)
  const { statusCode, content, object, ...detail } = reply
  return detail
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
  const reply = await diraServices.post<Envelope<{ serverTimestamp: number }>>(
    '/front/system/getServerInfo.ac',
  )
  return reply.statusCode === StatusCode.success ? reply.object.serverTimestamp : Date.now()
}

const postImages = <Reply>(path: string, orderId: number, form?: object) =>
  diraServices.postEncode<Reply>(path, form, { params: { orderId } })

export async function getOrderImages(orderId: number): Promise<OrderImage[]> {
  const reply = await postImages<{ rows?: OrderImage[] }>(
    '/admin/inner/sale/images/ordersImgs.ac',
    orderId,
  )
  return reply.rows ?? []
}

/** Attaches pictures of the company's library to a saved order. */
export async function uploadOrderImages(orderId: number, imgIds: number[]): Promise<void> {
  const form = { imgIds: imgIds.join(',') }
  const reply = await postImages<Envelope>(
    '/admin/inner/sale/images/uploadOrdersImage.ac',
    orderId,
    form,
  )
  accepted(reply, '上传图片失败！')
}

export async function deleteOrderImage(orderId: number, imgId: number): Promise<void> {
  accepted(
    await postImages<Envelope>('/admin/inner/sale/images/deleteOrdersImage.ac', orderId, { imgId }),
  )
}

export const storedOrderPictures = (orderId: number): StoredPictures => ({
  list: () => getOrderImages(orderId),
  attach: (imgIds) => uploadOrderImages(orderId, imgIds),
  remove: (imgId) => deleteOrderImage(orderId, imgId),
})
