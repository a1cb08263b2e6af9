/*
 * Supplies the data for the two printed sheets of the clients' ledger, the statement and the
 * receipt. `clientPrints` describes each sheet with its fields and a `layOut` that reads the books
 * and passes the result to the matching print function. The receipt can also be fetched as plain
 * data through `printEndpoint`, which uses the same reader as its `layOut`. The right to print is
 * checked within the readers, so both ways are covered.
 */
import { OrderType } from '@/foundation/core/constants/orderType'
import {
  financeRecordPrintData,
  type PrintableReceipt,
} from '@/features/clients/print/financeRecord'
import { type PrintableStatement, statementPrintData } from '@/features/clients/print/statement'
import type { ClientRecordDTO } from '@/domain/printing/types'
import { readClient } from '../../books/clients'
import { readAsked } from '../../books/documents'
import { type Call, endpoint, requireRight } from '../../frame/area'
import { periodOf } from '../../frame/days'
import { ok, refuse } from '../../frame/replies'
import type { Print } from '../../printing/prints'
import { readStatement } from './statement'

const RIGHT = 'clientFinanceManPrint'

/**
 * The account name comes from a subquery, so a document without a payment still prints, with null
 * there. The inner joins do drop a document whose client, handler or item is missing, which then
 * reads as not found.
 */
const RECORD = `
  SELECT ordersSn AS businessSn, businessTime AS createTime, realAmount, discountAmount, record.remark,
    accountItemId AS businessItem, accountItems.name AS businessItemName,
    clientName AS oppositeSideName, staff.name AS handlerName,
    (SELECT name FROM documentPayments JOIN accounts ON accounts.id = accountId
      WHERE documentId = record.id) AS accountName
  FROM documentAmounts AS record JOIN clients ON clients.id = clientId JOIN staff ON staff.id = handlerId
  JOIN accountItems ON accountItems.id = accountItemId WHERE record.id = ?`

/**
 * SQLite keeps the table order of a CROSS JOIN, so it starts from this document's few settlements
 * and looks up each order by id.
 */
const SETTLED_ORDERS = `
  SELECT ordersSn, needAmount AS finalAmount, amount AS receiptAmount
  FROM documentSettlements CROSS JOIN documentAmounts ON id = orderId
  WHERE documentId = ? AND state = 2 ORDER BY businessTime, id`

function readPrintableReceipt({ db, user }: Call, businessSn: string): PrintableReceipt {
  requireRight(user, RIGHT)
  // Restricts the number to the three kinds of money document, so an order's number can't be
  // printed as a receipt.
  const { id, clientId } = readAsked({ db, user }, businessSn, 'receipt', 'refund', 'deposit')
  return {
    clientRecord: db.get(RECORD, id) ?? refuse('单据不存在或已被删除'),
    receiptWholesales: db.all(SETTLED_ORDERS, id),
    banlance: readClient(db, clientId ?? 0).balance,
  }
}

function readPrintableStatement(call: Call, query?: ClientRecordDTO): PrintableStatement {
  requireRight(call.user, RIGHT)
  if (!query) refuse('缺少参数 clientRecordDTO')
  const begin = new Date(query.createTimeBegin).getTime()
  const end = new Date(query.createTimeEnd).getTime()
  // Written as a negation so that NaN from a malformed date is refused too.
  if (!(begin < end)) refuse('对账期间不正确')

  const filters = { partyId: Number(query.oppositeSideId), ...periodOf(begin, end) }
  const { client, totals, orderDetail } = readStatement(call, filters)
  // The entries arrive oldest first unless reversed here. `reverse` works in place, on an array
  // made for this call.
  const entries = query.sord === 'desc' ? orderDetail.reverse() : orderDetail
  // The sheet needs text, so a name or phone number left undefined prints as empty.
  const { clientName = '', clientCellphone = '' } = client
  return { clientName, clientCellphone, begin, end, totals, entries }
}

/**
 * The figures agree with one another: 328 + 180 settled equals 500 received plus 8 discount, and
 * the second order's 260 - 180 leaves the balance of 80.
 */
const SAMPLE_RECEIPT: PrintableReceipt = {
  clientRecord: {
    businessSn: 'SK00000001',
    businessItem: 2,
    businessItemName: '销售收入',
    oppositeSideName: '示例客户',
    accountName: '现金',
    handlerName: '李四',
    createTime: Date.UTC(2025, 0, 6, 2),
    realAmount: 500,
    discountAmount: 8,
    remark: '上月货款',
  },
  receiptWholesales: [
    { ordersSn: 'XS00000001', finalAmount: 328, receiptAmount: 328 },
    { ordersSn: 'XS00000002', finalAmount: 260, receiptAmount: 180 },
  ],
  banlance: 80,
}

export const clientPrints: Print[] = [
  {
    orderType: OrderType.clientDebtBilling,
    name: '客户对账单',
    isServerBuilt: true,
    fields: {
      contactNumber: '客户电话',
      businessTime: '日期',
      ordersSn: '单号',
      printTime: '打印时间',
    },
    // The statement is asked for by client and period, so it takes `clientRecordDTO`, whereas the
    // receipt below goes by its number alone.
    layOut: (context, call, { clientRecordDTO }) =>
      statementPrintData(context, readPrintableStatement(call, clientRecordDTO)),
  },
  {
    orderType: OrderType.receiptOrder,
    name: '收款单',
    isServerBuilt: false,
    fields: {
      businessSn: '单号',
      businessTime: '日期',
      clientName: '客户',
      handlerName: '经手人',
      accountName: '结算账户',
      accountItem: '账目类型',
      receiptOrders: '核销单据',
      realAmount: '收款金额',
      totalAmountCN: '大写金额',
      discountAmount: '优惠/赠送金额',
      accumulateDebt: '当前欠款',
      remark: '单据备注',
      printTime: '打印时间',
    },
    sample: { name: 'clientRecordOrder', reply: ok(SAMPLE_RECEIPT) },
    layOut: (context, call, { orderSn }) =>
      financeRecordPrintData(context, readPrintableReceipt(call, orderSn)),
  },
]

export const printEndpoint = endpoint(
  '/admin/inner/finance/banlance/record/clientRecordPrint.ac',
  (call) => ok(readPrintableReceipt(call, call.input.text('businessSn'))),
)
