import type { GoodsDetails, MoneyDetails, TradeDetails } from '@/features/reports/details/types'
import { sumLines } from '../books/lineReport'
import { sumFlow, sumFlowBy } from '../finance/flowSums'
import { type Call, endpoint } from '../frame/area'
import { ok } from '../frame/replies'
import { askedDays } from './asked'
import { countResults } from './stock/counts'
import { tradeIn } from './trades'

const filtersOf = (call: Call) => ({ ...askedDays(call), storeId: call.input.number('storeId') })

const tradeDetails = (trade: Parameters<typeof tradeIn>[1]) => (call: Call) => {
  const { net, rejectAmount, orderCount } = tradeIn(call, trade, filtersOf(call))
  return ok<TradeDetails>({
    ...{ amount: net.trueAmount, quantity: net.quantity },
    ...{ rejectAmount, orderCount },
  })
}

function goodsDetails(call: Call) {
  const { db, user } = call
  const filters = filtersOf(call)
  const where = 'line.direction = -1'
  const moved = { kinds: ['transfer'], counts: 'out', user, filters, where } as const
  return ok<GoodsDetails>({
    ...countResults(call, filters),
    transferNumber: sumLines(db, moved, 'quantity').quantity,
  })
}

const moneyDetails = (group: Parameters<typeof sumFlowBy>[1]) => (call: Call) => {
  const toFigures = ({ inAmountSum, outAmountSum }: ReturnType<typeof sumFlow>) => ({
    ...{ inAmount: inAmountSum, outAmount: outAmountSum },
  })
  return ok<MoneyDetails>({
    ...toFigures(sumFlow(call, filtersOf(call))),
    rows: sumFlowBy(call, group, filtersOf(call)).map(({ id, name, ...sums }) => ({
      ...{ id, name },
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
