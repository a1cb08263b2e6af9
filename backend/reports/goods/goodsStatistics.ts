/*
 * Shows how the goods with one goodsSn sold over a period: per client, per document, or in total
 * with their colour. Every such request builds its query in salesOfGoods and runs it through
 * rowsBy. The handlers then rename measures to the members that the pages expect and wrap the
 * answer with done. Nothing is written.
 */
import { add } from '../../books/amounts'
import { groupLines, type LineFilters, type LineQuery, type Measure } from '../../books/lineReport'
import { type Call, endpoint } from '../../frame/area'
import { readTime } from '../../frame/days'
import { paging, refuse, sliceOf } from '../../frame/replies'
import { untilEnd } from './goodsFilters'

const done = <Payload>(resultObject: Payload) => ({ resultCode: 1, resultObject })

/**
 * A missing or empty goodsSn is refused, because without it the query would cover all goods.
 * Filters passed in come last and replace those of the same name.
 */
function salesOfGoods({ input, user }: Call, filters: LineFilters = {}): LineQuery {
  const asked = {
    goodsSn: input.text('goodsSn') || refuse('缺少参数 goodsSn'),
    begin: readTime(input, 'createTimeBegin'),
    end: untilEnd(readTime(input, 'createTimeEnd')),
    ...filters,
  }
  return { kinds: ['sale', 'saleReturn'], counts: 'out', user, filters: asked }
}

/**
 * Row is the caller's promise about the columns. The compiler doesn't compare it with the group
 * and measures, so they have to be changed together.
 */
function rowsBy<Row>(
  { db }: Call,
  query: LineQuery,
  group: Parameters<typeof groupLines>[1],
  ...measures: Measure[]
): Row[] {
  const { sql, values } = groupLines(query, group, measures)
  return db.all<Row>(sql, values)
}

interface Bought extends Record<(typeof BOUGHT)[number], number> {
  clientId: number | null
  clientName: string
  lastSaleTime: number | null
  lastRejectTime: number | null
}

/**
 * With satisfies the names stay literal, and Bought takes its keys from them; a plain Measure[]
 * annotation would widen them to every measure.
 */
const BOUGHT = [
  ...(['quantity', 'trueAmount', 'documentCount'] as const),
  ...(['saleGoodsCount', 'rejectQuantity', 'rejectAmount'] as const),
] satisfies Measure[]

/**
 * max skips NULL, so a client who never returned anything has NULL as lastRejectTime.
 */
const LAST_TIMES = {
  lastSaleTime: 'max(iif(MOVED > 0, businessTime, NULL))',
  lastRejectTime: 'max(iif(MOVED < 0, businessTime, NULL))',
}

/** A row for each client who bought the goods, net of what she returned. Its documents can be opened. */
function byClient(call: Call) {
  const query = { ...salesOfGoods(call), own: LAST_TIMES }
  // trueAmount is net of returns, so adding the returned amount gives back what was sold: 80 net
  // with 20 returned makes a saleAmount of 100.
  const rows = rowsBy<Bought>(call, query, 'client', ...BOUGHT).map(
    ({ documentCount: orderCount, saleGoodsCount: saleQuantity, ...row }) => ({
      ...row,
      orderCount,
      saleQuantity,
      saleAmount: add(row.trueAmount, row.rejectAmount),
    }),
  )
  // All clients are read and the page is cut in memory. total is the number of pages, not of rows:
  // 41 rows at 20 a page give 3.
  const page = paging(call.input.number('page'))
  return done({
    rows: sliceOf(rows, page),
    page: page.page,
    total: Math.ceil(rows.length / page.size),
  })
}

/** A row for each document, of one client or of all. Client 0 stands for the sales without one. */
function byOrder(call: Call) {
  const clientId = call.input.number('clientId')
  const query = salesOfGoods(call, clientId === 0 ? { clientIsNull: true } : { clientId })
  const rows = rowsBy<{
    ordersSn: string
    clientName: string
    quantity: number
    trueAmount: number
    businessTime: number
  }>(call, query, 'order', 'quantity', 'trueAmount')
  // Open orders are read once for all rows and then looked up by ordersSn, which spares a query
  // per document.
  const openSql = 'SELECT ordersSn, asked FROM openOrders JOIN documents USING (id)'
  const open = call.db.all<{ ordersSn: string; asked: number }>(openSql)
  const asked = new Map(open.map((order) => [order.ordersSn, order.asked]))
  return done(
    rows.map(({ ordersSn, clientName, quantity, trueAmount, businessTime }) => {
      // A document that isn't among the open orders owes nothing and is shown as settled.
      const debtAmount = asked.get(ordersSn) ?? 0
      const debtStatusDesc = debtAmount ? '有欠款' : '已结清'
      return {
        ordersSn,
        clientName,
        quantity,
        trueAmount,
        businessTime,
        debtAmount,
        debtStatusDesc,
      }
    }),
  )
}

function byColour(call: Call) {
  const measures = ['saleGoodsCount', 'rejectQuantity', 'trueAmount'] as const
  type Row = { goodsId: number } & Record<(typeof measures)[number], number>
  // Only the first row is used. Goods without a row in the period give an empty list, before any
  // colour is looked up.
  const [goods] = rowsBy<Row>(call, salesOfGoods(call), 'goods', ...measures)
  if (!goods) return done([])
  const colorName = call.db.value<string>(
    `SELECT specValues.name FROM skuSpecValues JOIN specValues ON specValues.id = propertyValueId
     JOIN specs ON specs.id = skuSpecValues.propertyId WHERE goodsId = ? AND specs.name = '颜色'`,
    goods.goodsId,
  )
  // quantity is what was sold before returns, which stand beside it. Goods without a colour get an
  // empty name.
  return done([
    {
      colorName: colorName ?? '',
      quantity: goods.saleGoodsCount,
      rejectQuantity: goods.rejectQuantity,
      amount: goods.trueAmount,
    },
  ])
}

const PATH = '/report-zel/sale/goods'

export const goodsStatisticsEndpoints = [
  // The figures are worked out when they are asked for.
  endpoint(`${PATH}/getGoodsSaleVolumeUpdateTime.ac`, () => done({ time: Date.now() })),
  endpoint(`${PATH}/getGoodsSaleVolumeListByColor.ac`, 'goodsManGoodsSaleVolume', byColour),
  endpoint(`${PATH}/getClientGoodsSaleVolumeListByClient.ac`, 'goodsManClientSaleVolume', byClient),
  endpoint(`${PATH}/getGoodsSaleDateListByClient.ac`, 'goodsManClientSaleVolume', byOrder),
]
