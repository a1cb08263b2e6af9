/*
 * Serves the blocks of the business detail report, one endpoint for each. They read the same
 * period and shop from the request and leave the sums to the modules for trades, stock and money,
 * so that here figures are only picked and renamed.
 */
import type { GoodsDetails, MoneyDetails, TradeDetails } from '@/features/reports/details/types'
import { sumFlow, sumFlowBy } from '../finance/flowSums'
import { type Call, endpoint } from '../frame/area'
import { ok } from '../frame/replies'
import { askedDays } from './asked'
import { countResults } from './stock/counts'
import { transferredNumber } from './stock/transfers'
import { tradeIn } from './trades'

const filtersOf = (call: Call) => ({ ...askedDays(call), storeId: call.input.number('storeId') })

/**
 * Takes the kind of trade when the endpoints are listed and gives back the handler, so sales and
 * purchases share one shape of reply.
 */
const tradeDetails = (trade: Parameters<typeof tradeIn>[1]) => (call: Call) => {
  const { net, rejectAmount, orderCount } = tradeIn(call, trade, filtersOf(call))
  return ok<TradeDetails>({
    amount: net.trueAmount,
    quantity: net.quantity,
    rejectAmount,
    orderCount,
  })
}

function goodsDetails(call: Call) {
  const filters = filtersOf(call)
  return ok<GoodsDetails>({
    ...countResults(call, filters),
    transferNumber: transferredNumber(call, filters),
  })
}

/**
 * The total is summed by a query of its own, not from the rows. `toFigures` renames both alike,
 * which keeps a row and the total comparable.
 */
const moneyDetails = (group: Parameters<typeof sumFlowBy>[1]) => (call: Call) => {
  const toFigures = ({ inAmountSum, outAmountSum }: ReturnType<typeof sumFlow>) => ({
    inAmount: inAmountSum,
    outAmount: outAmountSum,
  })
  return ok<MoneyDetails>({
    ...toFigures(sumFlow(call, filtersOf(call))),
    rows: sumFlowBy(call, group, filtersOf(call)).map(({ id, name, ...sums }) => ({
      id,
      name,
      ...toFigures(sums),
    })),
  })
}

const BLOCKS = '/admin/inner/report/sale/queryBusinessDetailReport'
const RIGHT = 'businessDetailReportView'

export const detailsEndpoints = [
  endpoint(`${BLOCKS}SaleData.ac`, RIGHT, tradeDetails('sales')),
  endpoint(`${BLOCKS}PurchaseData.ac`, RIGHT, tradeDetails('purchases')),
  endpoint(`${BLOCKS}GoodsData.ac`, RIGHT, goodsDetails),
  endpoint(`${BLOCKS}AccountItemData.ac`, RIGHT, moneyDetails('accountItem')),
  endpoint(`${BLOCKS}AccountData.ac`, RIGHT, moneyDetails('account')),
]
