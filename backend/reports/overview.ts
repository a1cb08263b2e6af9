/*
 * Builds the figures of the overview: money flow, trade, clients, top lists and current balances.
 * Each handler takes the call, reads the asked days where a period matters, and lets shared
 * helpers do the counting. Rights are applied in two ways. Most handlers wrap a group of figures
 * in ifHeld, which skips the query and drops the keys when the right is missing, while the top
 * lists keep their rows and replace the figures with 0.
 */
import type {
  BalanceSummary,
  BusinessTopList,
  ClientData,
  FinancialAndSalesData,
  StockTotals,
} from '@/features/reports/overview/types'
import type { Right } from '@/foundation/core/constants/rights'
import { add, divide } from '../books/amounts'
import { groupLines, type LineQuery, type Measure } from '../books/lineReport'
import { within } from '../books/scope'
import { findClients } from '../clients/records/search'
import { sumFlow } from '../finance/flowSums'
import { type Call, endpoint } from '../frame/area'
import { ok } from '../frame/replies'
import { sumsOfDebts } from '../ledger/debts'
import { stockTotals } from '../stock/queries/stockList'
import { findSuppliers } from '../suppliers/search'
import { askedDays } from './asked'
import { countClients } from './clients/clientCounts'
import { FIGURES, tradeIn, TRADES } from './trades'

/** Only the figures that the user may see leave the stand-in. */
const ifHeld = <Figures extends object>({ user }: Call, right: Right, figures: () => Figures) =>
  user.can(right) ? figures() : {}

function financialAndSalesData(call: Call) {
  const days = askedDays(call)
  return ok<Partial<FinancialAndSalesData>>({
    ...ifHeld(call, 'financeManView', () => {
      // The flow sums give pay as a positive number, so it is negated before adding: 50 received
      // and 24 paid out leave 26.
      const { inAmountSum: receipt, outAmountSum: pay } = sumFlow(call, days)
      return { receipt, pay, netAmount: add(receipt, -pay) }
    }),
    ...ifHeld(call, 'saleReportView', () => {
      // Keys ending in InReject carry the net figures, with returns taken off, and the plain keys
      // carry the gross ones. With 10 sold at 12.00 and 2 returned, saleAmount is 120,
      // saleRejectAmount 24 and saleAmountInReject 96. The two document numbers come from
      // different counters, orderCount and net.documentCount, so neither can be derived from the
      // amounts.
      const { net, gross, rejectAmount, orderCount } = tradeIn(call, 'sales', days)
      return {
        saleAmount: gross.trueAmount,
        saleAmountInReject: net.trueAmount,
        saleCostAmount: gross.cost,
        saleCostAmountInReject: net.cost,
        saleProfit: gross.grossProfit,
        saleProfitInReject: net.grossProfit,
        saleProfitRate: gross.grossProfitRate,
        saleProfitRateInReject: net.grossProfitRate,
        saleNumber: orderCount,
        saleNumberInReject: net.documentCount,
        saleSkuNumber: gross.quantity,
        saleSkuNumberInReject: net.quantity,
        saleRejectAmount: rejectAmount,
      }
    }),
    ...ifHeld(call, 'purchaseReportView', () => {
      const { net, gross, rejectAmount, orderCount } = tradeIn(call, 'purchases', days)
      return {
        purchaseNumber: orderCount,
        purchaseNumberInReject: net.documentCount,
        purchaseSkuNumber: gross.quantity,
        purchaseSkuNumberInReject: net.quantity,
        purchaseAmount: gross.trueAmount,
        purchaseRejectAmount: rejectAmount,
      }
    }),
  })
}

function clientData(call: Call) {
  return ok<Partial<ClientData>>(
    ifHeld(call, 'clientProfileView', () => {
      const { newClients, consumers, earlierClients, reConsumers, trueAmount } = countClients(
        call,
        askedDays(call),
      )
      // The average is money per consuming client, to 2 decimals. A period without consumers would
      // divide by zero, so it answers 0 instead.
      return {
        newClientCount: newClients,
        oldClientCount: earlierClients,
        consumeClientCount: consumers,
        rePurchaserClientCount: reConsumers,
        averagePrice: consumers ? divide(trueAmount, consumers, 2) : 0,
      }
    }),
  )
}

/**
 * The numeric columns are derived from FIGURES, the same list that topLists passes to groupLines,
 * so adding a figure there widens this row type too.
 */
interface Consumer extends Record<(typeof FIGURES)[number], number> {
  clientId: number
  clientName: string
}

/**
 * Ranking uses the real figures, and ifSeen blanks them only while the reply is built. A user
 * without the right therefore still gets the names in their order, with 0 beside them.
 */
function topLists(call: Call) {
  const { db, user } = call
  const { kinds, counts } = TRADES.sales
  const sales: LineQuery = { kinds, counts, user, filters: askedDays(call) }

  // Ranks one group of sales lines by a single measure, largest first. The grouped query is
  // wrapped in an outer SELECT because the measure is a computed column that can be filtered only
  // after grouping. The filter drops groups whose returns equal or outweigh their sales. Both the
  // measure and the extra condition are pasted into the SQL, so they must stay constants of the
  // code and not come from the request.
  function top<Row>(group: Parameters<typeof groupLines>[1], by: Measure, where = '1') {
    const order = [{ column: by, descending: true }]
    const { sql, values } = groupLines({ ...sales, where }, group, FIGURES, order)
    return db.all<Row>(`SELECT * FROM (${sql}) WHERE ${by} > 0`, values)
  }
  // Gives 0 where ifHeld would omit the key, so each list row keeps its full shape.
  const ifSeen = (right: Right, figure: number) => (user.can(right) ? figure : 0)

  // Lines without a client would otherwise form a group of their own and could top the list; the
  // salers below exclude missing ids for the same reason.
  const consumers = top<Consumer>('client', 'trueAmount', 'clientId IS NOT NULL')
  const debtors = findClients(db, user, { showDebtType: 1 })
  const goods = top<{ goodsId: number; goodsName: string; quantity: number }>('spu', 'quantity')
  const salers = top<{ salerId: number; salerName: string; trueAmount: number }>(
    'saler',
    'trueAmount',
    'salerId IS NOT NULL',
  )
  return ok<BusinessTopList>({
    clientConsumeList: consumers.map(({ clientId, clientName, ...figures }) => ({
      clientId,
      clientName,
      totalAmount: ifSeen('clientFinanceManView', figures.trueAmount),
      totalCount: ifSeen('clientFinanceManView', figures.quantity),
      totalSaleCount: ifSeen('clientFinanceManView', figures.orderCount),
    })),
    clientDebtList: debtors
      .sort((a, b) => b.balance - a.balance)
      .map(({ id: clientId, clientName, balance }) => ({
        clientId,
        clientName,
        debtAmount: ifSeen('clientFinanceManView', balance),
      })),
    hotSellingGoodsList: goods.map(({ goodsId, goodsName, quantity }) => ({
      goodsId,
      goodsName,
      salesVolume: ifSeen('hotOrUnsaleGoodsSaleVolumeView', quantity),
    })),
    salerPerformanceList: salers.map(({ salerId, salerName, trueAmount }) => ({
      userId: salerId,
      realName: salerName,
      performance: ifSeen('saleReportView', trueAmount),
    })),
  })
}

/**
 * Takes no period: these are balances as they stand at the moment of the call. Each of the three
 * depends on a different right, so a user may receive any subset of them.
 */
function balanceSummary(call: Call): Partial<BalanceSummary> {
  const { db, user } = call
  // SQLite's total() yields 0.0 rather than NULL when no account is in the user's scope, and
  // rounding to 6 decimals removes the noise of adding floats.
  const held = `SELECT round(total(balance), 6) FROM accountBalances
    JOIN accounts ON accounts.id = accountId WHERE ${within(user.scope.view)}`
  return {
    ...ifHeld(call, 'financeManView', () => ({ accountBalance: db.value<number>(held) ?? 0 })),
    ...ifHeld(call, 'clientFinanceManView', () => ({
      clientNeedPay: sumsOfDebts(findClients(db, user, {})).owed,
    })),
    ...ifHeld(call, 'supplierFinanceManView', () => ({
      supplierNeedPay: sumsOfDebts(findSuppliers(call)).owed,
    })),
  }
}

const SALES = '/admin/inner/report/sale'

export const overviewEndpoints = [
  endpoint(`${SALES}/getFinancialAndSalesData.ac`, financialAndSalesData),
  endpoint(`${SALES}/getClientData.ac`, clientData),
  endpoint(`${SALES}/getBusinessTopList.ac`, topLists),
  endpoint('/admin/inner/finance/getFinanceSummary.ac', balanceSummary),
  endpoint(
    '/admin/inner/storehouse/getStorehouseSummary.ac',
    'goodsStoredView',
    (call): Partial<StockTotals> => stockTotals(call),
  ),
]
