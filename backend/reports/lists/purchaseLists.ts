/*
 * Lists purchases and purchase returns by line, goods, order, supplier or handler, sums them up,
 * and sets what was bought of each goods item beside what was sold. The lists and the sums read
 * the request through askedPurchases, so the sums cover the same lines as the list above them. The
 * comparison builds queries of its own and merges their rows in memory.
 */
import { idsIn } from '../../books/catalogue/search'
import { groupLines, type LineQuery, type Measure, sumLines } from '../../books/lineReport'
import { type Call, endpoint } from '../../frame/area'
import { readTime } from '../../frame/days'
import { type LineGroup, listLines } from './listLines'

/**
 * The position is the code: itemType 1 stands for the first kind and 2 for the second, so the
 * order must stay.
 */
const PURCHASES = ['purchase', 'purchaseReturn'] as const

function askedPurchases({ input, user }: Call): LineQuery {
  // Missing or 0 keeps both kinds, while a number above 2 matches neither and leaves none.
  const itemType = input.number('itemType')
  return {
    kinds: PURCHASES.filter((_, index) => !itemType || itemType === index + 1),
    counts: 'in',
    user,
    state: input.number('orderStatus'),
    filters: {
      begin: readTime(input, 'beginTime'),
      end: readTime(input, 'endTime'),
      storehouseId: input.number('storeHouseId'),
      storeId: input.number('storeId'),
      supplierId: input.number('supplierId'),
      handlerId: input.number('handlerId'),
      accountId: input.number('accountId'),
      blandId: input.number('blandId'),
      categoryIds: input.text('categoryId') && idsIn(input.text('categoryId')),
      specs: input.text('specs'),
      goodsRemark: input.text('goodsRemark'),
      orderRemark: input.text('remark'),
      lineRemark: input.text('orderGoodsRemark'),
      ordersSn: input.text('ordersSn'),
      searchKey: input.text('searchKey'),
    },
  }
}

const BOUGHT: Measure[] = ['quantity', 'trueAmount']

/**
 * The group is chosen at registration, and the function returned serves the calls.
 */
const listBy = (group: LineGroup) => (call: Call) =>
  listLines(call, askedPurchases(call), group, BOUGHT)

function sums(call: Call) {
  const query = askedPurchases(call)
  // Returns are counted only where they stand alone, so that other reports have as many purchases.
  const count = query.kinds.includes('purchase') ? 'orderCount' : 'documentCount'
  // count is both the measure asked for and the key under which its sum is read below.
  const sums = sumLines(call.db, query, 'quantity', 'trueAmount', count)
  return {
    sumQuantity: sums.quantity,
    sumTrueAmount: sums.trueAmount,
    sumOrdersCount: sums[count],
  }
}

interface Traded {
  goodsId: number
  goodsName: string
  quantity: number
  trueAmount: number
}

/** All goods that were bought or sold, without pages. What was sold is for those who may see sales. */
function purchaseVsSale({ db, input, user }: Call) {
  // Purchases and sales share these filters, so both columns of a row cover the same period.
  const filters = {
    begin: readTime(input, 'beginTime'),
    end: readTime(input, 'endTime'),
    goodsSn: input.text('goodsSn'),
  }
  function traded(query: Pick<LineQuery, 'kinds' | 'counts'>) {
    const { sql, values } = groupLines({ ...query, user, filters }, 'goods', BOUGHT)
    return db.all<Traded>(sql, values)
  }
  const rows = new Map<number, object>()
  // The earlier row is spread after the new names and before the new figures, so a second call
  // adds to it. Goods bought 10 times and sold 4 times end with purchaseQuantity 10 and
  // saleQuantity 4. Goods seen on one side only lack the other side's members.
  const add = ({ goodsId, quantity, trueAmount, ...goods }: Traded, name: 'purchase' | 'sale') =>
    rows.set(goodsId, {
      goodsId,
      ...goods,
      ...rows.get(goodsId),
      [`${name}Quantity`]: quantity,
      [`${name}Amount`]: trueAmount,
    })
  for (const row of traded({ kinds: PURCHASES, counts: 'in' })) add(row, 'purchase')
  const sales = { kinds: ['sale', 'saleReturn'], counts: 'out' } as const
  // Without the right the sales aren't even queried, and the rows carry no sale members instead of
  // zeros. Goods that were only sold come after all that were bought.
  for (const row of user.can('saleReportView') ? traded(sales) : []) add(row, 'sale')
  return { rows: [...rows.values()] }
}

const REPORT = '/admin/inner/report/purchase'
const RIGHT = 'purchaseReportView'

export const purchaseListEndpoints = [
  endpoint(`${REPORT}/purchaseDetailListJSON.ac`, RIGHT, listBy('line')),
  endpoint(`${REPORT}/purchaseGroupByGoodListJSON.ac`, RIGHT, listBy('goods')),
  endpoint(`${REPORT}/purchaseGroupByOrderListJSON.ac`, RIGHT, listBy('order')),
  endpoint(`${REPORT}/purchaseGroupBySupplierListJSON.ac`, RIGHT, listBy('supplier')),
  endpoint(`${REPORT}/purchaseGroupByHandlerListJSON.ac`, RIGHT, listBy('handler')),
  endpoint(`${REPORT}/purchaseDetailListSum.ac`, RIGHT, sums),
  endpoint('/admin/inner/report/purchaseVsSale/purchaseVsSaleListJSON.ac', RIGHT, purchaseVsSale),
]
