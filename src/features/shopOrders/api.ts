/*
 * Reads shop orders and sends the changes made to them. Each order passes through toShopOrder,
 * which fills blanks and turns codes into numbers, so callers see one shape whether it came from a
 * page or a single request. Most writes go through changing, which marks the shop orders stale
 * once the request has ended, well or badly. Some functions check the answer themselves, while
 * others hand the envelope back for the caller to judge.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  givenFields,
  ifAccepted,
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
import type {
  AfterSalesRequest,
  PriceChange,
  RefundRequest,
  Shipping,
  ShopOrder,
  ShopOrderLine,
} from './types'

const PATH = '/admin/shop/wechat/memberOrders'

const BLANK_LINE: ShopOrderLine = {
  goodsSn: '',
  goodsName: '',
  goodsImg: '',
  unit: '',
  promotionType: '',
}

/**
 * The two nested parts are left out because toShopOrder fills them on its own, line by line and
 * request by request.
 */
type Head = Omit<ShopOrder, 'afterSales' | 'memberOrdersDtList'>

const BLANK_HEAD: Head = {
  ordersSn: '',
  paymentType: '',
  tradeSn: '',
  refundStatus: '',
  businessRemark: '',
  wholesaleOrdersSn: '',
  memberName: '',
  clientId: null,
  clientName: '',
  salerId: null,
  consignee: '',
  consigneeCellphone: '',
  consigneeAddress: '',
}

const BLANK_REQUEST: AfterSalesRequest = { afterSalesSn: '', afterSalesType: '' }

/** A code may come as text. */
const toCode = (sent?: number | string | null) => (sent || sent === 0 ? Number(sent) : undefined)

/**
 * The codes are set after the filled head so that they replace the raw values: "2" becomes 2, and
 * 0 stays 0. Empty text and null become undefined, where Number alone would have made them 0.
 */
function toShopOrder({ afterSales, memberOrdersDtList, ...head }: Sent<ShopOrder>): ShopOrder {
  const requests = afterSales?.afterSalesList ?? []
  return {
    ...filled(BLANK_HEAD, head),
    paymentStatus: toCode(head.paymentStatus),
    deliveryType: toCode(head.deliveryType),
    originate: toCode(head.originate),
    afterSales: { afterSalesList: requests.map((sent) => filled(BLANK_REQUEST, sent)) },
    memberOrdersDtList: (memberOrdersDtList ?? []).map((line) => filled(BLANK_LINE, line)),
  }
}

/** `total` counts the pages. A condition without a value is left out. */
export async function getShopOrders(query: object) {
  const path = `${PATH}/memberOrdersListJSON.ac`
  const reply = await diraServices.postEncode<RowsPage<ShopOrder>>(path, givenFields(query))
  return pageOf(unlessRefused(reply), toShopOrder)
}

export async function getShopOrder(ordersSn: string): Promise<ShopOrder> {
  const order = toShopOrder(accepted(await post<ShopOrder>('memberOrdersGet', ordersSn)) ?? {})
  // An answer without its number gets the one that was asked for, so the order can still be used
  // in further requests.
  return { ...order, ordersSn: order.ordersSn || ordersSn }
}

/**
 * This constant is not hoisted, but getShopOrder above may use it because it runs after the module
 * has loaded. params comes after the options, so ordersSn replaces whatever params they hold.
 */
const post = <Payload>(action: string, ordersSn: string, body?: object, options?: RequestOptions) =>
  diraServices.post<Envelope<Payload>>(`${PATH}/${action}.ac`, body, {
    ...options,
    params: { ordersSn },
  })

/** Runs a request that may have changed an order, even when its answer is lost. */
async function changing<Reply>(request: Promise<Reply>): Promise<Reply> {
  try {
    // The await keeps the finally block back until the request has settled. Returning the bare
    // promise would mark the orders before the server has answered.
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
  // A refusal is not thrown here: the status and its text go back to the caller, who has to look
  // at them.
  const { statusCode, content, object } = await changing(request)
  const isTransferred = object?.transferWay === TRANSFERRED
  // Only an order turned into a sale order touches the documents. When the request throws, this
  // line is not reached and just the shop orders are marked.
  if (isTransferred) markStale('documents')
  return { statusCode, content, isTransferred }
}

/**
 * The envelope comes back unchecked, so the caller must read its status before taking the refund
 * as done.
 */
export const refundTrade = (tradeSn: string, ticket: SaveTicket) =>
  changing(
    diraServices.post<Envelope>('/admin/inner/pay/refundTrade.ac', undefined, {
      params: { tradeSn },
      ticket,
    }),
  )

/** What the buyer asks for; nothing when she asks for nothing. */
export async function getOrderRefund(ordersSn: string): Promise<RefundRequest | undefined> {
  const reply = await post<{ memberOrdersRefundVO: RefundRequest }>('orderRefundGet', ordersSn)
  // The final fallback turns a null request into undefined, leaving callers a single empty value
  // to test for.
  return ifAccepted(reply)?.memberOrdersRefundVO ?? undefined
}

/** Tells whether it was done. */
export async function answerRefund(
  action: 'confirmDealRefundOrder' | 'confirmReciveBuyerReject',
  request: RefundRequest,
  ticket: SaveTicket,
): Promise<boolean> {
  const path = `${PATH}/${action}.ac`
  // The answer is checked after changing has finished, so a refused request has marked the orders
  // stale too.
  const reply = await changing(diraServices.post<Envelope>(path, request, { ticket }))
  accepted(reply)
  // Reached only if accepted has not thrown; no path here returns false.
  return true
}

export const updateWithDeliveryPrice = (change: PriceChange) =>
  changing(diraServices.post<Envelope>(`${PATH}/updateWithDeliveryPrice.ac`, change))

/** Tells what went wrong, if anything. */
export async function saveBusinessRemark(id: number, businessRemark: string) {
  // Problems come back as text and success as undefined. This write does not go through changing,
  // so it marks no list stale.
  const failure = '保存备注失败，请重试！'
  try {
    const path = `${PATH}/updateOrderBusinessRemark.ac`
    const reply = await diraServices.post<Envelope>(
      path,
      { businessRemark, id },
      { ignoreError: true },
    )
    // The server's own words come first, and the general message steps in when they are empty.
    return reply.statusCode === StatusCode.success ? undefined : reply.content || failure
  } catch (error) {
    // Only failures of the request become a message. Other errors are thrown on, so a mistake in
    // the code is not shown as a failed save.
    if (!isRequestFailure(error)) throw error
    return failure
  }
}

export const ship = (ordersSn: string, shipping: Shipping, ticket: SaveTicket) =>
  changing(post('shipping', ordersSn, shipping, { ticket }))
