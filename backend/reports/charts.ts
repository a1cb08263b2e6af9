/*
 * Answers three charts: sales day by day, goods ranked by profit, and the turnover of stock in a
 * month. Each handler builds its query from `salesOf`, lets `groupLines` write the SQL, and shapes
 * the rows in code. Sales and returns are counted together. The last two also grade their overall
 * figure with `levelOf`.
 */
import { groupLines, type LineQuery, sumLines } from '../books/lineReport'
import { type Call, endpoint } from '../frame/area'
import { momentOf, readTime, wallClock } from '../frame/days'
import { refuse } from '../frame/replies'

const TOP = 10
const DAY_FORMAT = 'YYYY-MM-DD'
const MAX_DAYS = 400

const salesOf = ({ user }: Call, filters: LineQuery['filters']): LineQuery => ({
  kinds: ['sale', 'saleReturn'],
  counts: 'out',
  user,
  filters,
})

/** 1 is the best. */
const levelOf = (rate: number, good: number, fair: number) => {
  // Both bounds belong to the better level: with 30 and 15, a rate of 30 gives 1, 15 gives 2 and
  // 14.9 gives 3.
  if (rate >= good) return 1
  return rate >= fair ? 2 : 3
}

/** A row for each day, also for those without sales. */
function salesByDay(call: Call) {
  const { db, input } = call
  // Without either time both ends fall on the present moment, and the loop below still gives one
  // row, for today.
  const begin = readTime(input, 'createTimeBegin') ?? Date.now()
  const end = readTime(input, 'createTimeEnd') ?? Date.now()
  const goodsSn = input.text('goodsSn')
  const { sql, values } = groupLines(salesOf(call, { begin, end, goodsSn }), 'day', [
    ...(['quantity', 'trueAmount', 'grossProfit', 'grossProfitRate'] as const),
  ])
  // The figures may be null on a day that has a row, which is why profit and rate are passed on as
  // they are below, and become 0 only where the day has no row.
  type Day = Record<'quantity' | 'trueAmount' | 'grossProfit' | 'grossProfitRate', number | null>
  const byDay = new Map(db.all<Day & { day: string }>(sql, values).map((row) => [row.day, row]))

  const rows = []
  let day = wallClock(begin).startOf('day')
  // Steps by calendar day from the start of the first one, so a period that begins at 15:00 still
  // gets that day's row. `end` itself is excluded, and `MAX_DAYS` cuts a long period short by
  // dropping its latest days.
  for (; momentOf(day) < end && rows.length < MAX_DAYS; day = day.add(1, 'day')) {
    const calDate = day.format(DAY_FORMAT)
    const sold = byDay.get(calDate)
    rows.push({
      calDate,
      amount: sold?.trueAmount ?? 0,
      quantity: sold?.quantity ?? 0,
      sumGrossProfit: sold ? sold.grossProfit : 0,
      avgGrossProfitRate: sold ? sold.grossProfitRate : 0,
    })
  }
  return { rows }
}

function profitRanking(call: Call) {
  const { db, input } = call
  const begin = readTime(input, 'beginTime')
  const end = readTime(input, 'endTime')
  const query = salesOf(call, { begin, end })
  // Runs the same grouping with another order for each list. The limit is added to the finished
  // SQL, so the ordering has to be part of it already.
  const ranked = (column: 'grossProfit' | 'grossProfitRate', descending: boolean) => {
    const order = [{ column, descending }]
    const { sql, values } = groupLines(query, 'goods', ['grossProfit', 'grossProfitRate'], order)
    return db
      .all<{ goodsName: string; grossProfit: number; grossProfitRate: number }>(
        `${sql} LIMIT ${TOP}`,
        values,
      )
      .map(({ goodsName, grossProfit, grossProfitRate }) => ({
        goodName: goodsName,
        profit: Math.round(grossProfit * 100) / 100,
        profitRate: Math.round(grossProfitRate * 100) / 10_000,
      }))
  }
  // Rates are percentages up to here. `levelOf` takes them as such, while the reply wants
  // fractions with four places: 23.456 becomes 0.2346.
  const { grossProfit, grossProfitRate } = sumLines(db, query, 'grossProfit', 'grossProfitRate')
  return {
    saleProfitTotal: {
      totalProfit: Math.round(grossProfit * 100) / 100,
      profitRateAvg: Math.round(grossProfitRate * 100) / 10_000,
    },
    profitReportLevel: levelOf(grossProfitRate, 30, 15),
    profitByGoodsTop10: ranked('grossProfit', true),
    profitRateByGoodsTop10: ranked('grossProfitRate', true),
    profitByGoodsDown10: ranked('grossProfit', false),
    profitRateByGoodsDown10: ranked('grossProfitRate', false),
  }
}

/** What was sold in a month, against the mean of its first and its last stock. */
function turnover(call: Call) {
  const { db, input } = call
  // Only the month in which `endTime` falls matters; its day and hour are dropped.
  const month = wallClock(readTime(input, 'endTime') ?? refuse('缺少参数 endTime')).startOf('month')
  const [begin, end] = [momentOf(month), momentOf(month.add(1, 'month'))]
  const { sql, values } = groupLines(salesOf(call, { begin, end }), 'goods', ['quantity'])
  // A move before the month counts twice, one within it once, and a later one not at all; half the
  // sum is the mean of both stocks. With 100 stored in before and 40 taken out during the month,
  // (200 - 40) / 2 = 80, the mean of 100 and 60. Goods whose mean is not above 0 are left out. The
  // SQL takes `:begin` and `:end` from the values that `groupLines` gives.
  const rows = db.all<{ goodName: string; goodsSn: string; quantity: number; mean: number }>(
    `WITH sold AS (${sql}), held AS (
      SELECT goodsId, total(number * ((businessTime < :begin) + (businessTime < :end))) / 2 AS mean
      FROM stockMoves JOIN documents ON documents.id = documentId GROUP BY goodsId)
    SELECT goodsName AS goodName, goodsSn, quantity, mean
    FROM sold JOIN held USING (goodsId) WHERE mean > 0`,
    values,
  )
  const total = (name: 'quantity' | 'mean') => rows.reduce((sum, row) => sum + row[name], 0)
  const rateOf = (quantity: number, mean: number) =>
    mean > 0 ? Math.round((quantity / mean) * 10_000) / 10_000 : 0
  const rated = rows
    .map(({ goodName, goodsSn, quantity, mean }) => ({
      goodName,
      goodsSn,
      turnoverRate: rateOf(quantity, mean),
    }))
    .sort((a, b) => b.turnoverRate - a.turnoverRate)
  // Divides the sums instead of averaging the rates, so goods with little stock weigh little: 90
  // of 100 and 1 of 1 give 91 / 101 = 0.901, not 0.95.
  const average = rateOf(total('quantity'), total('mean'))
  return {
    goodsTurnOverRateTop10: rated.slice(0, TOP),
    goodsTurnOverRateDown10: rated.slice(-TOP).reverse(),
    goodsTurnOverRateAvg: { turnOverRateAvg: average },
    turnOverRateLevel: levelOf(average, 0.5, 0.2),
  }
}

export const chartEndpoints = [
  endpoint(
    '/admin/inner/finance/banlance/record/saleVolumeByDay.ac',
    'totalSaleReportView',
    salesByDay,
  ),
  endpoint(
    '/admin/inner/report/sale/profitReportTopByGoodsJSON.ac',
    'goodsManPurchasePrice',
    profitRanking,
  ),
  endpoint('/report-zel/sale/getGoodsTurnOverRate.ac', 'goodsStoredView', turnover),
]
