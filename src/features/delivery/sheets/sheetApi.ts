/*
 * Reads from the back end what a delivery sheet needs: the destinations of several orders, one
 * sale's client and delivery, the printable column names, and the delivery companies page by page.
 * Each function sends one request, checks the reply and hands on plain rows or fields.
 * `getCompanyListPage` alone does not pass `quiet`.
 */
import type { Delivery, DeliveryCompany } from '@/domain/documents/delivery/types'
import type { PrintField } from '@/domain/printing/types'
import { OrderType } from '@/foundation/core/constants/orderType'
import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  RequestError,
  type RowsPage,
  unlessRefused,
} from '@/foundation/core/http'
import { withId } from '@/foundation/core/http/identified'
import { filled } from '@/foundation/core/http/sent'
import { parseJson } from '@/foundation/core/text/texts'
import type { Destination } from '../expressTypes'

/** Printing has its own words for a failure. */
const quiet = { ignoreError: true }

export async function getOrdersDestination(ordersns: string[]): Promise<Destination[]> {
  const reply = await diraServices.postEncode<Envelope<Destination[]>>(
    '/admin/inner/sale/getOrdersDestination.ac',
    { ordersns },
    quiet,
  )
  // Where `accepted` yields nothing, the caller still gets an empty list to walk through.
  return (accepted(reply) ?? []).map((row) => filled<Destination>({}, row))
}

interface ShippedSale {
  order: { clientId?: number; clientName?: string; remark?: string }
  orderDelivery: Partial<Delivery>
}

export async function getShippedSale(ordersSn: string): Promise<ShippedSale> {
  const reply = await diraServices.post<ShippedSale>(
    '/admin/inner/sale/wholesaleOrdersGet.ac',
    undefined,
    { ...quiet, params: { ordersSn } },
  )
  // This reply is typed as the bare sale without an `Envelope`, so a missing `order` is what marks
  // a refusal. The error is built here by hand, with the body attached for whoever catches it.
  if (!reply.order) throw new RequestError('refused', { status: 200, body: reply })
  return {
    order: filled<ShippedSale['order']>({}, reply.order),
    orderDelivery: filled<Partial<Delivery>>({}, reply.orderDelivery),
  }
}

/** The names of what a sheet can print beside the addresses. */
export async function getSheetColumns(): Promise<string[]> {
  const reply = await diraServices.httpCacheGet.get<Envelope<string>>(
    '/admin/system/printTemplate/getMobilePrintConfig.ac',
    { ...quiet, params: { templateKey: `mobilePrintTemplate.${OrderType.logisticsOrder}` } },
  )
  // The columns arrive as JSON text inside `object`, so they are parsed once more. Anything but an
  // array gives no names.
  const columns = parseJson(unlessRefused(reply).object)
  return Array.isArray(columns) ? columns.map(({ name }: PrintField) => name) : []
}

export async function getCompanyListPage(page: number) {
  const path = '/admin/inner/delivery/deliveryCompanyListJSON.ac'
  const reply = await diraServices.postEncode<RowsPage<DeliveryCompany>>(path, { page })
  return pageOf(unlessRefused(reply), withId)
}
