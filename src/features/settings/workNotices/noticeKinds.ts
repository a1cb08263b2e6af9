import type { NoticeModel } from './types'

const TITLES: Record<NoticeModel, Record<number, string>> = {
  1: {
    1: '每日经营概况',
    2: '库存预警消息推送',
    3: 'Brindle新订单通知',
    4: 'Brindle订单收货通知',
    5: '撤销单据通知',
    6: '盘点差异通知',
    16: '临期商品通知',
  },
  2: { 7: '客户流失通知', 17: '新增客户通知' },
}

/** Empty for a kind that this version does not know. */
export const noticeTitle = (model: NoticeModel, noticeType: number) =>
  TITLES[model][noticeType] ?? ''

const THRESHOLDS: Record<number, { label: string; hint: string }> = {
  7: { label: '未购买天数', hint: '客户超过这些天没有购买时通知' },
  17: { label: '注册天数', hint: '客户注册满这些天时通知，不填则马上通知' },
}

/** What the days of a notice on clients count. */
export const thresholdOf = (noticeType: number) => THRESHOLDS[noticeType]

export const CHANNELS = [
  { value: 1, text: 'App推送' },
  { value: 2, text: '微信公众号' },
  { value: 3, text: '短信' },
]

export const SOURCES = [
  { value: 1, text: '门店新增' },
  { value: 2, text: '微商城注册' },
]

const MOST_DAYS = 99_999

/** The days as they are kept, and what was wrong with them. */
export function checkedDays(typed: number | null | undefined): {
  days: number | null
  problem?: string
} {
  if (typed == null) return { days: null }
  if (typed < 0) return { days: 0, problem: '天数不能少于0' }
  if (typed > MOST_DAYS) return { days: MOST_DAYS, problem: '天数不能大于99999' }
  return { days: Math.trunc(typed) }
}
