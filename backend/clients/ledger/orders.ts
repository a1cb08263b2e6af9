/*
 * Answers three questions about a client's orders: how far each has been paid, which are still
 * open, and which receipts went into one order. What is still owed on an order is computed by
 * `askedFor` or read from `openOrders`, because returns and the client's balance can set off part
 * of it. The status list is therefore built completely in memory, then sorted, totalled and cut
 * into pages, in that order.
 */
import type { OpenOrder } from '@/domain/ledger/types'
import {
  type OrderReceipt,
  type OrderReceiptStatus,
  RECEIPT_STATUS,
  type ReceiptStatusTotals,
} from '@/features/clients/ledger/types'
import { add } from '../../books/amounts'
import { askedFor, findDocument, readAsked } from '../../books/documents'
import type { DocumentRow } from '../../books/types'
import { type Call, endpoint } from '../../frame/area'
import { ok, paging, refuse, rowsPage, sliceOf } from '../../frame/replies'
import { IN_PERIOD, periodOf, readPeriod, readTime } from '../../frame/days'
import { commonConditions, commonFilters, IS_ORDER, recordsOf } from '../../ledger/records'
import { CLIENT } from './party'
import { readPage } from '../../frame/pages'

const { paidAtOnce, settled, partlySettled, open } = RECEIPT_STATUS

/**
 * The id breaks ties between orders of the same moment, so that pages stay stable.
 */
const ORDERS = `
  SELECT id, clientId, ordersSn, businessTime, needAmount, realAmount, receiptFinished, receiptRemain
  ${recordsOf(CLIENT)} AND ${IS_ORDER} AND ${commonConditions(CLIENT)} ORDER BY businessTime, id`

/**
 * Returns the full list without paging, so that a caller can total or page it as needed.
 */
export function readAllReceiptStatuses({ db, input }: Call): Required<OrderReceiptStatus>[] {
  const stored = db.all<DocumentRow>(ORDERS, {
    ...periodOf(readTime(input, 'beginTime'), readTime(input, 'endTime')),
    ...commonFilters(input),
    partyId: input.requiredNumber('clientId'),
    sn: input.text('ordersSn'),
    debtStatus: input.number('debtStatus'),
  })
  // Gives a function from an order's id to what is still asked for it.
  const asked = askedFor(db, stored)
  const orders = stored.map(({ id, ordersSn, businessTime, needAmount, realAmount, ...order }) => {
    // Whether receipts took part decides the pair of statuses, and whether anything is still asked
    // picks one of the two. An order of 300 with 100 paid at once, receipts against it and 50
    // still asked is `partlySettled`, and its `receiptFinished` becomes 300 - 100 - 50 = 150.
    const hasReceipts = order.receiptFinished !== 0
    const [whenClosed, whenOpen] = hasReceipts ? [settled, partlySettled] : [paidAtOnce, open]
    return {
      ordersSn,
      businessTime,
      finalAmount: needAmount,
      alreadyPaid: realAmount,
      // With what returns and her balance have set off, or the row would not add up.
      receiptFinished: add(needAmount, -realAmount, -asked(id)),
      receivableDebt: asked(id),
      receiptStatus: asked(id) === 0 ? whenClosed : whenOpen,
    }
  })
  // The debt isn't a column of the query, so this sort can't be left to SQL. Without it the orders
  // stay by time.
  if (input.text('sidx') === 'receivableDebt') {
    orders.sort((one, other) => one.receivableDebt - other.receivableDebt)
  }
  // Descending order is the ascending list turned round, whichever of the two sorts it came from.
  return input.text('sord') === 'desc' ? orders.reverse() : orders
}

function readReceiptStatuses(call: Call) {
  const orders = readAllReceiptStatuses(call)
  const page = paging(call.input.number('page'))
  // Sums over all the orders found, so the totals are the same on each page.
  const totalOf = (name: 'finalAmount' | 'alreadyPaid' | 'receiptFinished' | 'receivableDebt') =>
    add(...orders.map((order) => order[name]))
  const extData: Required<ReceiptStatusTotals> = {
    totalFinalAmount: totalOf('finalAmount'),
    totalAlreadyPaid: totalOf('alreadyPaid'),
    totalReceiptFinished: totalOf('receiptFinished'),
    totalReceivableDebt: totalOf('receivableDebt'),
  }
  return ok({ ...rowsPage(sliceOf(orders, page), orders.length, page), extData })
}

function readOpenOrders(call: Call) {
  const { db, input, user } = call
  // Either right is enough. `endpoint` is given a single right elsewhere, so this pair is checked
  // here.
  if (!user.can('clientFinanceManReceipt') && !user.can('clientFinanceManEdit')) {
    refuse('权限不足，请联系贵公司负责人授权')
  }
  const sn = input.text('ordersSn')
  // Without a client id, the order number leads to the client, whose open orders are then
  // searched.
  const clientId = input.number('clientId') ?? findDocument(db, sn)?.clientId
  // `asked != 0` also keeps negative amounts. The typed number is raised to upper case and may be
  // any part of the order number.
  const sql = `
    SELECT ordersSn, businessTime, needAmount AS finalAmount, asked AS receiptRemain
    FROM openOrders JOIN documents USING (id)
    WHERE openOrders.clientId = :clientId AND asked != 0 AND instr(ordersSn, upper(:sn)) AND ${IN_PERIOD}
    ORDER BY businessTime, ordersSn`
  const orders = db.all<OpenOrder>(sql, { ...readPeriod(input), sn, clientId })
  // Pages of 50 here instead of the default size.
  const page = paging(input.number('page'), 50)
  return rowsPage(sliceOf(orders, page), orders.length, page)
}

function readOrderReceipts(call: Call) {
  // Only a sale or a sales return is accepted as the order.
  const orderId = readAsked(call, call.input.text('ordersSn'), 'sale', 'saleReturn').id
  const sql = `
    SELECT ordersSn AS receiptSn, businessTime AS createTime, amount AS receiptAmount
    FROM documentSettlements JOIN documents ON documents.id = documentId
    WHERE orderId = :orderId AND state = 2 ORDER BY businessTime DESC, documents.id DESC`
  return readPage<OrderReceipt>(call, sql, { orderId })
}

const RIGHT = 'clientFinanceManView'

export const orderEndpoints = [
  endpoint(
    '/admin/inner/report/sale/getSaleGroupByReceiptStatusListJson.ac',
    RIGHT,
    readReceiptStatuses,
  ),
  endpoint('/admin/inner/sale/getUnReceiptOrders.ac', readOpenOrders),
  endpoint('/admin/inner/receiptwholesale/getOrderReceipts.ac', RIGHT, readOrderReceipts),
]
