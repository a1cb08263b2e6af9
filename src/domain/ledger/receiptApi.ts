/*
 * Talks to the server about money received from or paid to a party: booking and correcting it,
 * reading it back with its orders and pictures, and listing the orders that are still open. Both
 * writes go through `saveMoney`, so that balances are handled alike. Both searches for open orders
 * share one request, and periods are turned into whole days before they are sent.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { getDayBeginStr, getOffsetDayBeginStr } from '@/foundation/core/time/dates'
import type { AttachedPicture } from '@/foundation/services/attachments/types'
import type { Period } from '@/foundation/widgets'
import { changingBalances } from './staleMarks'
import type {
  MoneyCorrection,
  MoneyRecord,
  MoneyRequest,
  OpenOrder,
  OrderReceipt,
  ReceiptWithOrders,
} from './types'

/** Whole days in the device's own time. */
export const deviceDays = (period?: Period) =>
  period && {
    createTimeBegin: getDayBeginStr(period.begin),
    createTimeEnd: getOffsetDayBeginStr(period.end, 1),
  }

async function saveMoney(path: string, request: MoneyRequest, ticket: SaveTicket) {
  type Saved = Envelope<{ businessSn: string; banlance: number }>
  // The running request is handed to `changingBalances` before its reply is judged. A new write
  // that moves a balance belongs on this path too.
  return accepted(await changingBalances(diraServices.post<Saved>(path, request, { ticket })))
}

export const bookReceipt = (request: MoneyRequest, ticket: SaveTicket) =>
  saveMoney('/admin/inner/finance/banlance/record/receipt.ac', request, ticket)

export const correctReceipt = (correction: MoneyCorrection, ticket: SaveTicket) =>
  saveMoney('/admin/inner/finance/banlance/record/updateReceipt.ac', correction, ticket)

export interface ReceiptReference {
  businessSn: string
  oppositeSideId: number
}

async function getReceiptWithOrders(params: ReceiptReference): Promise<ReceiptWithOrders> {
  const withOrders = accepted(
    await diraServices.get<Envelope<Partial<ReceiptWithOrders> | undefined>>(
      '/admin/inner/receiptwholesale/getReceiptOrdersDetail.ac',
      { params },
    ),
    '获取数据出错！',
  )
  // The first reply may be empty or lack either part, and a missing list counts as no orders.
  const { clientRecord, receiptWholesales = [] } = withOrders ?? {}
  // Money that settles no order, such as a deposit, falls through to the second request, which
  // reads the record alone. The list is then returned as it was found.
  if (clientRecord && receiptWholesales.length > 0) return { clientRecord, receiptWholesales }
  const reply = await diraServices.post<Envelope<MoneyRecord>>(
    '/admin/inner/finance/banlance/record/getClientRecord.ac',
    params,
  )
  return { clientRecord: accepted(reply, '获取数据出错！'), receiptWholesales }
}

/**
 * Takes just the two fields, so a caller may pass a larger record without the rest being sent.
 * Both reads run at once, and if either fails the whole fails.
 */
export async function getReceipt({ businessSn, oppositeSideId }: ReceiptReference) {
  const [receipt, { rows: pictures = [] }] = await Promise.all([
    getReceiptWithOrders({ businessSn, oppositeSideId }),
    diraServices.post<{ rows?: AttachedPicture[] }>(
      '/admin/inner/finance/banlance/record/images/accountRecordClientImageGet.ac',
      undefined,
      { params: { businessSn } },
    ),
  ])
  return { ...receipt, pictures }
}

interface OpenOrdersQuery {
  clientId: number
  ordersSn: string
  period?: Period
  /** A receipt that is being corrected: what it settles counts as open. */
  businessSn?: string
}

async function postForOpenOrders(form: object) {
  const path = '/admin/inner/sale/getUnReceiptOrders.ac'
  return unlessRefused(await diraServices.postEncode<RowsPage<OpenOrder>>(path, form))
}

/**
 * `period` is taken out of the query because the form carries it as two day strings. Without a
 * period neither is sent.
 */
export const getUnReceiptOrders = (page: number, { period, ...query }: OpenOrdersQuery) =>
  postForOpenOrders({ page, receiptWholesaleFlag: 1, ...query, ...deviceDays(period) })

export interface OrderToSettle {
  ordersSn: string
  /** Of the list in which it was found. */
  period?: Period
}

/** Nothing when the order has been settled. */
export async function findOpenOrder({ ordersSn, period }: OrderToSettle) {
  // The reply may hold other orders as well, so the exact number is picked from the rows.
  const { rows } = await postForOpenOrders({ ordersSn, ...deviceDays(period) })
  return rows.find((order) => order.ordersSn === ordersSn)
}

export async function getOrderReceipts(page: number, ordersSn: string) {
  const path = '/admin/inner/receiptwholesale/getOrderReceipts.ac'
  return unlessRefused(
    await diraServices.postEncode<RowsPage<OrderReceipt>>(path, { page, ordersSn }),
  )
}
