import { isRecord } from '@/foundation/core/keyValueStore'
import { toDayjs } from '@/foundation/core/time/dates'

/** `timePeriod` is the name that the sale report has for it. */
export const DATE_RANGE = [
  { value: 1, text: '今日数据', timePeriod: 'today' },
  { value: 2, text: '昨日数据', timePeriod: 'yesterday' },
  { value: 3, text: '本周数据', timePeriod: 'theWeek' },
  { value: 4, text: '本月数据', timePeriod: 'theMonth' },
  { value: 5, text: '本季数据', timePeriod: 'theQuarter' },
  { value: 6, text: '本年数据', timePeriod: 'theYear' },
] as const

export const [TODAY] = DATE_RANGE

export const periodOf = (value: number) => DATE_RANGE.find((each) => each.value === value)

/** The end is the first moment that does not belong to it. Weeks start on Monday. */
export function getDateRange(value: number, now = Date.now()) {
  const today = toDayjs(now).startOf('day')
  const { timePeriod } = periodOf(value) ?? TODAY
  const firstDay = {
    today,
    yesterday: today.subtract(1, 'day'),
    theWeek: today.subtract((today.day() + 6) % 7, 'day'),
    theMonth: today.startOf('month'),
    theQuarter: today.startOf('month').subtract(today.month() % 3, 'month'),
    theYear: today.startOf('year'),
  }[timePeriod]
  const end = timePeriod === 'yesterday' ? today : today.add(1, 'day')
  return { beginTime: firstDay.valueOf(), endTime: end.valueOf() }
}

export interface FigureSettings {
  selectDateText: string
  selectDateValue: number
  isShowRate: boolean
  isShowData: boolean
  isShowSaleStatistics: boolean
  isShowClientStatistics: boolean
  isShowGoodsStatistics: boolean
}

/** For a user who has stored none. */
export const firstSettings = (
  holds: (right: 'sale' | 'purchase' | 'storehouse') => boolean,
): FigureSettings => ({
  selectDateText: TODAY.text,
  selectDateValue: TODAY.value,
  isShowRate: false,
  isShowData: true,
  isShowSaleStatistics: holds('sale'),
  isShowClientStatistics: holds('sale'),
  isShowGoodsStatistics: holds('purchase') || holds('storehouse'),
})

/** Nothing for a document that is missing or damaged. */
export function storedSettings(stored: unknown): FigureSettings | undefined {
  if (!isRecord(stored)) return undefined
  const period = periodOf(Number(stored.selectDateValue))
  return {
    selectDateText: period ? String(stored.selectDateText || period.text) : TODAY.text,
    selectDateValue: (period ?? TODAY).value,
    isShowRate: !!stored.isShowRate,
    isShowData: !!stored.isShowData,
    isShowSaleStatistics: !!stored.isShowSaleStatistics,
    isShowClientStatistics: !!stored.isShowClientStatistics,
    isShowGoodsStatistics: !!stored.isShowGoodsStatistics,
  }
}

export interface Figure {
  field: string
  label: string
  kind: 'money' | 'quantity' | 'count'
  /** It tells of purchase prices. */
  isCost?: true
}

/** In the order in which they are loaded. The first figure of a group is shown large. */
export const FIGURE_GROUPS = [
  {
    name: 'salesOverview',
    text: '销售',
    flag: 'isShowSaleStatistics',
    figures: [
      { field: 'saleAmount', label: '销售额', kind: 'money' },
      { field: 'collectedAmount', label: '已收款', kind: 'money' },
      { field: 'grossProfit', label: '毛利', kind: 'money', isCost: true },
      { field: 'mainQuantity', label: '销量', kind: 'count' },
    ],
  },
  {
    name: 'clientOverview',
    text: '客户',
    flag: 'isShowClientStatistics',
    figures: [
      { field: 'consumerNumber', label: '消费客户', kind: 'count' },
      { field: 'newClientNumber', label: '新增客户', kind: 'count' },
      { field: 'reConsumerNumber', label: '复购客户', kind: 'count' },
      { field: 'rechargeClientNumber', label: '充值客户', kind: 'count' },
    ],
  },
  {
    name: 'goodsOverview',
    text: '库存',
    flag: 'isShowGoodsStatistics',
    figures: [
      { field: 'storeCostPriceTotal', label: '库存成本', kind: 'money', isCost: true },
      { field: 'storeTotalNumber', label: '库存总量', kind: 'quantity' },
      { field: 'storeWarnCount', label: '预警商品', kind: 'count' },
      { field: 'purchaseNumber', label: '采购数量', kind: 'quantity' },
    ],
  },
] as const satisfies { name: string; text: string; flag: keyof FigureSettings; figures: Figure[] }[]

export type FigureGroup = (typeof FIGURE_GROUPS)[number]

/** A group's figures and their `…GrowthRate` companions, as sent. */
export type Overview = Record<string, number | string | null | undefined>

/** "↑25.3%". A rate of 0 is none, and one in the thousands has no room for decimals. */
export function rateText(sent: Overview[string]): string {
  const rate = parseFloat(String(sent))
  const size = Math.abs(rate)
  return rate ? `${rate > 0 ? '↑' : '↓'}${size < 1000 ? size : Math.round(size)}%` : ''
}
