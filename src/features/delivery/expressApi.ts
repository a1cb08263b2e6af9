/*
 * Exchanges express orders, carriers and remarks with the back end and brings the replies into the
 * form that the screens work with. The rows of both list requests pass through `toOrder`, which
 * fills gaps and adds the names of the area. Saves hand the reply to `accepted`, while deletions
 * turn its status into a boolean that the caller has to look at. Saving or deleting an express
 * order also marks the documents as stale.
 */
import { getAllDeliveryCompanies } from '@/domain/documents/delivery/api'
import { DeliveryServiceType, type ExpressCompany } from '@/domain/documents/delivery/types'
import { getObject } from '@/foundation/core/collections/collections'
import {
  accepted,
  diraServices,
  type Envelope,
  ifAccepted,
  listOf,
  type RequestOptions,
  type SaveTicket,
  StatusCode,
  unlessFailed,
  unlessRefused,
} from '@/foundation/core/http'
import { isStored } from '@/foundation/core/http/identified'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { getAreaByCode } from '@/foundation/core/places/areas'
import { markStale } from '@/foundation/platform'
import {
  BUSINESS_STATUS,
  type ExpressOrder,
  type LinkedOrder,
  type OrderRemark,
  type References,
  REMARK_TYPE,
} from './expressTypes'
import { areaIdsOf, NO_RECIPIENT } from './rules/expressOrders'
import { getAllSenders } from './senderApi'

/**
 * `action` is the last part of the path without its ending. Where the values travel in the
 * address, the body is undefined and they go into `options.params`.
 */
const post = <Reply>(action: string, body?: object, options?: RequestOptions) =>
  diraServices.post<Reply>(`/admin/inner/express/${action}.ac`, body, options)

/**
 * Shared by each new waybill, so it must be copied before editing, as the editor does with a
 * spread.
 */
export const NEW_WAYBILL: ExpressOrder = {
  ...NO_RECIPIENT,
  orderSn: '',
  deliveryType: DeliveryServiceType.cainiao,
  businessSn: '',
  businessStatus: BUSINESS_STATUS.valid,
  deliverySn: '',
  remark: '',
}

async function toOrder(sent: Sent<ExpressOrder>): Promise<LinkedOrder> {
  const order = filled<ExpressOrder>({ deliverySn: '' }, sent)
  // The area names are joined without a separator, so 浙江省 and 杭州市 become 浙江省杭州市.
  return { ...order, baseAddress: (await getAreaByCode(areaIdsOf(order))).join('') }
}

/**
 * The defaults are filled in before the filter, so `isStored` sees an id of 0 where none was sent.
 */
async function getCarriers() {
  const path = '/admin/inner/delivery/eshopLogisticsCompanyListJSON.ac'
  return listOf(await diraServices.post<ExpressCompany[]>(path))
    .map((sent) => filled<ExpressCompany>({ id: 0, name: '' }, sent))
    .filter(isStored)
}

/**
 * A missing, null or zero id gives undefined without a request. Otherwise the whole list is
 * fetched and searched.
 */
export const findCarrier = async (id?: number | null) =>
  id ? getObject(await getCarriers(), 'id', id) : undefined

/** What only puts names to an express order. */
export async function getReferences(): Promise<References> {
  // The three requests run side by side, each with its own `unlessFailed`, so that one failure
  // does not take the other names away. The list screen looks for a missing part and loads again.
  const [companies, senders, carriers] = await Promise.all([
    unlessFailed(getAllDeliveryCompanies()),
    unlessFailed(getAllSenders()),
    unlessFailed(getCarriers()),
  ])
  return { companies, senders, carriers }
}

/**
 * Whatever object the reply holds counts as use; null or none gives false.
 */
export const hasUsedWaybills = async () =>
  !!unlessRefused(await post<Envelope<unknown>>('getExpressOrderOnline')).object

/** The query travels in the address. */
export async function getExpressOrders(params: object, options?: RequestOptions) {
  type Reply = { rows: ExpressOrder[]; total: number; records: number }
  const reply = await post<Reply>('getExpressOrderListJSON', undefined, { ...options, params })
  const { rows, total, records } = unlessRefused(reply)
  // `Promise.all` keeps the rows in the order sent, however long each area lookup takes. Missing
  // rows become an empty list and a missing total 0, but `records` is passed on as it came.
  return { rows: await Promise.all((rows ?? []).map(toOrder)), total: total ?? 0, records }
}

/** The express order as it is stored now: a colleague may have changed it since it was opened. */
export async function readOrderAgain(opened: LinkedOrder): Promise<LinkedOrder> {
  const { rows } = await getExpressOrders({ orderSns: opened.orderSn })
  // The search goes by number and the match by id. Stored fields win over the opened ones, and
  // fields that the reply lacks stay. Without a match the result is a plain copy of the opened
  // order.
  return { ...opened, ...rows.find(({ id }) => id === opened.id) }
}

/** The parcels of an order of the micro-shop. */
export async function getExpressOrdersOfShopOrder(memberOrdersSn: string): Promise<LinkedOrder[]> {
  // The shop order's number goes into the address, while the status goes into the encoded body and
  // limits the result to valid documents.
  const path = '/admin/inner/express/getExpressOrderListJSON.ac'
  type Reply = { rows: ExpressOrder[] }
  const reply = await diraServices.postEncode<Reply>(`${path}?memberOrdersSn=${memberOrdersSn}`, {
    businessStatus: BUSINESS_STATUS.valid,
  })
  return Promise.all((unlessRefused(reply).rows ?? []).map(toOrder))
}

/** A document's delivery follows its express order, also when the answer is lost. */
async function changing<Reply>(request: Promise<Reply>): Promise<Reply> {
  try {
    return await request
  } finally {
    // This runs after a thrown request too, and leaves the result or the error as it was.
    markStale('documents')
  }
}

/** A refusal is told by `failure` where that is given, and otherwise in the back end's words. */
export async function saveExpressOrder(
  order: Partial<LinkedOrder>,
  { isSubscribe, failure }: { isSubscribe: boolean; failure?: string },
  ticket: SaveTicket,
) {
  const options = { params: { isSubscribe }, ticket }
  const reply = await changing(post<Envelope<unknown>>('saveExpressOrder', order, options))
  // `content` is replaced before `accepted` reads it. Without `failure` the back end's own words
  // stay, and the editor compares them to recognise a missing authorisation.
  accepted({ ...reply, content: failure ?? reply.content })
}

export async function deleteExpressOrder(id: number): Promise<boolean> {
  const reply = await changing(post<Envelope>('deleteExpressOrder', undefined, { params: { id } }))
  // Any status other than success becomes false, so the caller has to tell the user.
  return reply.statusCode === StatusCode.success
}

export async function getAllfastRemark(): Promise<OrderRemark[]> {
  const reply = await diraServices.postEncode<Envelope<OrderRemark[]>>(
    '/admin/inner/express/allFastExpressOrderRemarks.ac',
    { type: REMARK_TYPE.quick },
  )
  // A reply whose object is not an array counts as having no remarks.
  const remarks = Array.isArray(reply.object) ? reply.object : []
  return remarks.map((remark) => filled<OrderRemark>({ type: REMARK_TYPE.quick }, remark))
}

/** Nothing when none has been saved for the type. */
export async function getRemarkSettingDetail(type: number): Promise<OrderRemark | undefined> {
  const params = { type }
  const saved = ifAccepted(
    await post<Envelope<OrderRemark>>('getExpressOrderRemark', undefined, { params }),
  )
  // A record without `config` is treated like none at all. The type asked for fills in when the
  // record brings none.
  return saved?.config ? filled<OrderRemark>({ type }, saved) : undefined
}

export async function saveRemark(remark: OrderRemark, failure: string, ticket: SaveTicket) {
  const reply = await post<Envelope<OrderRemark>>('saveExpressOrderRemark', remark, { ticket })
  // Here `failure` replaces the back end's words in each case, unlike in `saveExpressOrder`.
  accepted({ ...reply, content: failure })
}

export async function deleteRemark(id: number | undefined): Promise<boolean> {
  const reply = await post<Envelope>('deleteExpressOrderRemark', undefined, { params: { id } })
  return reply.statusCode === StatusCode.success
}
