/*
 * Converts shelf lives and expiry warnings between the unit a user types and the hours that are
 * stored, using the factor of a ShelfLifeTypeList entry. The checkers keep null as null hours and
 * report bad input as a fault beside a number, instead of throwing.
 */
import { ShelfLifeTypeList } from '@/foundation/core/time/shelfLife'
import { toNumber } from '@/foundation/core/numbers/exact'
import type { Figure } from '../../types'
import { isSet } from '../unitPrices'

const MAX_SHELF_LIFE_HOURS = 876_000
/**
 * Counts typed units, not hours: it is applied before the factor of spanUnitOf.
 */
const MAX_WARNING = 99_999

/** A shelf life or an expiry warning as it is stored, and what was wrong with the typed one. */
export interface CheckedSpan {
  hours: number | null
  fault?: string
}

export type SpanCheck = (typed: number | null | undefined, type: number) => CheckedSpan

const DAYS = ShelfLifeTypeList[1]

export const spanUnitOf = (type?: number) =>
  ShelfLifeTypeList.find((unit) => unit.shelfLifeType === type) ?? DAYS

/** The whole units in a stored span. */
export const shownSpan = (hours?: Figure | null, type?: number) =>
  isSet(hours) ? Math.trunc(toNumber(hours) / spanUnitOf(type).hours) : null

export const checkShelfLife: SpanCheck = (typed, type) => {
  if (typed == null) return { hours: null }
  const hours = Math.trunc(typed) * spanUnitOf(type).hours
  if (hours >= 0 && hours <= MAX_SHELF_LIFE_HOURS) return { hours }
  return { hours: 0, fault: '请输入合法的保质期, 大于0 且小于等于一百年' }
}

export const checkExpiredWarning: SpanCheck = (typed, type) => {
  if (typed == null) return { hours: null }
  const whole = Math.min(Math.max(Math.trunc(typed), 0), MAX_WARNING)
  const hours = whole * spanUnitOf(type).hours
  // Tested first, because an oversized number also differs from `whole` and would get the message
  // about positive integers.
  if (Math.trunc(typed) > MAX_WARNING) return { hours, fault: '请输入5位以内的数字' }
  return whole === typed ? { hours } : { hours, fault: '过期预警只能输入正整数' }
}
