/*
 * Answers the sale report's lists by goods, by line and by order. A request becomes a LineQuery,
 * groupLines turns that into SQL for the chosen group, and one page of it is read along with the
 * number of all rows. The user's rights decide beforehand which measures enter the SQL.
 */
import { REPORT_ORDER_TYPE } from '@/features/clients/buyingTypes'
import { idsIn } from '../books/catalogue/search'
import { askedOrder, groupLines, type LineQuery, type Measure } from '../books/lineReport'
import { type Call, endpoint, requireRight } from '../frame/area'
import { readTime } from '../frame/days'
import { readPage } from '../frame/pages'

const { sale, saleReturn, retail } = REPORT_ORDER_TYPE

/** Sales and returns are one shop's business: each caller numbers them in a way of its own. */
function askedKinds({ input }: Call): LineQuery['kinds'] {
  const [orderType, businessType] = [input.number('orderType'), input.number('businessType')]
  // The stand-in books no retail orders.
  if (orderType === retail) return []
  if (orderType === sale || businessType === 1) return ['sale']
  if (orderType === saleReturn || businessType === 2) return ['saleReturn']
  // Other numbers, such as a businessType of -1, and a request with neither number mean both
  // kinds.
  return ['sale', 'saleReturn']
}

/** Who may see clients but no reports asks for one client, and learns no cost or profit. */
function maySeeReport({ input, user }: Call): boolean {
  if (user.can('saleReportView')) return true
  requireRight(user, 'clientView')
  return !input.requiredNumber('clientId')
}

/** The sales that a request of the sale report asks for. */
export function askedSales(call: Call): LineQuery {
  const { input, user } = call
  // A businessType of 0 stands for sales without a client and not for a kind, so askedKinds
  // answers it with both kinds. If both shops are sent, storehouseStoreId goes before storeId.
  return {
    kinds: askedKinds(call),
    counts: 'out',
    user,
    state: input.number('orderStatus'),
    filters: {
      begin: readTime(input, 'beginTime'),
      end: readTime(input, 'endTime'),
      clientId: input.number('clientId'),
      clientIsNull: input.flag('clientIsNull') || input.number('businessType') === 0,
      storeId: input.number('storehouseStoreId') ?? input.number('storeId'),
      storehouseId: input.number('storeHouseId'),
      salerId: input.number('salerId'),
      handlerId: input.number('handlerId'),
      blandId: input.number('blandId'),
      accountId: input.number('accountId'),
      categoryIds: input.text('categoryId') && idsIn(input.text('categoryId')),
      ordersSn: input.text('ordersSn'),
      searchKey: input.text('searchKey'),
    },
  }
}

const SOLD: Measure[] = ['quantity', 'trueAmount']
const EARNED: Measure[] = ['cost', 'grossProfit', 'grossProfitRate']

const listBy = (group: Parameters<typeof groupLines>[1]) => (call: Call) => {
  // Measures that are withheld never enter the SQL, so their members are missing from the rows
  // instead of being null.
  const measures = maySeeReport(call) ? [...SOLD, ...EARNED] : SOLD
  const { sql, values } = groupLines(askedSales(call), group, measures, askedOrder(call.input))
  // Counts the groups and not the lines beneath them: an order of three lines is 1 in the list by
  // order.
  const count = call.db.value<number>(`SELECT count(*) FROM (${sql})`, values) ?? 0
  return { ...readPage(call, sql, values, { count }), records: count }
}

const SALES = '/admin/inner/report/sale'

export const saleListEndpoints = [
  endpoint(`${SALES}/saleGroupByGoodListJSON.ac`, listBy('goods')),
  endpoint(`${SALES}/saleDetailListJSON.ac`, listBy('line')),
  endpoint(`${SALES}/saleGroupByOrderListJSON.ac`, listBy('order')),
]
