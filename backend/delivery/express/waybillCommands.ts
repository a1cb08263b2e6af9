/*
 * Writes the label of a subscribed waybill as CPCL, the line-based language of label printers, and
 * hands it to the app or queues it for a cloud printer. All ways to a label pass through
 * askedWaybill, which finds the order, checks the rights and makes sure there is a number to
 * print. cpclOf then places sender, receiver and remark at fixed heights, cutting long texts so
 * that they stay within their own part of the label.
 */
import { printable, wrap } from '@/domain/printing/layout/text'
import { DeliveryServiceType } from '@/domain/documents/delivery/types'
import { KINDS } from '../../books/kinds'
import { VIEW_RIGHTS } from '../../documents/operationLog'
import { type Call, endpoint, requireRight } from '../../frame/area'
import { type Database, IN_LIST } from '../../frame/database'
import { wallClock } from '../../frame/days'
import { ok, refuse } from '../../frame/replies'
import { queueCloudJobs } from '../../printing/cloudJobs'
import { expressCompanyOf } from '../shipping/expressCompanies'
import { type ExpressOrderRow, readExpressOrder } from '../shipping/expressOrders'
import { findSender } from '../shipping/senders'
import { areaOf } from './orders'

// A label of 76 by 130 mm, in dots. A line of small type holds 42 bytes.
const [WIDTH, HEIGHT] = [608, 1040]
const LINE_BYTES = 42
/**
 * Dots from one line of small type to the next.
 */
const LINE_HEIGHT = 32

/** A command ends with its line, so no text may hold a line break. */
const text = (x: number, y: number, content: string) => `TEXT 24 0 ${x} ${y} ${printable(content)}`
/**
 * The magnification stays on until it is changed, so it is reset at once; otherwise all later text
 * would come out large.
 */
const large = (x: number, y: number, content: string) => [
  'SETMAG 2 2',
  text(x, y, content),
  'SETMAG 0 0',
]
const rule = (y: number) => `LINE 16 ${y} ${WIDTH - 16} ${y} 2`
/**
 * Indented to 84, to the right of the headings at 20. Lines beyond mostLines are dropped: the
 * address starts at 408 with four lines, so its last stands at 504, clear of the rule at 552.
 */
const paragraph = (y: number, content: string, mostLines: number) =>
  wrap(LINE_BYTES, content)
    .slice(0, mostLines)
    .map((line, index) => text(84, y + index * LINE_HEIGHT, line))

function cpclOf(db: Database, order: ExpressOrderRow): string {
  // An order may have no sender; its lines then stay blank and the label is still printed.
  const from = findSender(db, order.deliverySenderId)
  // The heights and line limits belong together: seven lines of remark from 736 end with one at
  // 928, above the rule at 976. Raising a limit means moving what follows. The empty last entry
  // gives PRINT the line break that ends it.
  return [
    `! 0 200 200 ${HEIGHT} 1`,
    `PAGE-WIDTH ${WIDTH}`,
    ...large(20, 28, expressCompanyOf(order.logisticsCompanyId)?.name ?? '电子面单'),
    text(400, 44, wallClock().format('YYYY-MM-DD HH:mm')),
    rule(100),
    `BARCODE 128 3 1 120 48 124 ${order.deliverySn}`,
    ...large(124, 256, order.deliverySn),
    rule(324),
    ...large(20, 348, '收'),
    ...paragraph(344, `${order.recipientName} ${order.recipientCellphone}`, 2),
    ...paragraph(408, areaOf(order) + order.recipientDetailsAddr, 4),
    rule(552),
    ...large(20, 576, '寄'),
    ...paragraph(572, [from?.senderName, from?.senderMobile].join(' '), 1),
    ...paragraph(604, from?.senderCompleteAddr ?? '', 3),
    rule(716),
    text(20, 736, '备注'),
    ...paragraph(736, order.remark, 7),
    rule(976),
    text(20, 994, order.businessSn || order.orderSn),
    'FORM',
    'PRINT',
    '',
  ].join('\r\n')
}

/** Who may see a document prints its waybill by the document's number. */
function askedWaybill(call: Call): ExpressOrderRow {
  const sn = call.input.text('orderSn')
  const order = readExpressOrder(call, sn)
  // The prefix of the number tells which kind of document was asked for. A waybill's own number
  // brings no further right, so only expressOrderPrint opens it.
  const ofDocument = VIEW_RIGHTS.filter(([kind]) => sn.startsWith(KINDS[kind].prefix))
  // One of these rights is enough.
  requireRight(call.user, 'expressOrderPrint', ...ofDocument.map(([, right]) => right))
  if (order.deliveryType !== DeliveryServiceType.cainiao) refuse('该类型的单据不支持打印')
  // The number is the content of the barcode, so there is no label without it.
  if (!order.deliverySn) refuse('未订阅，不存在电子面单单号，无法打印电子面单')
  return order
}

const commands = (call: Call) => ok({ cmdContent: cpclOf(call.db, askedWaybill(call)) })

export const waybillCommandEndpoints = [
  endpoint('/cloudprint/order/zel/getOrderOnlinePrinterCommand.ac', commands),
  endpoint('/admin/inner/delivery/orderonline/getAppLogisticOrderOnlinePrintData.ac', commands),

  endpoint('/cloudprint/order/zel/sendOrderOnlineToPrinter.ac', (call) => {
    // Goes through the same checks as the direct request, before anything is queued.
    const order = askedWaybill(call)
    // The job keeps the number as it was asked for, which may be the document's and not the
    // waybill's own.
    return queueCloudJobs(call, {
      orderType: call.input.requiredNumber('orderType'),
      orderSn: call.input.text('orderSn'),
      cmdContent: cpclOf(call.db, order),
      param1: order.recipientName,
      param2: areaOf(order) + order.recipientDetailsAddr,
    })
  }),

  endpoint('/admin/inner/express/addExpressOrderPrintCounts.ac', ({ db, input }) => {
    // The same list is bound twice, as an order may be named by its own number or by its
    // document's. One named by both is still counted once, because the update goes by id.
    const orderSns = JSON.stringify(input.list('orderSns'))
    db.run(
      `UPDATE expressOrders SET printCounts = printCounts + 1 WHERE id IN
        (SELECT id FROM expressOrderRows WHERE orderSn ${IN_LIST} OR businessSn ${IN_LIST})`,
      orderSns,
      orderSns,
    )
    return ok()
  }),
]
