/*
 * Builds the express sheet for a parcel and tells where documents are to be sent. A sheet can be
 * asked for by the number of an express order or of a document; either way it is reduced to one
 * receiver, which the shared grid layout turns into print elements. The requests at the end serve
 * the app, which lays out sheets itself: destinations, the columns it can offer, and the count of
 * printed sheets.
 */
import { DeliveryServiceType } from '@/domain/documents/delivery/types'
import { getLogisticsPrintData, sheetSettingsOf } from '@/domain/printing/parcels/sheetGrid'
import type { Destination } from '@/features/delivery/expressTypes'
import { OrderType } from '@/foundation/core/constants/orderType'
import { sheetElements } from '@/foundation/plugins/printData'
import { readClient } from '../../books/clients'
import { readAsked } from '../../books/documents'
import { numbersAsSeenBy } from '../../clients/records/read'
import { type Call, endpoint, requireRight } from '../../frame/area'
import { IN_LIST } from '../../frame/database'
import { wallClock } from '../../frame/days'
import { ok, refuse } from '../../frame/replies'
import type { Print } from '../../printing/prints'
import { findTemplate } from '../../printing/settings'
import { readDelivery } from '../shipping/deliveries'
import { findExpressOrder, readExpressOrder } from '../shipping/expressOrders'
import { areaOf } from './orders'

/**
 * The print and the request for its columns both read this, so a column added here shows up in
 * both.
 */
const FIELDS = { remark: '备注', date: '日期' }

/** A document goes where its delivery says, or else to its client. */
function destinationOf(call: Call, ordersSn: string): Destination {
  const { db, user } = call
  const document = readAsked(call, ordersSn)
  // Reading the document is not enough: the right to view its kind is asked for too. Kinds other
  // than these two are refused.
  if (document.kind === 'sale') requireRight(user, 'wholesaleOrderView')
  else if (document.kind === 'saleReturn') requireRight(user, 'wholesaleRejectOrderView')
  else refuse('该类型的单据不支持打印')

  const delivery = readDelivery(db, document)
  const client = document.clientId ? readClient(db, document.clientId) : undefined
  // A street or a province alone counts as an address. Area and street are then both taken from
  // the delivery, so that a client's city never ends up with another place's street.
  const hasAddress = delivery.toPoint || delivery.recipientProvincesId
  const area = hasAddress
    ? [delivery.recipientProvincesId, delivery.recipientCityId, delivery.recipientCountyId]
    : [client?.provinceId, client?.cityId, client?.countyId]
  // The client's number is taken as this user may see it, so it can reach the sheet in a hidden
  // form.
  const cellphone = client && numbersAsSeenBy(user, client).cellphone
  // Name and number fall back on the client one by one, unlike the address: a delivery with only a
  // contact keeps it and goes to the client's address.
  return {
    ordersSn,
    remark: document.remark,
    recipientName: delivery.contact || (client?.clientName ?? ''),
    recipientCellphone: delivery.contactNumber || (cellphone ?? ''),
    recipientProvincesId: area[0] ?? null,
    recipientCityId: area[1] ?? null,
    recipientCountyId: area[2] ?? null,
    recipientDetailsAddr: (hasAddress ? delivery.toPoint : client?.address) ?? '',
  }
}

/** The app lays sheets out itself; only cloud printers get them from here. */
export const sheetPrint: Print = {
  orderType: OrderType.logisticsOrder,
  name: '快递单',
  isServerBuilt: false,
  fields: FIELDS,
  layOut(_context, call, { orderSn, orderType }) {
    // The lookup also answers to a document's number, so the found order must bear exactly the
    // number asked for. A document's number goes through destinationOf instead and needs that
    // document's right, not expressOrderPrint.
    const isExpressOrder = findExpressOrder(call.db, orderSn)?.orderSn === orderSn
    if (isExpressOrder) requireRight(call.user, 'expressOrderPrint')
    const to = isExpressOrder ? readExpressOrder(call, orderSn) : destinationOf(call, orderSn)
    const receiver = {
      name: to.recipientName ?? '',
      phone: to.recipientCellphone ?? '',
      address: areaOf(to) + (to.recipientDetailsAddr ?? ''),
      remark: to.remark ?? '',
    }
    const settings = sheetSettingsOf(findTemplate(call.db, orderType))
    // The date is that of printing, not of the order.
    const content = getLogisticsPrintData(settings, receiver, wallClock().format('YYYY-MM-DD'))
    return sheetElements({ content })
  },
}

export const sheetEndpoints = [
  endpoint('/admin/inner/sale/getOrdersDestination.ac', (call) =>
    ok(call.input.list('ordersns').map((ordersSn) => destinationOf(call, ordersSn))),
  ),

  endpoint('/admin/system/printTemplate/getMobilePrintConfig.ac', ({ input }) => {
    // The key must name the order type of this sheet; any other key gets an empty list and not a
    // refusal. The columns travel as a JSON text inside the reply.
    const isOfSheets = input.text('templateKey') === `mobilePrintTemplate.${sheetPrint.orderType}`
    const columns = Object.entries(FIELDS).map(([name, cnName]) => ({ name, cnName }))
    return ok(JSON.stringify(isOfSheets ? columns : []))
  }),

  // The numbers of express orders come here too, but are counted by their own request.
  endpoint('/admin/inner/sale/addDeliveryPrintCounts.ac', ({ db, input }) => {
    // Counts only parcels of the normal kind, found through their documents. The numbers are bound
    // as one JSON array, which fills the single placeholder of IN_LIST.
    db.run(
      `UPDATE expressOrders SET printCounts = printCounts + 1 WHERE deliveryType = ?
        AND documentId IN (SELECT id FROM documents WHERE ordersSn ${IN_LIST})`,
      DeliveryServiceType.normal,
      JSON.stringify(input.list('orderSn')),
    )
    return ok()
  }),
]
