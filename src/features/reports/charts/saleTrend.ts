/*
 * Turns sold days into a chart: amounts and profits as stacked bars, quantities as a line on the
 * second axis. Places and values follow the order of `days`, so they match by position. The right
 * to see costs is asked for on each call; where it is given, a day without a profit figure counts
 * as 0.
 */
import type { SoldDay } from '@/domain/goods/api/statistics'
import { cut } from '@/foundation/core/numbers/exact'
import { lbCurrency } from '@/foundation/core/numbers/money'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { dateFormat } from '@/foundation/core/time/dates'
import type { Chart } from '@/foundation/widgets'
import { seesCosts } from '../seesCosts'
import { amountTick, quantityTick } from './rules'

/** Who may not see costs is told no profits. They are then left out, and not drawn as 0. */
export function saleTrend(days: readonly SoldDay[]): Chart {
  // Both money series share this formatter, and only the amount reaches `lbCurrency`, whatever
  // else a caller passes.
  const text = (amount: number) => lbCurrency(amount)
  return {
    places: days.map(({ calDate }) => dateFormat(calDate, 'dd')),
    series: [
      {
        name: '销售额',
        kind: 'bar',
        isStacked: true,
        text,
        values: days.map(({ amount }) => amount),
      },
      {
        name: '毛利',
        kind: 'bar',
        isStacked: true,
        text,
        values: seesCosts() ? days.map(({ sumGrossProfit = 0 }) => sumGrossProfit) : [],
      },
      {
        name: '销量',
        kind: 'line',
        usesSecondAxis: true,
        values: days.map(({ quantity }) => cut(quantity, ServerConfig.quantityPrecision)),
      },
    ],
    axes: [
      { name: `销售额(${ServerConfig.currencySymbol})`, label: amountTick },
      { name: '销售量', label: quantityTick },
    ],
  }
}
