/*
 * Fetches stock documents for printing and turns each into a layout function, to be called later
 * with the paper's context. The loaders post the document's number, check that an order came back
 * and close over the reply, so one loaded document can be laid out again without another request.
 * The samples follow the same path with made-up orders or, for store-out, a fetched one.
 */
import { setting } from '@/domain/company/settings'
import { getPreviewSample } from '@/domain/printing/api'
import type { LayOut } from '@/domain/printing/layout/receipt'
import { diraServices, RequestError } from '@/foundation/core/http'
import { sampleStoreOrder, sampleTransfer } from './samples'
import { type PrintableStoreOrder, STORE_PAPERS, storeOrderPrintData } from './storeOrder'
import { type PrintableTransfer, transferOrderPrintData } from './transferOrder'

const post = <Document>(action: string, params: object) =>
  diraServices.post<Document>(`/admin/inner/storehouse/${action}.ac`, undefined, {
    ignoreError: true,
    params,
  })

/**
 * The layouts accept a missing `order` and would print a paper without header facts, so an empty
 * reply has to be turned into an error here, before a layout exists.
 */
function withOrder<Reply extends { order?: unknown }>(reply: Reply): Reply {
  if (reply.order) return reply
  throw new RequestError('refused', { status: 200, body: reply })
}

export async function loadTransfer(orderNo: string): Promise<LayOut> {
  const action = 'storeTransferOrder/storeTransferOrderGetForMobilePrint'
  const transfer = withOrder(await post<PrintableTransfer>(action, { orderNo }))
  return (context) => transferOrderPrintData(context, transfer)
}

export const transferSample: LayOut = (context) =>
  transferOrderPrintData(context, sampleTransfer(context.now))

export async function loadStoreIn(ordersSn: string): Promise<LayOut> {
  const action = 'win/storeInOrdersGetForMobilePrint'
  const order = withOrder(await post<PrintableStoreOrder>(action, { ordersSn }))
  return (context) => storeOrderPrintData(context, STORE_PAPERS.storeIn, order)
}

export const storeInSample: LayOut = (context) => {
  const numbers = { inSn: 'RK202401010001', orderSn: 'CG202401010001' }
  const order = sampleStoreOrder({
    ...numbers,
    supplierName: '示例供应商',
    businessTime: context.now,
  })
  return storeOrderPrintData(context, STORE_PAPERS.storeIn, order)
}

/**
 * The setting is read each time the paper is laid out, not when the order is loaded. The other
 * store papers here leave this argument out and so print no prices.
 */
const storeOutOf =
  (order: PrintableStoreOrder): LayOut =>
  (context) =>
    storeOrderPrintData(context, STORE_PAPERS.storeOut, order, setting('showStoreOutPrice'))

export async function loadStoreOut(ordersSn: string) {
  const action = 'wout/storeOutOrdersGetForMobilePrint'
  return storeOutOf(withOrder(await post<PrintableStoreOrder>(action, { ordersSn })))
}

export const loadStoreOutSample = async () => storeOutOf(await getPreviewSample('storeOutOrder'))

/**
 * The sample's lines carry prices, but without the last argument `mayShowPrices` stays false and
 * their columns are dropped.
 */
export const pendingOutSample: LayOut = (context) => {
  const numbers = { woutSn: 'DCK202401010001', orderSn: 'XS202401010001' }
  const order = sampleStoreOrder({ ...numbers, clientName: '示例客户', businessTime: context.now })
  return storeOrderPrintData(context, STORE_PAPERS.pendingOut, order)
}
