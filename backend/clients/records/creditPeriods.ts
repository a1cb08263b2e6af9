/*
 * Works out until when a sale may be paid, and whether a client is late. A client has a credit
 * rule of her own or follows the general one, and `settlementDate` turns such a rule and the time
 * of a sale into a day. Days are fixed in `settlementDates` by `keepSettlementDates`, and
 * `dueSales` prefers these to the present rule. Whoever changes a rule must therefore call
 * `keepSettlementDates` first, while the old rule can still be read.
 */
import type { Dayjs } from 'dayjs'
import type { CreditPeriodRule } from '@/features/clients/types'
import type { ClientRow } from '../../books/clients'
import { STATE } from '../../books/types'
import type { Database } from '../../frame/database'
import { refuse } from '../../frame/replies'
import { wallClock } from '../../frame/days'
import { readSetting } from '../../frame/settings'

export const FOLLOWS_GENERAL_RULE = 1
const FIXED_DAYS = 2
const MONTHLY = 3
const LAST_DAY = 99
const DAY = 'YYYY-MM-DD'

export function readGeneralRule(db: Database): CreditPeriodRule | undefined {
  const json = db.value<string>('SELECT json FROM generalCreditPeriod')
  return json === undefined ? undefined : JSON.parse(json)
}

/**
 * Day 31 becomes the 28th or 29th in February. `LAST_DAY` is above every month's length, so it
 * always gives the last day.
 */
const dayIn = (month: Dayjs, day: number) => month.date(Math.min(day, month.daysInMonth()))

/** The last day on which a sale of that time may be paid; none without a credit period. */
export function settlementDate(rule: CreditPeriodRule, businessTime: number): Dayjs | undefined {
  const day = wallClock(businessTime).startOf('day')
  if (rule.creditPeriodMode === FIXED_DAYS) return day.add(rule.creditPeriodDays ?? 0, 'day')
  // A rule that follows the general one also ends here, so the caller has to pick the general rule
  // beforehand.
  if (rule.creditPeriodMode !== MONTHLY) return undefined
  const month = day.startOf('month')
  // With a period that starts on the 26th, a sale on 10 March belongs to the one begun on 26
  // February.
  const beganLastMonth = day.isBefore(dayIn(month, rule.creditPeriodStartDay ?? 1))
  // For a start on the 26th, 1 month, month type 1 and settlement on the 5th this is 2. A sale on
  // 10 March is then due on 5 April, and one on 27 March on 5 May.
  const ahead = (rule.creditPeriodMonths ?? 1) + (rule.creditSettlementMonthType ?? 0)
  return dayIn(month.add(ahead - Number(beganLastMonth), 'month'), rule.creditSettlementDay ?? 1)
}

/** The client's sales, each with the day that was kept for it or else the day by her present rule. */
function dueSales(db: Database, client: ClientRow, condition: string) {
  const isEnabled = Number(readSetting(db, 'creditPeriodEnabled'))
  const rule = client.creditPeriodMode === FOLLOWS_GENERAL_RULE ? readGeneralRule(db) : client
  // `isKept` tells a sale that was kept without a day from one that was not kept yet. Both have a
  // null `day`.
  const sales = db.all<{ id: number; businessTime: number; isKept: number; day: string | null }>(
    `SELECT id, businessTime, documentId IS NOT NULL AS isKept, day
     FROM documentAmounts LEFT JOIN settlementDates ON documentId = id
     WHERE clientId = ?1 AND +kind = 'sale' AND ${condition}`,
    client.id,
  )
  const presentDay = (time: number) =>
    isEnabled && rule ? settlementDate(rule, time)?.format(DAY) : undefined
  // A sale kept without a day stays without one, whatever the rule says now.
  return sales.map(({ id, businessTime, isKept, day }) => ({
    id,
    day: (isKept ? day : presentDay(businessTime)) ?? null,
  }))
}

/** To be called before a rule changes: what is booked keeps the date that it was booked with. */
export function keepSettlementDates(
  db: Database,
  clients = db.all<ClientRow>('SELECT * FROM clients'),
): void {
  for (const client of clients) {
    for (const { id, day } of dueSales(
      db,
      client,
      `state = ${STATE.booked} AND documentId IS NULL`,
    )) {
      // A missing day is stored as well, or a later rule would give the sale one.
      db.insert('settlementDates', { documentId: id, day })
    }
  }
}

export function isOverdue(db: Database, client: ClientRow): boolean {
  if (!Number(readSetting(db, 'creditPeriodEnabled')) || client.balance <= 0) return false
  const today = wallClock().format(DAY)
  // `?1` is the client's id, which `dueSales` binds for its own condition.
  const isOpen = 'id IN (SELECT id FROM openOrders WHERE clientId = ?1 AND asked > 0)'
  // Days written as YYYY-MM-DD sort as text in order of time. A sale due today is not late yet.
  return dueSales(db, client, isOpen).some(({ day }) => day !== null && day < today)
}

function within(value: number | null | undefined, min: number, max: number): number {
  const isSound = value != null && Number.isInteger(value) && value >= min && value <= max
  return isSound ? value : refuse('账期参数不正确')
}

const dayOfMonth = (day?: number | null) => (day === LAST_DAY ? day : within(day, 1, 31))

/** The rule as it is stored: checked, and without the values that its mode does not use. */
export function creditPeriodColumns(rule: Partial<CreditPeriodRule>) {
  const mode = within(rule.creditPeriodMode ?? FOLLOWS_GENERAL_RULE, 0, MONTHLY)
  const isMonthly = mode === MONTHLY
  // A value that the mode needs must be there, or `within` refuses it. The others become null, so
  // leftovers of another mode do not count as a change when the record is saved.
  return {
    creditPeriodMode: mode,
    creditPeriodDays: mode === FIXED_DAYS ? within(rule.creditPeriodDays, 1, 365) : null,
    creditPeriodStartDay: isMonthly ? dayOfMonth(rule.creditPeriodStartDay) : null,
    creditPeriodMonths: isMonthly ? within(rule.creditPeriodMonths, 1, 12) : null,
    creditSettlementMonthType: isMonthly ? within(rule.creditSettlementMonthType, 0, 12) : null,
    creditSettlementDay: isMonthly ? dayOfMonth(rule.creditSettlementDay) : null,
  }
}
