import {
  REVENUE_ORDER_TYPE,
  type RevenueDebtRow,
  type RevenueDebts,
  type RevenueReceipts,
  type RevenueSales,
} from '@/features/reports/revenue/types'
import { add } from '../books/amounts'
import { type LineQuery, sumLines } from '../books/lineReport'
import { within } from '../books/scope'
import { sumFlow, sumFlowBy } from '../finance/flowSums'
import { type Call, endpoint } from '../frame/area'
import { readPage } from '../frame/pages'
import { ok } from '../frame/replies'
import { askedDays, askedStaff } from './asked'

const conditionOf = (call: Call) => ({ ...askedDays(call), salerIds: askedStaff(call) })

/** The orders of those days and employees, with what they come to and what has been paid of it. */
const orders = ({ user }: Call, condition: string) => `
  FROM documentAmounts WHERE state = 2 AND ${condition} AND ${within(user.scope.view)}
    AND businessTime >= :begin AND (:end IS NULL OR businessTime < :end)
    AND (:salerIds IS NULL OR salerId IN (SELECT value FROM json_each(:salerIds)))`

/** An order's share of the discounts that were given on its receipts. It settled debt, but was never paid. */
const LET_OFF = `(
  SELECT total(own.amount * receipt.discountAmount / (SELECT total(amount) FROM documentSettlements
    WHERE documentId = receipt.id AND amount * own.amount > 0))
  FROM documentSettlements AS own CROSS JOIN documents AS receipt ON receipt.id = own.documentId
  WHERE own.orderId = documentAmounts.id AND receipt.state = 2 AND receipt.needAmount * own.amount < 0)`

function saleReport(call: Call) {
  const { db, user } = call
  const filters = conditionOf(call)

  function rowOf(kind: 'sale' | 'saleReturn') {
    // What came back is stored below 0, and stands in a row of its own here.
    const positive = (figure = 0) => add(0, kind === 'sale' ? figure : -figure)
    const query: LineQuery = { kinds: [kind], counts: 'out', user, filters }
    const lines = sumLines(db, query, 'quantity', 'trueAmount', 'documentCount')
    const paid = `SELECT round(total(realAmount + receiptFinished - ${LET_OFF}), 6) ${orders(call, `kind = '${kind}'`)}`
    return {
      orderType: REVENUE_ORDER_TYPE[kind],
      count: lines.documentCount,
      quantity: positive(lines.quantity),
      amount: positive(lines.trueAmount),
      alreadyPaid: positive(db.value<number>(paid, filters)),
    }
  }
  const [sale, saleReturn] = [rowOf('sale'), rowOf('saleReturn')]
  return ok<RevenueSales>({
    totalAlreadyPaid: sale.alreadyPaid,
    totalSaleNumber: sale.quantity,
    totalCount: add(sale.count, saleReturn.count),
    totalRejectNumber: saleReturn.quantity,
    totalRefundAmount: saleReturn.alreadyPaid,
    details: [sale, saleReturn].filter(({ count }) => count > 0),
  })
}

function receiptReport(call: Call) {
  const { begin, end } = askedDays(call)
  const filters = { begin, end, takerIds: askedStaff(call) }
  const { inAmountSum, outAmountSum } = sumFlow(call, filters)
  return ok<RevenueReceipts>({
    totalInAmount: inAmountSum,
    totalOutAmount: outAmountSum,
    details: sumFlowBy(call, 'account', filters).map(({ id, name, inAmountSum, outAmountSum }) => ({
      ...{ accountId: id, accountName: name, inAmount: inAmountSum, outAmount: outAmountSum },
    })),
  })
}

const ON_CREDIT = `kind = 'sale' AND clientId IS NOT NULL AND needAmount > realAmount`

function debtReport(call: Call) {
  const sql = `
    SELECT round(total(needAmount - realAmount), 6) AS totalDebtAmount,
      count(DISTINCT iif(receiptRemain > 0, clientId, NULL)) AS clientDebtNumber,
      round(total(receiptFinished), 6) AS totalRefundAmount,
      round(total(receiptRemain), 6) AS totalRemainDebtAmount
    ${orders(call, ON_CREDIT)}`
  return ok(call.db.get<RevenueDebts>(sql, conditionOf(call)))
}

function debtRows(call: Call) {
  const sql = `
    SELECT clientId, clientName, debtAmount
    FROM (SELECT clientId, round(total(receiptRemain), 6) AS debtAmount
      ${orders(call, ON_CREDIT)} GROUP BY clientId HAVING debtAmount > 0)
    JOIN clients ON clients.id = clientId ORDER BY debtAmount DESC, clientId`
  return ok(readPage<RevenueDebtRow>(call, sql, conditionOf(call)))
}

const REPORTS = '/admin/inner/report/revenueReport'

export const revenueEndpoints = [
  endpoint(`${REPORTS}/saleReport.ac`, 'saleReportView', saleReport),
  endpoint(`${REPORTS}/receiptReport.ac`, 'financeManView', receiptReport),
  endpoint(`${REPORTS}/debtReport.ac`, 'clientFinanceManView', debtReport),
  endpoint(`${REPORTS}/debtReportDetails.ac`, 'clientFinanceManView', debtRows),
]
