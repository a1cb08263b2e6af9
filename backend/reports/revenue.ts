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
  SELECT total(own.amount * receipt.discountAmount / (
    SELECT total(amount) FROM documentSettlements CROSS JOIN documents ON documents.id = orderId
    WHERE documentId = receipt.id AND documents.state = 2 AND amount * own.amount > 0))
  FROM documentSettlements AS own CROSS JOIN documents AS receipt ON receipt.id = own.documentId
  WHERE own.orderId = documentAmounts.id AND receipt.state = 2 AND receipt.needAmount * own.amount < 0)`

/** What has been paid of an order. Below 0, it was paid back. */
const PAID = `(realAmount + receiptFinished - ${LET_OFF})`

function saleReport(call: Call) {
  const { db, user } = call
  const filters = conditionOf(call)
  const salesIn = (...kinds: LineQuery['kinds']): LineQuery => ({
    kinds,
    counts: 'out',
    user,
    filters,
  })

  function rowOf(kind: 'sale' | 'saleReturn') {
    // What came back is stored below 0, and stands in a row of its own here.
    const positive = (figure = 0) => add(0, kind === 'sale' ? figure : -figure)
    const lines = sumLines(db, salesIn(kind), 'quantity', 'trueAmount', 'documentCount')
    const paid = `SELECT round(total(${PAID}), 6) ${orders(call, `kind = '${kind}'`)}`
    return {
      orderType: REVENUE_ORDER_TYPE[kind],
      count: lines.documentCount,
      quantity: positive(lines.quantity),
      amount: positive(lines.trueAmount),
      alreadyPaid: positive(db.value<number>(paid, filters)),
    }
  }
  const details = [rowOf('sale'), rowOf('saleReturn')].filter(({ count }) => count > 0)

  // The rows are sums of documents, but in an exchange goods go both ways, and she may pay on top.
  const moved = sumLines(db, salesIn('sale', 'saleReturn'), 'saleGoodsCount', 'rejectQuantity')
  const money = `
    SELECT round(total(max(paid, 0)), 6) AS totalAlreadyPaid,
      round(total(max(-paid, 0)), 6) AS totalRefundAmount
    FROM (SELECT ${PAID} AS paid ${orders(call, "kind IN ('sale', 'saleReturn')")})`
  return ok<RevenueSales>({
    ...db.get<object>(money, filters),
    totalSaleNumber: moved.saleGoodsCount,
    totalCount: add(...details.map(({ count }) => count)),
    totalRejectNumber: moved.rejectQuantity,
    details,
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
      accountId: id,
      accountName: name,
      inAmount: inAmountSum,
      outAmount: outAmountSum,
    })),
  })
}

/** A return that gave more goods in exchange can leave a debt as well. */
const ON_CREDIT = `kind IN ('sale', 'saleReturn') AND clientId IS NOT NULL AND needAmount > max(realAmount, 0)`

/** Who still owes something for those orders. */
const debtors = (call: Call) => `
  SELECT clientId, clientName, round(total(asked), 6) AS debtAmount
  FROM openOrders JOIN clients ON clients.id = clientId
  WHERE openOrders.id IN (SELECT id ${orders(call, ON_CREDIT)}) GROUP BY clientId HAVING debtAmount > 0`

function debtReport(call: Call) {
  const sql = `
    SELECT totalDebtAmount, totalRemainDebtAmount, clientDebtNumber,
      round(totalDebtAmount - totalRemainDebtAmount, 6) AS totalRefundAmount
    FROM (SELECT round(total(needAmount - realAmount), 6) AS totalDebtAmount ${orders(call, ON_CREDIT)}),
      (SELECT round(total(debtAmount), 6) AS totalRemainDebtAmount, count(*) AS clientDebtNumber
        FROM (${debtors(call)}))`
  return ok(call.db.get<RevenueDebts>(sql, conditionOf(call)))
}

const debtRows = (call: Call) =>
  ok(
    readPage<RevenueDebtRow>(
      call,
      `${debtors(call)} ORDER BY debtAmount DESC, clientId`,
      conditionOf(call),
    ),
  )

const REPORTS = '/admin/inner/report/revenueReport'

export const revenueEndpoints = [
  endpoint(`${REPORTS}/saleReport.ac`, 'saleReportView', saleReport),
  endpoint(`${REPORTS}/receiptReport.ac`, 'financeManView', receiptReport),
  endpoint(`${REPORTS}/debtReport.ac`, 'clientFinanceManView', debtReport),
  endpoint(`${REPORTS}/debtReportDetails.ac`, 'clientFinanceManView', debtRows),
]
