import {
  accepted,
  diraServices,
  type Envelope,
  isRequestFailure,
  pageOf,
  type RequestOptions,
  type RowsPage,
  type SaveTicket,
  StatusCode,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { markStale } from '@/foundation/platform'
import type { PriceChange, RefundRequest, Shipping, ShopOrder, ShopOrderLine } from './types'

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** An order of the micro-shop was changed, converted or shipped. */
    shopOrders: undefined
  }
}

const PATH = '/admin/shop/wechat/memberOrders'

const BLANK_LINE: ShopOrderLine = {
  ...{ id: 0, goodsSn: '', goodsName: '', goodsImg: '', spuId: 0, skuEnable: 0, unit: '' },
  ...{ quantity: 0, unitQuantity: 0, price: 0, truePrice: 0, isUseClientLastPrice: 0 },
  ...{ promotionType: '', promotionDiscount: null },
}

/** No state is none that is known, so nothing is offered for it. */
const BLANK_ORDER: ShopOrder = {
  ...{ id: 0, ordersSn: '', state: Number.NaN, createTime: 0, paymentType: '', paymentStatus: 0 },
  ...{ tradeSn: '', refundStatus: '', totalAmount: 0, trueTotalAmount: 0, deliveryAmount: 0 },
  ...{ businessRemark: '', wholesaleOrdersSn: '', afterSales: { afterSalesList: [] } },
  ...{ memberId: 0, memberName: '', clientId: null, clientName: '', salerId: null },
  ...{ consignee: '', consigneeCellphone: '', consigneeAddress: '', deliveryType: 0, originate: 0 },
  memberOrdersDtList: [],
}

function toShopOrder(sent: Sent<ShopOrder>): ShopOrder {
  const order = filled(BLANK_ORDER, sent)
  return {
    ...order,
    afterSales: { afterSalesList: order.afterSales.afterSalesList ?? [] },
    memberOrdersDtList: order.memberOrdersDtList.map((line) => filled(BLANK_LINE, line)),
  }
}

/** `total` counts the pages. */
export async function getShopOrders(query: object) {
  const path = `${PATH}/memberOrdersListJSON.ac`
  const reply = await diraServices.postEncode<RowsPage<Sent<ShopOrder>>>(path, query)
  return pageOf(unlessRefused(reply), toShopOrder)
}

export async function getShopOrder(ordersSn: string): Promise<ShopOrder> {
  const reply = await post<Sent<ShopOrder>>('memberOrdersGet', ordersSn)
  return toShopOrder(accepted(reply) ?? {})
}

const post = <Payload>(action: string, ordersSn: string, body?: object, options?: RequestOptions) =>
  diraServices.post<Envelope<Payload | null>>(`${PATH}/${action}.ac`, body, {
    ...options,
    params: { ordersSn },
  })

/** Runs a request that may have changed an order, even when its answer is lost. */
async function changing<Reply>(request: Promise<Reply>): Promise<Reply> {
  try {
    return await request
  } finally {
    markStale('shopOrders')
  }
}

type Decision =
  | 'confirmPaymentQrcodeTransferIntoAccount'
  | 'confirmPaymentOffline'
  | 'refusePaymentOffline'
  | 'destroyOrder'

const TRANSFERRED = 2

/** Tells whether the shop has made a sale order of it at once. */
export async function decide(decision: Decision, ordersSn: string, ticket: SaveTicket) {
  const request = post<{ transferWay?: number }>(decision, ordersSn, undefined, { ticket })
  const { statusCode, content, object } = await changing(request)
  const isTransferred = object?.transferWay === TRANSFERRED
  if (isTransferred) markStale('documents')
  return { statusCode, content, isTransferred }
}

export const refundTrade = (tradeSn: string, ticket: SaveTicket) =>
  changing(
    diraServices.post<Envelope>('/admin/inner/pay/refundTrade.ac', undefined, {
      params: { tradeSn },
      ticket,
    }),
  )

/** What the buyer asks for; nothing when she asks for nothing. */
export async function getOrderRefund(ordersSn: string): Promise<RefundRequest | undefined> {
  const reply = await post<{ memberOrdersRefundVO?: RefundRequest }>('orderRefundGet', ordersSn)
  if (reply.statusCode !== StatusCode.success) return undefined
  return reply.object?.memberOrdersRefundVO
}

/** Tells whether it was done. */
export async function answerRefund(
  action: 'confirmDealRefundOrder' | 'confirmReciveBuyerReject',
  request: RefundRequest,
  ticket: SaveTicket,
): Promise<boolean> {
  const path = `${PATH}/${action}.ac`
  const reply = await changing(diraServices.post<Envelope>(path, request, { ticket }))
  accepted(reply)
  return true
}

export const updateWithDeliveryPrice = (change: PriceChange) =>
  changing(diraServices.post<Envelope>(`${PATH}/updateWithDeliveryPrice.ac`, change))

/** Tells what went wrong, if anything. */
export async function saveBusinessRemark(id: number, businessRemark: string) {
  const failure = '保存备注失败，请重试！'
  try {
    const path = `${PATH}/updateOrderBusinessRemark.ac`
    const reply = await diraServices.post<Envelope>(
      path,
      { businessRemark, id },
      { ignoreError: true },
    )
    return reply.statusCode === StatusCode.success ? undefined : reply.content || failure
  } catch (error) {
    if (!isRequestFailure(error)) throw error
    return failure
  }
}

export const ship = (ordersSn: string, shipping: Shipping, ticket: SaveTicket) =>
  changing(post('shipping', ordersSn, shipping, { ticket }))
