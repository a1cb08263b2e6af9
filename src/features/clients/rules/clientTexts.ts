/*
 * Words a client's last purchase, debt limit and credit period for display, with a fixed text
 * where there is nothing to tell. Both purchase texts count calendar days up to the `now` that the
 * caller hands in, not spans of 24 hours.
 */
import { lbCurrency } from '@/foundation/core/numbers/money'
import { calendarDaysBetween, toDayjs } from '@/foundation/core/time/dates'
import type { Client } from '../types'
import { creditPeriodSummary, hasRuleOfHerOwn } from './creditPeriod'

const NOT_SET = '未设置'
const NEVER_BOUGHT = '未购买过'
const LONG_AGO_DAYS = 90

/** How long ago she last bought, for her row in the list. */
export function formatMsgTime(time: number | undefined, now: number) {
  if (!time) return { text: NEVER_BOUGHT, isLongAgo: false }
  const days = calendarDaysBetween(time, now)
  // A purchase dated after today gives a negative count and reads as today.
  return { text: days > 0 ? `${days}天前` : '今天', isLongAgo: days >= LONG_AGO_DAYS }
}

/** The same with its date, for her detail. */
export function lastPurchaseText(time: number | undefined, now: number): string {
  if (!time) return NEVER_BOUGHT
  const days = calendarDaysBetween(time, now)
  return days > 0 ? `${days}天（${toDayjs(time).format('YYYY-M-D')}）` : '今天'
}

export function getClientDebtLimitInform(own: number | null | undefined, ofCompany?: number) {
  // Only null and undefined fall through to the company's limit; 0 is shown as an amount.
  if (own != null) return lbCurrency(own)
  return ofCompany === undefined ? NOT_SET : `默认系统配置中的额度:${lbCurrency(ofCompany)}`
}

export const clientDedicatedCreditPeriodSummaryText = (client: Partial<Client>) =>
  (hasRuleOfHerOwn(client) && creditPeriodSummary(client)) || NOT_SET
