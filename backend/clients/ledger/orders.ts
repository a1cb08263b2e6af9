import type { OpenOrder } from '@/domain/ledger/types'
import {
  type OrderReceipt,
  type OrderReceiptStatus,
  RECEIPT_STATUS,
} from '@/features/clients/ledger/types'
import { readAsked } from '../../books/documents'
import { type Call, endpoint } from '../../frame/area'
import { ok, refuse } from '../../frame/replies'
import { IN_PERIOD, periodOf, readPeriod, readTime } from '../../frame/days'
import { COMMON_FILTERS, commonFilters, IS_ORDER, recordsOf } from '../../ledger/records'
import { CLIENT } from './party'
import { readPage } from '../../frame/pages'

const { paidAtOnce, settled, partlySettled, open } = RECEIPT_STATUS

const ORDERS = `${recordsOf(CLIENT)} AND ${IS_ORDER} AND ${COMMON_FILTERS}`

function receiptStatusQuery({ input }: Call) {
  const filters = {
    ...periodOf(readTime(input, 'beginTime'), readTime(input, 'endTime')),
    ...commonFilters(input),
    partyId: input.requiredNumber('clientId'),
    sn: input.text('ordersSn'),
    debtStatus: input.number('debtStatus'),
  }
  const column = input.text('sidx') === 'receivableDebt' ? 'receiptRemain' : 'businessTime'
  const direction = input.text('sord') === 'desc' ? 'DESC' : 'ASC'
  const sql = `
    SELECT ordersSn, businessTime, needAmount AS finalAmount, realAmount AS alreadyPaid,
      receiptFinished, receiptRemain AS receivableDebt,
      iif(receiptRemain = 0, iif(receiptFinished = 0, ${paidAtOnce}, ${settled}),
        iif(receiptFinished = 0, ${open}, ${partlySettled})) AS receiptStatus
    ${ORDERS} ORDER BY ${column} ${direction}, id ${direction}`
  return { sql, filters }
}

export function readAllReceiptStatuses(call: Call) {
  const { sql, filters } = receiptStatusQuery(call)
  return call.db.all<OrderReceiptStatus>(sql, filters)
}

function readReceiptStatuses(call: Call) {
  const { sql, filters } = receiptStatusQuery(call)
  const totalsSql = `
    SELECT round(total(needAmount), 6) AS totalFinalAmount, round(total(realAmount), 6) AS totalAlreadyPaid,
      round(total(receiptFinished), 6) AS totalReceiptFinished,
      round(total(receiptRemain), 6) AS totalReceivableDebt ${ORDERS}`
  const page = readPage<OrderReceiptStatus>(call, sql, filters)
  return ok({ ...page, extData: call.db.get(totalsSql, filters) })
}

function readOpenOrders(call: Call) {
  const { input, user } = call
  if (!user.can('clientFinanceManReceipt') && !user.can('clientFinanceManEdit')) {
    refuse('权限不足，请联系贵公司负责人授权')
  }
  const clientId = input.number('clientId')
  const sn = input.text('ordersSn')
  const sql = `
    SELECT ordersSn, businessTime, needAmount AS finalAmount, receiptRemain FROM documentAmounts
    WHERE ${clientId ? 'clientId = :clientId AND instr(ordersSn, upper(:sn))' : 'ordersSn = :sn'}
      AND state = 2 AND +kind IN ('sale', 'saleReturn') AND ${IN_PERIOD} AND receiptRemain != 0
    ORDER BY businessTime, ordersSn`
  const filters = { ...readPeriod(input), sn }
  return readPage<OpenOrder>(call, sql, clientId ? { ...filters, clientId } : filters, { size: 50 })
}

function readOrderReceipts(call: Call) {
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
