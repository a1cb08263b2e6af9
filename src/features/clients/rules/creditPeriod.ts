/*
 * Words, edits, checks and previews the credit period that a client may have. A stored rule
 * becomes an edit in which each field has a value, and `toCreditPeriodRule` turns it back, with
 * null for what the chosen mode does not use. The option lists also decide which monthly values
 * are valid. The preview works on the edit directly, so it needs no stored rule.
 */
import { dateFormat } from '@/foundation/core/time/dates'
import type { Client, CreditPeriodRule } from '../types'

export const CreditPeriodMode = { off: 0, general: 1, fixedDays: 2, monthly: 3 } as const

/**
 * Longer than any month, so `dateInMonth` brings it down to the last day without a case of its
 * own.
 */
const LAST_DAY = 99

/** Without a rule of her own the company's holds, whatever else her record says. */
export const hasRuleOfHerOwn = ({ creditPeriodInfo }: Pick<Client, 'creditPeriodInfo'>) =>
  !!creditPeriodInfo?.dedicatedRuleExists &&
  creditPeriodInfo.dedicatedRuleMode !== CreditPeriodMode.general

/** A rule while it is edited: it keeps the values of the kinds that are not chosen. */
interface CreditPeriodEdit {
  mode: number
  /**
   * Kept as text while it is typed; `toCreditPeriodRule` makes the number.
   */
  days: string
  startDay: number
  months: number
  /**
   * Months from the one in which the next period would begin, 0 to 12.
   */
  settlementMonthType: number
  settlementDay: number
}

const upTo = (last: number) => Array.from({ length: last }, (_, index) => index + 1)
const dayLabel = (day: number) => (day === LAST_DAY ? '最后一天' : `${day}日`)
/**
 * Only 0 and 1 have names of their own; 2 falls through to 未来2个月.
 */
const monthLabel = (ahead: number) => ['当月', '次月'][ahead] ?? `未来${ahead}个月`

const options = (values: number[], text: (value: number) => string) =>
  values.map((value) => ({ value, text: text(value) }))

export const dayOptions = options([...upTo(31), LAST_DAY], (day) => `每月${dayLabel(day)}`)
export const monthOptions = options(upTo(12), (months) => `${months}个月`)
export const settlementMonthOptions = options([0, ...upTo(12)], monthLabel)

/** Empty for a rule that is incomplete or only points to the general one. */
export function creditPeriodSummary(rule: Partial<CreditPeriodRule> = {}): string {
  const { creditPeriodMode: mode, creditPeriodDays: days, creditPeriodMonths: months } = rule
  const { creditPeriodStartDay: start, creditSettlementMonthType: ahead } = rule
  const { creditSettlementDay: day } = rule
  if (mode === CreditPeriodMode.off) return '关闭'
  if (mode === CreditPeriodMode.fixedDays) return days ? `单据日期后${days}天` : ''
  // `ahead` is compared with null because 0 is a valid month choice, whereas a 0 in the others
  // means that nothing is set.
  if (mode !== CreditPeriodMode.monthly || !start || !months || ahead == null || !day) return ''
  const settlement = monthLabel(ahead) + dayLabel(day)
  return `每月${dayLabel(start)}开始，账期${months}个月，账期结束后${settlement}为结算日`
}

export function toCreditPeriodEdit(rule: Partial<CreditPeriodRule> = {}): CreditPeriodEdit {
  const { creditPeriodMode: mode = CreditPeriodMode.off } = rule
  // A rule that points to the general one opens as off. `||` turns a stored null or 0 into 1, but
  // the settlement month uses `??`, since its 0 must survive.
  return {
    mode: mode === CreditPeriodMode.general ? CreditPeriodMode.off : mode,
    days: String(rule.creditPeriodDays || 1),
    startDay: rule.creditPeriodStartDay || 1,
    months: rule.creditPeriodMonths || 1,
    settlementMonthType: rule.creditSettlementMonthType ?? 0,
    settlementDay: rule.creditSettlementDay || 1,
  }
}

/**
 * The pattern rules out signs, fractions, blanks and leading zeros, so `Number` only has to check
 * the upper end.
 */
export const isValidFixedDays = (days: string) => /^[1-9]\d*$/.test(days) && Number(days) <= 365

const isOffered = (value: number, offered: { value: number }[]) =>
  offered.some((option) => option.value === value)

/**
 * A value passes only if the form offers it: day 31 or 99 does, day 45 does not.
 */
export const isValidMonthly = (edit: CreditPeriodEdit) =>
  isOffered(edit.startDay, dayOptions) &&
  isOffered(edit.months, monthOptions) &&
  isOffered(edit.settlementMonthType, settlementMonthOptions) &&
  isOffered(edit.settlementDay, dayOptions)

/**
 * Values kept from other kinds are not passed on: mode 2 with days '30' and start day 25 gives 30
 * days and a start day of null.
 */
export function toCreditPeriodRule(edit: CreditPeriodEdit): Required<CreditPeriodRule> {
  const isMonthly = edit.mode === CreditPeriodMode.monthly
  return {
    creditPeriodMode: edit.mode,
    creditPeriodDays: edit.mode === CreditPeriodMode.fixedDays ? Number(edit.days) : null,
    creditPeriodStartDay: isMonthly ? edit.startDay : null,
    creditPeriodMonths: isMonthly ? edit.months : null,
    creditSettlementMonthType: isMonthly ? edit.settlementMonthType : null,
    creditSettlementDay: isMonthly ? edit.settlementDay : null,
  }
}

/** The month may run past December. A day past the month's end falls on its last. */
function dateInMonth(year: number, month: number, day: number): Date {
  // Day 0 of the following month is the last of this one. For day 31 in February 2025 that gives
  // 28; without the limit, `Date` would run on into March.
  return new Date(year, month, Math.min(day, new Date(year, month + 1, 0).getDate()))
}

/** The periods that start in each month of the year, with their settlement dates. */
export function previewMonthly(edit: CreditPeriodEdit, year: number) {
  const text = (date: Date) => dateFormat(date, 'yyyy-MM-dd')
  return Array.from({ length: 12 }, (_, month) => {
    const nextMonth = month + edit.months
    const start = dateInMonth(year, month, edit.startDay)
    // A period ends the day before the next would start. The next start is fitted into its month
    // first, and only then is a day taken off: from 1 April, `setDate(0)` goes back to 31 March.
    const end = dateInMonth(year, nextMonth, edit.startDay)
    end.setDate(end.getDate() - 1)
    const settlement = dateInMonth(year, nextMonth + edit.settlementMonthType, edit.settlementDay)
    return { period: `${text(start)} ~ ${text(end)}`, settlementDate: text(settlement) }
  })
}
