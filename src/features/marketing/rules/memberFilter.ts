import type { ClientTag } from '@/features/clients/types'
import { DAY } from '@/foundation/core/time/clock'
import type { NumberRange } from '@/foundation/widgets'
import type { Condition } from '../crowds/types'
import { datesBetween } from './crowdRules'

/** Dates, with the quick span that they were chosen as. */
export interface Span extends NumberRange {
  /** How many days back from now; 0 for today. */
  days?: number
}

/** By what the members of a crowd can be narrowed. The keys are the conditions' fields. */
export interface MemberFilter {
  /** Clients without a visit for that many days. */
  withoutVisitTime?: number
  lastVisitTime: Span
  ordersBusinessTime: Span
  rulesClientTag: ClientTag[]
  rulesClientItem: ClientTag[]
  clientBalance: NumberRange
  ordersAmount: NumberRange
  clientCreateTime: Span
}

export const noFilter = (): MemberFilter => ({
  lastVisitTime: {},
  ordersBusinessTime: {},
  rulesClientTag: [],
  rulesClientItem: [],
  clientBalance: {},
  ordersAmount: {},
  clientCreateTime: {},
})

/** The dates of a quick span, by the clock. */
export const spanOf = (days: number, now: number): Span => ({
  days,
  min: now - days * DAY,
  max: now,
})

/** A lone bound of money stands for both. A bound of 0 counts as open. */
const closed = ({ min, max }: NumberRange): NumberRange =>
  min || max ? { min: min || max, max: max || min } : {}

export const withClosedRanges = (filter: MemberFilter): MemberFilter => ({
  ...filter,
  clientBalance: closed(filter.clientBalance),
  ordersAmount: closed(filter.ordersAmount),
})

const idsOf = (chosen: ClientTag[]) => chosen.map(({ id }) => id)
const boundsOf = ({ min, max }: NumberRange) => (min && max ? [min, max] : [])

export function toConditions(filter: MemberFilter, searchKey = ''): Condition[] {
  const conditions: Record<string, Condition['values']> = {
    withoutVisitTime: filter.withoutVisitTime ? [filter.withoutVisitTime] : [],
    lastVisitTime: datesBetween(filter.lastVisitTime),
    ordersBusinessTime: datesBetween(filter.ordersBusinessTime),
    rulesClientTag: idsOf(filter.rulesClientTag),
    rulesClientItem: idsOf(filter.rulesClientItem),
    clientBalance: boundsOf(filter.clientBalance),
    ordersAmount: boundsOf(filter.ordersAmount),
    clientCreateTime: datesBetween(filter.clientCreateTime),
    searchKey: searchKey ? [searchKey] : [],
  }
  return Object.entries(conditions).flatMap(([field, values]) =>
    values.length > 0 ? [{ field, values }] : [],
  )
}
