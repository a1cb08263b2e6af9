/*
 * Fetches the figures for the profit and turnover charts and brings both replies into one shape:
 * an average, a level and lists of named rates. Times go out with their zone. Missing averages and
 * levels become undefined, so a chart can tell them from a real 0, while missing lists become
 * empty.
 */
import { diraServices, figuresOf } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { type DateLike, toDayjs } from '@/foundation/core/time/dates'

/** Local time with its zone, as all charts ask: "2024-03-01T00:00:00.000+0800". */
export const zonedTime = (time: DateLike) => toDayjs(time).format('YYYY-MM-DDTHH:mm:ss.SSSZZ')

export interface RatedGoods {
  name: string
  profit: number
  /** A fraction. */
  rate: number
}

/**
 * The order matters: the lists are returned in this order and found by position, so index 0 is the
 * top ten by profit and index 3 the lowest ten by rate.
 */
const PROFIT_LISTS = [
  'profitByGoodsTop10',
  'profitRateByGoodsTop10',
  'profitByGoodsDown10',
  'profitRateByGoodsDown10',
] as const

interface ProfitRow {
  goodName: string
  profit: number
  profitRate: number
}

export async function getProfitRanking(begin: number, end: number) {
  const reply = figuresOf(
    await diraServices.post<
      Record<(typeof PROFIT_LISTS)[number], ProfitRow[]> & {
        saleProfitTotal: { profitRateAvg: number; totalProfit: number }
        profitReportLevel: number
      }
    >('/admin/inner/report/sale/profitReportTopByGoodsJSON.ac', {
      beginTime: zonedTime(begin),
      endTime: zonedTime(end),
    }),
  )
  // Null becomes undefined here, but a real 0 is kept, which a plain falsy test would lose.
  return {
    averageRate: reply.saleProfitTotal?.profitRateAvg ?? undefined,
    totalProfit: reply.saleProfitTotal?.totalProfit ?? undefined,
    level: reply.profitReportLevel ?? undefined,
    /** In the order of the kinds that the user chooses among. */
    lists: PROFIT_LISTS.map((name) =>
      (reply[name] ?? []).map((goods): RatedGoods => ({
        name: goods.goodName ?? '',
        profit: goods.profit ?? 0,
        rate: goods.profitRate ?? 0,
      })),
    ),
  }
}

interface TurnedGoods {
  goodName: string
  goodsSn: string
  turnoverRate: number
}

export async function getTurnover(month: number) {
  // Unlike the profit ranking, this request goes to a full address on the cloud server and passes
  // ignoreError.
  const reply = figuresOf(
    await diraServices.fullPathHttpPost<{
      goodsTurnOverRateTop10: TurnedGoods[]
      goodsTurnOverRateDown10: TurnedGoods[]
      goodsTurnOverRateAvg: { turnOverRateAvg: number }
      turnOverRateLevel: number
    }>(
      `${ServerConfig.cloudServer}/report-zel/sale/getGoodsTurnOverRate.ac`,
      { endTime: zonedTime(month) },
      { ignoreError: true },
    ),
  )
  // The best ten come first, then the lowest ten. Name and number are joined by a bar, as in
  // "苹果|A1", so goods of the same name stay distinct.
  const lists = [reply.goodsTurnOverRateTop10, reply.goodsTurnOverRateDown10]
  return {
    averageRate: reply.goodsTurnOverRateAvg?.turnOverRateAvg ?? undefined,
    level: reply.turnOverRateLevel ?? undefined,
    lists: lists.map((list) =>
      (list ?? []).map((goods) => ({
        name: `${goods.goodName ?? ''}|${goods.goodsSn ?? ''}`,
        rate: goods.turnoverRate ?? 0,
      })),
    ),
  }
}
