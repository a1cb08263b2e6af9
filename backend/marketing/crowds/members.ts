/*
 * Works out which active clients meet a list of conditions. findMembers looks up each condition's
 * field in TESTS and builds a test from its values, then loads the clients with their sale and
 * visit figures in one query and keeps those that pass. Tests that need other tables fetch the
 * matching ids while they are built, so no query runs per client. `values` is read by position,
 * and its meaning depends on the field: a range, a number of days, a list of ids or a search text.
 */
import type { Condition } from '@/features/marketing/crowds/types'
import type { ClientRow } from '../../books/clients'
import type { User } from '../../frame/area'
import type { Database } from '../../frame/database'
import { daysAgo, wallClock } from '../../frame/days'
import { holds, initialsOf } from '../../frame/words'
import { numbersAsSeenBy } from '../../clients/records/read'

/** A client with all that a crowd can ask of her. */
export interface CrowdClient extends ClientRow {
  /**
   * Null without a sale in state 2, whereas the count and the amount are then 0.
   */
  lastBusinessTime: number | null
  lastVisitTime: number | null
  ordersCount: number
  ordersAmount: number
}

/**
 * The left joins keep clients who have neither bought nor been visited. Rounding removes the noise
 * of float sums: 0.1 + 0.2 gives 0.30000000000000004, which would miss an upper bound of 0.3.
 */
const SQL = `
  WITH trades AS (
    SELECT clientId, max(businessTime) AS lastBusinessTime, count(*) AS ordersCount,
      round(total(needAmount), 6) AS ordersAmount
    FROM documentAmounts WHERE kind = 'sale' AND state = 2 AND clientId IS NOT NULL GROUP BY clientId
  ), visits AS (SELECT clientId, max(visitTime) AS lastVisitTime FROM clientVisits GROUP BY clientId)
  SELECT clientBooks.*, lastBusinessTime, lastVisitTime, coalesce(ordersCount, 0) AS ordersCount,
    coalesce(ordersAmount, 0) AS ordersAmount
  FROM clientBooks LEFT JOIN trades ON trades.clientId = clientBooks.id
  LEFT JOIN visits ON visits.clientId = clientBooks.id
  WHERE status = 1 ORDER BY clientBooks.id`

interface Question {
  db: Database
  user: User
  values: (string | number)[]
}

type Test = (client: CrowdClient) => boolean

/**
 * Both ends are included. A missing bound becomes NaN, against which each comparison is false, so
 * nobody passes.
 */
const within = (value: number, [lower, upper]: (string | number)[]) =>
  value >= Number(lower) && value <= Number(upper)

/**
 * Takes its arguments in three steps: the reader when TESTS is set up, the values once per
 * condition, and the client once per row.
 */
const figure =
  (read: (client: CrowdClient) => number) =>
  ({ values }: Question): Test =>
  (client) =>
    within(read(client), values)

/**
 * Numbers are taken as milliseconds and text is parsed as a date. A missing or unreadable value
 * gives NaN.
 */
const moment = (value: string | number | undefined) =>
  typeof value === 'number' ? value : Date.parse(value ?? '')

const time =
  (read: (client: CrowdClient) => number | null) =>
  ({ values: [begin, end] }: Question): Test =>
  (client) => {
    const at = read(client)
    return at !== null && at >= moment(begin) && at <= moment(end)
  }

/**
 * Infinity fails a finite upper bound, as in ordersBusinessDays, and passes a lower one, as in
 * withoutVisitTime.
 */
const daysSince = (at: number | null) => (at === null ? Infinity : daysAgo(at))

/** Days until the next birthday. One on 29 February is kept on 1 March in other years. */
function daysToBirthday(birthday: number | null): number {
  if (!birthday) return Infinity
  const today = wallClock().startOf('day')
  const born = wallClock(birthday)
  // Going to 1 January first keeps a day such as the 31st from clashing with a shorter month. The
  // day is then added: 29 February is 1 February plus 28 days, which is 1 March in a common year.
  const inYear = (year: number) =>
    today
      .year(year)
      .month(0)
      .date(1)
      .month(born.month())
      .add(born.date() - 1, 'day')
  const next = inYear(today.year())
  // A birthday today gives 0, since it isn't before the start of today; yesterday's counts towards
  // next year.
  return (next.isBefore(today) ? inYear(today.year() + 1) : next).diff(today, 'day')
}

const clientsWhere = (db: Database, sql: string, ...values: (string | number)[]): Test => {
  const ids = new Set(db.all<{ clientId: number }>(sql, ...values).map(({ clientId }) => clientId))
  return ({ id }) => ids.has(id)
}

const TESTS: Record<string, (question: Question) => Test> = {
  ordersBusinessDays: figure(({ lastBusinessTime }) => daysSince(lastBusinessTime)),
  // Asks whether some sale fell within the period, whereas ordersBusinessDays looks at the last
  // sale alone.
  ordersBusinessTime: ({ db, values: [begin, end] }) =>
    clientsWhere(
      db,
      `SELECT DISTINCT clientId FROM documents
       WHERE kind = 'sale' AND state = 2 AND businessTime BETWEEN ? AND ?`,
      moment(begin) || 0,
      moment(end) || 0,
    ),
  ordersAmount: figure(({ ordersAmount }) => ordersAmount),
  ordersCount: figure(({ ordersCount }) => ordersCount),
  clientBalance: figure(({ balance }) => balance),
  clientScore: figure(({ score }) => score),
  // With 7, birthdays from today up to seven days ahead pass.
  birthday:
    ({ values: [days] }) =>
    ({ birthday }) =>
      daysToBirthday(birthday) <= Number(days),
  clientCreateTime: time(({ createTime }) => createTime),
  lastVisitTime: time(({ lastVisitTime }) => lastVisitTime),
  // A client who was never visited passes for any finite number of days.
  withoutVisitTime:
    ({ values: [days] }) =>
    ({ lastVisitTime }) =>
      daysSince(lastVisitTime) >= Number(days),
  // A client without a clientItem counts as 0, so the value 0 selects her.
  rulesClientItem:
    ({ values }) =>
    ({ clientItem }) =>
      values.map(Number).includes(clientItem ?? 0),
  // One of the tags is enough; a client needn't have them all.
  rulesClientTag: ({ db, values }) =>
    clientsWhere(
      db,
      'SELECT clientId FROM clientTagRelations WHERE tagId IN (SELECT value FROM json_each(?))',
      JSON.stringify(values.map(Number)),
    ),
  searchKey:
    ({ user, values: [words] }) =>
    (client) => {
      // Searches the numbers as this user sees them, so a match doesn't depend on digits withheld
      // from her.
      const { cellphone, phone } = numbersAsSeenBy(user, client)
      const searched = [client.clientName, cellphone, phone, initialsOf(client.clientName)]
      return searched.some((text) => holds(text, String(words)))
    },
}

/** The active clients that meet every condition. An unknown one narrows nothing. */
export function findMembers(db: Database, user: User, conditions: Condition[]): CrowdClient[] {
  // A condition with empty `values` is dropped like an unknown one. If none is left, every active
  // client is returned.
  const tests = conditions.flatMap(({ field, values }) => {
    const test = Object.hasOwn(TESTS, field) && values.length > 0 && TESTS[field]
    return test ? [test({ db, user, values })] : []
  })
  return db.all<CrowdClient>(SQL).filter((client) => tests.every((test) => test(client)))
}
