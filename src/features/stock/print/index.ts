import { setting } from '@/domain/company/settings'
import { getPreviewSample } from '@/domain/printing/api'
import type { LayOut } from '@/domain/printing/layout/receipt'
import { diraServices, type Envelope, RequestError } from '@/foundation/core/http'
import { sampleStoreOrder, sampleTransfer } from './samples'
import { type PrintableStoreOrder, STORE_PAPERS, storeOrderPrintData } from './storeOrder'
import { type PrintableTransfer, transferOrderPrintData } from './transferOrder'

async function read<Document extends { order: object }>(action: string, params: object) {
  const path = `/admin/inner/storehouse/${action}.ac`
  const options = { ignoreError: true, params }
  const reply = await diraServices.post<Document | Envelope>(path, undefined, options)
  if ('order' in reply && reply.order) return reply
  throw new RequestError('refused', { status: 200, body: reply })
}

export async function loadTransfer(orderNo: string): Promise<LayOut> {
  const action = 'storeTransferOrder/storeTransferOrderGetForMobilePrint'
  const transfer = await read<PrintableTransfer>(action, { orderNo })
  return (context) => transferOrderPrintData(context, transfer)
}

export const transferSample: LayOut = (context) =>
  transferOrderPrintData(context, sampleTransfer(context.now))

export async function loadStoreIn(ordersSn: string): Promise<LayOut> {
  const order = await read<PrintableStoreOrder>('win/storeInOrdersGetForMobilePrint', { ordersSn })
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

const storeOutOf =
  (order: PrintableStoreOrder): LayOut =>
  (context) =>
    storeOrderPrintData(context, STORE_PAPERS.storeOut, order, setting('showStoreOutPrice'))

export const loadStoreOut = async (ordersSn: string) =>
  storeOutOf(await read<PrintableStoreOrder>('wout/storeOutOrdersGetForMobilePrint', { ordersSn }))

export const loadStoreOutSample = async () => storeOutOf(await getPreviewSample('storeOutOrder'))

export const pendingOutSample: LayOut = (context) => {
  const numbers = { woutSn: 'DCK202401010001', orderSn: 'XS202401010001' }
  const order = sampleStoreOrder({ ...numbers, clientName: '示例客户', businessTime: context.now })
  return storeOrderPrintData(context, STORE_PAPERS.pendingOut, order)
}
