/*
 * Loads one saved sale or return and hands back a function that lays it out once a print context
 * is given. The requests are finished before that function exists, so the same loaded order can be
 * laid out repeatedly without asking the server again. The sample goes through the same layout,
 * but its order is built at layout time because it takes its business time from the context.
 */
import { OrderType } from '@/foundation/core/constants/orderType'
import { diraServices, RequestError } from '@/foundation/core/http'
import { getOrderSerialNos, SERIAL_FROM_TYPE } from '@/domain/lines/serialNoApi'
import type { LayOut } from '@/domain/printing/layout/receipt'
import { type PrintedOrderReply, toPrintableOrder } from './printableOrder'
import { saleOrderPrintData } from './saleOrder'
import { sampleOrder } from './sampleOrder'

export async function wholesaleOrdersGetForMobilePrint(
  ordersSn: string,
): Promise<PrintedOrderReply> {
  const reply = await diraServices.post<PrintedOrderReply>(
    '/admin/inner/sale/wholesaleOrdersGetForMobilePrint.ac',
    undefined,
    { ignoreError: true, params: { ordersSn, enableColumns: '' } },
  )
  const { order } = reply
  // Callers can rely on an order being there: a reply without one is thrown as a refusal that
  // carries the whole reply.
  if (order) return { ...reply, order }
  throw new RequestError('refused', { status: 200, body: reply })
}

export async function loadDocument(ordersSn: string, orderType: number): Promise<LayOut> {
  const reply = await wholesaleOrdersGetForMobilePrint(ordersSn)
  const from = orderType === OrderType.saleOrder ? 'FROMSALEORDER' : 'FROMSALERETURN'
  // Serial numbers need a second request, made only when some line has them enabled. Missing lines
  // count as none.
  const serialNos = reply.orderGood?.some(({ serialnoEnable }) => serialnoEnable)
    ? await getOrderSerialNos(ordersSn, SERIAL_FROM_TYPE[from])
    : []
  const order = toPrintableOrder(reply, orderType, serialNos)
  return (context) => saleOrderPrintData(context, order)
}

export function loadSample(orderType: number): LayOut {
  return (context) => saleOrderPrintData(context, sampleOrder(orderType, context.now))
}
