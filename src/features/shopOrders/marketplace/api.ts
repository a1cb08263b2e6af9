/*
 * Talks to the marketplace server about linked shops, their orders, consignees and goods, and
 * fills the gaps in what comes back so that forms and lists can rely on their fields. Requests are
 * built by postForm or postJson, except for the cached list of areas. Order changes run through
 * changing and shop changes through their own finally, so the lists hear of them after failures
 * too. Replies are mostly checked here with accepted or unlessRefused, but transToWholesaleOrder
 * and sendEshopOrder return the envelope as it came, and their callers must look at its status.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  type FormFields,
  HttpActionConstant,
  listOf,
  pageOf,
  RequestError,
  type RequestOptions,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { withIds } from '@/foundation/core/http/identified'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { isOn } from '@/foundation/core/numbers/flags'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { markStale } from '@/foundation/platform'
import {
  type Eshop,
  type EshopArea,
  type EshopConsignee,
  EshopDelivery,
  type EshopOrder,
  type EshopOrderDelivery,
  type EshopOrderHeader,
  type EshopOrderLine,
  type EshopOrderRow,
  type EshopRecord,
  type EshopRow,
  type EshopSender,
  type EshopShipment,
  type GoodsMap,
  type NumberedDelivery,
} from './types'

// The marketplace service has a server of its own.
const addressOf = (path: string) => `${ServerConfig.esServer}/admin/ecommerce/${path}.ac`

/**
 * getEshop, getEshopOrder and actOn send their id in options.params and leave the form empty.
 */
const postForm = <Reply>(path: string, form: FormFields = {}, options?: RequestOptions) =>
  diraServices.fullPathPostEncode<Reply>(addressOf(path), form, options)

const postJson = <Reply>(path: string, body?: object, options?: RequestOptions) =>
  diraServices.fullPathHttpPost<Reply>(addressOf(path), body, options)

/** Also a request whose answer was lost may have changed them. */
async function changing<Reply>(request: Promise<Reply>, keepsTicks = false): Promise<Reply> {
  // The finally block runs before the caller gets the reply or the error and swallows neither. The
  // callers apply accepted only afterwards, so a refused change marks the orders stale as well.
  try {
    return await request
  } finally {
    markStale('eshopOrders', { keepsTicks })
  }
}

// Shops

const BLANK_SHOP: Eshop = {
  name: '',
  shopType: '',
  accountId: '',
  storehouseId: '',
  deliveryCompanyId: '',
}

/**
 * A new shop starts in use, with its other switches off. This is one shared object, so a change
 * made to it directly would show up in the next new shop.
 */
export const NEW_SHOP: Eshop = {
  ...BLANK_SHOP,
  account: '',
  inUse: 1,
  isAutoTrans: 0,
  synCustomerRemark: 0,
  synSallerRemark: 0,
}

const BLANK_ROW: EshopRow = { name: '', shopType: '', account: '' }

export async function getEshopPage(page: number) {
  const reply = await postForm<RowsPage<EshopRow>>('eshop/eshopListJSON', { page })
  // Each row is laid over BLANK_ROW, so a name or account that was not sent does not leave a hole
  // in the list.
  return pageOf(unlessRefused(reply), (row) => filled(BLANK_ROW, row))
}

/** The shops that orders can be sought by. */
export async function getAllEshops() {
  return withIds(listOf(await postForm<EshopRow[]>('eshop/allEshopListJSON')))
}

export async function getEshop(id: number): Promise<EshopRecord> {
  const params = { id }
  const reply = await postForm<Envelope<EshopRecord>>('eshop/eshopGet', {}, { params })
  const sent = accepted(reply)
  // Both halves are filled even when the reply lacks them, so the form always has two objects to
  // bind to. The id asked for is the default for the shop's own.
  return {
    eshopVO: filled<Eshop>({ ...BLANK_SHOP, id }, sent?.eshopVO),
    eshopSendAddressVO: filled<EshopSender>({}, sent?.eshopSendAddressVO),
  }
}

type Uniqueness = { isValid: boolean }

/** A shop's own name is no other's, so the check names the shop. */
export async function isFreeName(newName: string, eshopId: number | '') {
  const params = { eshopId, newName }
  // Only an explicit false means taken. A reply without isValid counts as free.
  return (await postForm<Uniqueness>('eshop/eshopIsUnique', {}, { params })).isValid !== false
}

export async function isFreeAccount(account: string, eshopId: number | '') {
  const params = { account, eshopId }
  return (await postForm<Uniqueness>('eshop/accountIsUnique', {}, { params })).isValid !== false
}

/** The form's switches travel along. Answers what is stored now. */
export async function saveEshop(
  { eshopVO, eshopSendAddressVO }: EshopRecord,
  ticket: SaveTicket,
): Promise<EshopRecord> {
  const switches = {
    inUseing: isOn(eshopVO.inUse),
    isAutoTransing: isOn(eshopVO.isAutoTrans),
    buyerMessage: isOn(eshopVO.synCustomerRemark),
    sellerMessage: isOn(eshopVO.synSallerRemark),
  }
  // The booleans go in beside the stored flags under names of their own: inUse stays as it is and
  // inUseing is derived from it.
  const body = { eshopVO: { ...eshopVO, ...switches }, eshopSendAddressVO }
  try {
    type Reply = Envelope<EshopRecord>
    const sent = accepted(await postJson<Reply>('eshop/eshopSaveOrUpdate', body, { ticket }))
    // What was sent is the base, so fields that the reply leaves out keep the form's values and
    // the answer can replace the form.
    return {
      eshopVO: filled(eshopVO, sent?.eshopVO),
      eshopSendAddressVO: filled(eshopSendAddressVO, sent?.eshopSendAddressVO),
    }
  } finally {
    markStale('eshops')
  }
}

export async function deleteEshop(id: number) {
  try {
    accepted(await postJson<Envelope>('eshop/eshopDelete', undefined, { params: { id } }))
  } finally {
    markStale('eshops')
  }
}

// Orders

const BLANK_LINE: EshopOrderLine = {
  thirdGoodsId: '',
  thirdGoodsSkuid: '',
  goodsName: '',
  skuProperties: '',
  picPath: '',
}

/** A text, even one of digits alone that came as a number. */
const toText = (sent?: string | null) => (sent == null ? undefined : String(sent))

/**
 * The text is set after the spread, so it wins: a thirdGoodsId of 123 ends up as '123'. null
 * becomes undefined, like an id that was not sent.
 */
const toLine = (sent: Sent<EshopOrderLine>) =>
  filled(BLANK_LINE, { ...sent, thirdGoodsId: toText(sent.thirdGoodsId) })

/**
 * The lines are left out because toRow builds them itself. An order without a delivery type counts
 * as sent by company.
 */
const BLANK_ORDER: Omit<EshopOrderRow, 'eshopOrderDtList'> = {
  orderSn: '',
  thirdOrderSn: '',
  eshopName: '',
  shopType: '',
  status: '',
  remark: '',
  consignee: '',
  consigneeCellphone: '',
  consigneeProvince: '',
  consigneeCity: '',
  consigneeDistrict: '',
  consigneeAddress: '',
  sender: '',
  sendAddress: '',
  sendTelphone: '',
  deliveryType: EshopDelivery.byCompany,
  deliveryId: '',
  deliverySn: '',
}

/**
 * The lines are taken out first, so filled sees only the order's own fields. A missing list
 * becomes an empty one, which callers can loop over without a check.
 */
const toRow = ({ eshopOrderDtList, ...sent }: Sent<EshopOrderRow>): EshopOrderRow => ({
  ...filled(BLANK_ORDER, { ...sent, deliverySn: toText(sent.deliverySn) }),
  eshopOrderDtList: (eshopOrderDtList ?? []).map(toLine),
})

export async function getEshopOrders(query: FormFields) {
  // The query is spread last, so a caller can still override includeDt.
  const form = { includeDt: 1, ...query }
  const reply = await postForm<RowsPage<EshopOrderRow>>('order/eshopOrderListJSON', form)
  return pageOf(unlessRefused(reply), toRow)
}

/**
 * Further parameters join the id: markPrinted with order 7 sends id 7 and isPrint 1. The envelope
 * comes back unchecked.
 */
const actOn = (action: string, id: number, options?: RequestOptions) =>
  postForm<Envelope>(`order/${action}`, {}, { ...options, params: { id, ...options?.params } })

/**
 * A conversion touches two lists, so documents are marked stale after the orders, whether it
 * succeeded or not. The caller reads the status to word a refusal.
 */
export const transToWholesaleOrder = (id: number, ticket: SaveTicket) =>
  changing(actOn('transToWholesaleOrder', id, { ticket })).finally(() => markStale('documents'))

export const sendEshopOrder = (id: number, ticket: SaveTicket) =>
  changing(actOn('sendEshopOrder', id, { ticket }))

export const deleteEshopOrder = async (id: number) =>
  accepted(await changing(actOn('eshopOrderDelete', id)))

/**
 * The array of ids is the whole body, not a field of an object.
 */
export const deleteEshopOrders = async (ids: number[]) =>
  accepted(await changing(postJson<Envelope>('order/eshopOrderDeleteBatch', ids)))

export async function shipEshopOrder(
  orderId: number,
  { deliveryType, deliveryId = '', deliverySn = '' }: EshopOrderDelivery,
  ticket: SaveTicket,
) {
  const path = 'order/sendEshopOrderAndSynDelivery'
  // Names the four fields one by one, so nothing else that the delivery record holds is sent
  // along.
  const shipment: EshopShipment = { orderId, deliveryType, deliveryId, deliverySn }
  accepted(await changing(postJson<Envelope>(path, shipment, { ticket })))
}

/**
 * Passes keepsTicks, so a list can take in the new numbers without dropping what is ticked.
 */
export const numberDeliveries = async (deliveries: NumberedDelivery[]) =>
  accepted(await changing(postJson<Envelope>('order/updateDeliveryInfo', deliveries), true))

/** Marks orders as printed, one after the other. The first that fails ends it without a word. */
export async function markPrinted(ids: string[]): Promise<void> {
  const quiet = { params: { isPrint: 1 }, ignoreError: true }
  const marking = async () => {
    // accepted throws on a refusal, which ends the loop. With ids 1, 2 and 3 and a refusal at 2,
    // order 1 stays marked and 3 is not sent.
    for (const id of ids) accepted(await actOn('updatePrintFlag', Number(id), quiet))
  }
  // changing wraps the whole loop, so the orders are marked stale once rather than for each id,
  // also when it breaks off midway.
  await changing(marking(), true).catch(() => undefined)
}

export async function getEshopOrder(id: number): Promise<EshopOrder> {
  const params = { id }
  const reply = await postForm<Envelope<EshopOrder>>('order/eshopOrderGet', {}, { params })
  const sent = accepted(reply)
  // Unlike getEshop, which falls back on blanks, an order that did not come is an error: an editor
  // full of defaults could be saved over the real one.
  if (!sent) throw new RequestError('badReply')
  const delivery = sent.eshopOrderDeliveryVO
  return {
    eshopOrderVO: filled<EshopOrderHeader>({ id }, sent.eshopOrderVO),
    eshopOrderDeliveryVO: filled<EshopOrderDelivery>(
      { deliveryType: EshopDelivery.byCompany },
      { ...delivery, deliverySn: toText(delivery?.deliverySn) },
    ),
    eshopOrderConsigneeVO: filled<EshopConsignee>({ orderId: id }, sent.eshopOrderConsigneeVO),
    eshopOrderDtVOList: (sent.eshopOrderDtVOList ?? []).map(toLine),
  }
}

export type SaleData = Pick<EshopOrder, 'eshopOrderVO' | 'eshopOrderDeliveryVO'>

/** The order can no longer be changed. */
const UNCHANGEABLE = 2

export async function saveOrderSale({ eshopOrderVO, eshopOrderDeliveryVO }: SaleData) {
  const body = { eshopOrderDeliveryVO, eshopOrderVO }
  const reply = await changing(postJson<Envelope>('order/saveOrderSale', body))
  // Only the wording is replaced. The status stays, so accepted still treats the reply as a
  // refusal and carries this text to the user.
  accepted(reply.statusCode === UNCHANGEABLE ? { ...reply, content: '无法保存修改' } : reply)
}

/** The areas that were chosen travel along. */
export async function updateConsignee(consignee: EshopConsignee, areas: object) {
  // Where both have a field of the same name, the chosen areas win over the consignee.
  const body = { ...consignee, ...areas }
  const reply = await changing(
    postJson<Envelope<EshopConsignee>>('order/updateConsignee', body),
    true,
  )
  return filled(consignee, accepted(reply))
}

export async function getEshopAreas(): Promise<EshopArea[]> {
  const { esServer } = ServerConfig
  const reply = await diraServices.httpCacheGet.getByServer<Envelope<EshopArea[]>>(
    esServer,
    HttpActionConstant.ALLECOMMERCEDELIVERY,
  )
  // Drops areas that lack an id, a parent or a name, so the result has all three. The test is for
  // truthiness, so a 0 counts as missing too.
  return (accepted(reply) ?? []).flatMap(({ id, pid, areaName, ...area }) =>
    id && pid && areaName ? { ...area, id, pid, areaName } : [],
  )
}

/** Says for good which of the company's goods a marketplace's goods stand for. */
export async function saveGoodsMap(map: GoodsMap) {
  accepted(await changing(postJson<Envelope<GoodsMap>>('good/saveGoodsMap', map), true))
}
