import {
  accepted,
  diraServices,
  type Envelope,
  HttpActionConstant,
  pageOf,
  type RequestOptions,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { markStale } from '@/foundation/platform'
import {
  type Eshop,
  type EshopArea,
  type EshopConsignee,
  EshopDelivery,
  type EshopOrder,
  type EshopOrderLine,
  type EshopOrderRow,
  type EshopRecord,
  type EshopRow,
  type EshopShipment,
  type GoodsMap,
  NO_SENDER,
  type NumberedDelivery,
} from './types'

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** A linked shop was saved or deleted. */
    eshops: undefined
    /** Marketplace orders have changed. Those ticked in the list may stay so after some changes. */
    eshopOrders: { keepsTicks: boolean } | undefined
  }
}

// The marketplace service has a server of its own.
const addressOf = (path: string) => `${ServerConfig.esServer}/admin/ecommerce/${path}.ac`

const postForm = <Reply>(path: string, form?: object, options?: RequestOptions) =>
  diraServices.fullPathPostEncode<Reply>(addressOf(path), form, options)

const postJson = <Reply>(path: string, body?: object, options?: RequestOptions) =>
  diraServices.fullPathHttpPost<Reply>(addressOf(path), body, options)

/** Also a request whose answer was lost may have changed them. */
async function changing<Reply>(request: Promise<Reply>, keepsTicks = false): Promise<Reply> {
  try {
    return await request
  } finally {
    markStale('eshopOrders', { keepsTicks })
  }
}

// Shops

export const NEW_SHOP: Eshop = {
  ...{ name: '', shopType: '', account: '', accountId: '', storehouseId: '' },
  ...{ deliveryCompanyId: '', inUse: 1, isAutoTrans: 0, synCustomerRemark: 0, synSallerRemark: 0 },
}

const toShop = (sent?: Sent<EshopRecord> | null): EshopRecord => ({
  eshopVO: filled(NEW_SHOP, sent?.eshopVO),
  eshopSendAddressVO: filled(NO_SENDER, sent?.eshopSendAddressVO),
})

const BLANK_ROW: EshopRow = { id: 0, name: '', shopType: '', account: '', inUse: 1 }

export async function getEshopPage(page: number) {
  const reply = await postForm<RowsPage<Sent<EshopRow>>>('eshop/eshopListJSON', { page })
  return pageOf(unlessRefused(reply), (row) => filled(BLANK_ROW, row))
}

export async function getAllEshops() {
  const reply = await postForm<Sent<Pick<EshopRow, 'id' | 'name'>>[] | null>(
    'eshop/allEshopListJSON',
  )
  const rows = reply && unlessRefused(reply)
  return Array.isArray(rows) ? rows.map((row) => filled(BLANK_ROW, row)) : []
}

export async function getEshop(id: number) {
  const params = { id }
  const reply = await postForm<Envelope<Sent<EshopRecord>>>('eshop/eshopGet', {}, { params })
  return toShop(accepted(reply))
}

type Uniqueness = { isValid?: boolean }

/** A shop's own name is no other's, so the check names the shop. */
export async function isFreeName(newName: string, eshopId: number | '') {
  const params = { eshopId, newName }
  return !!(await postForm<Uniqueness>('eshop/eshopIsUnique', {}, { params })).isValid
}

export async function isFreeAccount(account: string, eshopId: number | '') {
  const params = { account, eshopId }
  return !!(await postForm<Uniqueness>('eshop/accountIsUnique', {}, { params })).isValid
}

/** The form's switches travel along. */
export async function saveEshop({ eshopVO, eshopSendAddressVO }: EshopRecord, ticket: SaveTicket) {
  const switches = {
    inUseing: !!eshopVO.inUse,
    isAutoTransing: !!eshopVO.isAutoTrans,
    buyerMessage: !!eshopVO.synCustomerRemark,
    sellerMessage: !!eshopVO.synSallerRemark,
  }
  const body = { eshopVO: { ...eshopVO, ...switches }, eshopSendAddressVO }
  try {
    type Reply = Envelope<Sent<EshopRecord>>
    return toShop(accepted(await postJson<Reply>('eshop/eshopSaveOrUpdate', body, { ticket })))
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
  ...{ id: 0, thirdGoodsId: '', thirdGoodsSkuid: '', goodsName: '', skuProperties: '' },
  ...{ picPath: '', quantity: 0, price: 0 },
}

const toLine = (sent: Sent<EshopOrderLine>) => filled(BLANK_LINE, sent)

const BLANK_ORDER: EshopOrderRow = {
  ...{ id: 0, orderSn: '', thirdOrderSn: '', eshopName: '', shopType: '', status: '' },
  ...{ payTime: 0, totalAmount: 0, isSend: 0, isPrintExpress: 0, isTransToWholesaleOrder: 0 },
  ...{ thirdOrderRefundCount: 0, consignee: '', consigneeCellphone: '', consigneeProvince: '' },
  ...{ consigneeCity: '', consigneeDistrict: '', consigneeAddress: '', sender: '' },
  ...{ sendAddress: '', sendTelphone: '', remark: '', deliveryId: '', deliverySn: '' },
  deliveryType: EshopDelivery.byCompany,
  eshopOrderDtList: [],
}

function toRow(sent: Sent<EshopOrderRow>): EshopOrderRow {
  const row = filled(BLANK_ORDER, sent)
  return { ...row, eshopOrderDtList: row.eshopOrderDtList.map(toLine) }
}

export async function getEshopOrders(query: object) {
  const form = { includeDt: 1, ...query }
  const reply = await postForm<RowsPage<Sent<EshopOrderRow>>>('order/eshopOrderListJSON', form)
  return pageOf(unlessRefused(reply), toRow)
}

const actOn = (action: string, id: number, options?: RequestOptions) =>
  postForm<Envelope>(`order/${action}`, {}, { ...options, params: { id, ...options?.params } })

export const transToWholesaleOrder = (id: number, ticket: SaveTicket) =>
  changing(actOn('transToWholesaleOrder', id, { ticket })).finally(() => markStale('documents'))

export const sendEshopOrder = (id: number, ticket: SaveTicket) =>
  changing(actOn('sendEshopOrder', id, { ticket }))

export const deleteEshopOrder = async (id: number) =>
  accepted(await changing(actOn('eshopOrderDelete', id)))

export const deleteEshopOrders = async (ids: number[]) =>
  accepted(await changing(postJson<Envelope>('order/eshopOrderDeleteBatch', ids)))

export async function shipEshopOrder(shipment: EshopShipment, ticket: SaveTicket) {
  const path = 'order/sendEshopOrderAndSynDelivery'
  accepted(await changing(postJson<Envelope>(path, shipment, { ticket })))
}

export const numberDeliveries = async (deliveries: NumberedDelivery[]) =>
  accepted(await changing(postJson<Envelope>('order/updateDeliveryInfo', deliveries), true))

/** Marks orders as printed, one after the other. The first that fails ends it without a word. */
export async function markPrinted(ids: string[]): Promise<void> {
  const quiet = { params: { isPrint: 1 }, ignoreError: true }
  const marking = async () => {
    for (const id of ids) accepted(await actOn('updatePrintFlag', Number(id), quiet))
  }
  await changing(marking(), true).catch(() => undefined)
}

const BLANK_HEADER: EshopOrder['eshopOrderVO'] = {
  ...{ id: 0, orderSn: '', thirdOrderSn: '', eshopId: '', eshopName: '', status: '', payTime: 0 },
  ...{ totalAmount: 0, isSend: 0, isTransToWholesaleOrder: 0, storehouseId: '', accountId: '' },
  remark: '',
}

const toConsignee = (orderId: number, sent?: Sent<EshopConsignee> | null) =>
  filled<EshopConsignee>(
    {
      ...{ orderId, consignee: '', cellphone: '', province: '', city: '', district: '' },
      address: '',
    },
    sent,
  )

export async function getEshopOrder(id: number): Promise<EshopOrder> {
  const reply = await postForm<Envelope<Sent<EshopOrder> | null>>(
    'order/eshopOrderGet',
    {},
    { params: { id } },
  )
  const sent = accepted(reply)
  const delivery = {
    deliveryType: EshopDelivery.byCompany,
    deliveryId: '',
    deliverySn: '',
  } as const
  return {
    ...sent,
    eshopOrderVO: filled(BLANK_HEADER, sent?.eshopOrderVO),
    eshopOrderDeliveryVO: filled<EshopOrder['eshopOrderDeliveryVO']>(
      delivery,
      sent?.eshopOrderDeliveryVO,
    ),
    eshopOrderConsigneeVO: toConsignee(id, sent?.eshopOrderConsigneeVO),
    eshopOrderDtVOList: (sent?.eshopOrderDtVOList ?? []).map(toLine),
  }
}

type SaleData = Pick<EshopOrder, 'eshopOrderVO' | 'eshopOrderDeliveryVO'>

/** The order can no longer be changed. */
const UNCHANGEABLE = 2

export async function saveOrderSale({ eshopOrderVO, eshopOrderDeliveryVO }: SaleData) {
  const body = { eshopOrderDeliveryVO, eshopOrderVO }
  const reply = await changing(postJson<Envelope>('order/saveOrderSale', body))
  accepted(reply.statusCode === UNCHANGEABLE ? { ...reply, content: '无法保存修改' } : reply)
}

/** The areas that were chosen travel along. */
export async function updateConsignee(consignee: EshopConsignee, areas: object) {
  const body = { ...consignee, ...areas }
  type Reply = Envelope<Sent<EshopConsignee> | null>
  const reply = await changing(postJson<Reply>('order/updateConsignee', body))
  return toConsignee(consignee.orderId, accepted(reply))
}

export async function getEshopAreas(): Promise<EshopArea[]> {
  const { esServer } = ServerConfig
  const reply = await diraServices.httpCacheGet.getByServer<Envelope<EshopArea[] | null>>(
    esServer,
    HttpActionConstant.ALLECOMMERCEDELIVERY,
  )
  return accepted(reply) ?? []
}

/** Says for good which of the company's goods a marketplace's goods stand for. */
export async function saveGoodsMap(map: GoodsMap) {
  accepted(await changing(postJson<Envelope<GoodsMap>>('good/saveGoodsMap', map)))
}
