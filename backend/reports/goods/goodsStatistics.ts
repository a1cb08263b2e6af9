import { groupLines, type LineFilters, type LineQuery, type Measure } from '../../books/lineReport'
import { type Call, endpoint } from '../../frame/area'
import { readTime } from '../../frame/days'
import { paging, refuse, sliceOf } from '../../frame/replies'
import { untilEnd } from './goodsFilters'

const done = <Payload>(resultObject: Payload) => ({ resultCode: 1, resultObject })

function salesOfGoods(call: Call, filters: LineFilters = {}) {
  const { input, user } = call
  const asked = {
    goodsSn: input.text('goodsSn') || refuse('缺少参数 goodsSn'),
    begin: readTime(input, 'createTimeBegin'),
    end: untilEnd(readTime(input, 'createTimeEnd')),
    ...filters,
  }
  const query = (kinds: LineQuery['kinds'], counts: LineQuery['counts']): LineQuery => ({
    ...{ kinds, counts, user },
    filters: asked,
  })
  return {
    all: query(['sale', 'saleReturn'], 'out'),
    sold: query(['sale'], 'out'),
    returned: query(['saleReturn'], 'in'),
  }
}

function rowsBy<Row>(
  { db }: Call,
  query: LineQuery,
  group: Parameters<typeof groupLines>[1],
  ...measures: Measure[]
): Row[] {
  const { sql, values } = groupLines(query, group, measures)
  return db.all<Row>(sql, values)
}

interface Bought {
  clientId: number | null
  clientName: string
  quantity: number
  trueAmount: number
  documentCount: number
  lastBusinessTime: number
}

/** A row for each client who bought the goods, net of what she returned. Its documents can be opened. */
function byClient(call: Call) {
  const { all, sold, returned } = salesOfGoods(call)
  const read = (query: LineQuery) =>
    rowsBy<Bought>(
      call,
      query,
      'client',
      'quantity',
      'trueAmount',
      'documentCount',
      'lastBusinessTime',
    )
  const find = (rows: Bought[]) => new Map(rows.map((row) => [row.clientId, row]))
  const [sales, returns] = [find(read(sold)), find(read(returned))]
  const rows = read(all).map(({ clientId, clientName, quantity, trueAmount, documentCount }) => {
    const [sale, back] = [sales.get(clientId), returns.get(clientId)]
    return {
      ...{ clientId, clientName, quantity, trueAmount, orderCount: documentCount },
      saleAmount: sale?.trueAmount ?? 0,
      saleQuantity: sale?.quantity ?? 0,
      rejectAmount: back?.trueAmount ?? 0,
      rejectQuantity: back?.quantity ?? 0,
      lastSaleTime: sale?.lastBusinessTime,
      lastRejectTime: back?.lastBusinessTime,
    }
  })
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
  const { all } = salesOfGoods(call, clientId === 0 ? { clientIsNull: true } : { clientId })
  const rows = rowsBy<{
    ordersSn: string
    clientName: string
    quantity: number
    trueAmount: number
    businessTime: number
  }>(call, all, 'order', 'quantity', 'trueAmount')
  return done(
    rows.map(({ ordersSn, clientName, quantity, trueAmount, businessTime }) => {
      const sql = 'SELECT receiptRemain FROM documentAmounts WHERE ordersSn = ?'
      const debtAmount = call.db.value<number>(sql, ordersSn) ?? 0
      const debtStatusDesc = debtAmount ? '有欠款' : '已结清'
      return {
        ...{ ordersSn, clientName, quantity, trueAmount, businessTime },
        ...{ debtAmount, debtStatusDesc },
      }
    }),
  )
}

function byColour(call: Call) {
  const { all, sold, returned } = salesOfGoods(call)
  type Row = { goodsId: number; quantity: number; trueAmount: number }
  const [goods] = rowsBy<Row>(call, all, 'goods', 'quantity', 'trueAmount')
  if (!goods) return done([])
  const quantityOf = (query: LineQuery) =>
    rowsBy<Row>(call, query, 'goods', 'quantity')[0]?.quantity ?? 0
  const colorName = call.db.value<string>(
    `SELECT specValues.name FROM skuSpecValues JOIN specValues ON specValues.id = propertyValueId
     JOIN specs ON specs.id = skuSpecValues.propertyId WHERE goodsId = ? AND specs.name = '颜色'`,
    goods.goodsId,
  )
  return done([
    {
      colorName: colorName ?? '',
      quantity: quantityOf(sold),
      rejectQuantity: quantityOf(returned),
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
