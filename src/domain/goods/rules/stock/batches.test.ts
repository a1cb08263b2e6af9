/*
 * Checks the expiry state of a batch and how one picked date gives the other, at fixed times so
 * that the clock plays no part.
 */
import { expect, it } from 'vitest'
import { datesFrom, EXPIRE_STATE, expireState } from './batches'

const HOUR = 3_600_000
const NOW = 1_000 * HOUR

// A batch is expired from the very millisecond of its date. One millisecond short of 24 hours
// leaves 23 whole hours, which is below the warning; exactly 24 is not.
it.each([
  [undefined, 24, 'normal'],
  [NOW, 24, 'expired'],
  [NOW + 24 * HOUR - 1, 24, 'nearExpiry'],
  [NOW + 24 * HOUR, 24, 'normal'],
  [NOW + 1, undefined, 'normal'],
] as const)(
  'expiry at %s with a warning of %s hours is %s',
  (expireDate, expiredWarning, state) => {
    expect(expireState({ expireDate, expiredWarning }, NOW)).toBe(EXPIRE_STATE[state])
  },
)

const [MADE, EXPIRES, LATER] = [NOW, NOW + 48 * HOUR, NOW + 72 * HOUR]

// Without a shelf life, equal dates move together, but a production date that differs from the
// expiry is kept.
it.each([
  ['produceDate', MADE, 48, [], [MADE, EXPIRES]],
  ['expireDate', EXPIRES, 48, [LATER, LATER], [MADE, EXPIRES]],
  ['produceDate', MADE, undefined, [], [MADE, undefined]],
  ['produceDate', MADE, 0, [EXPIRES, EXPIRES], [MADE, EXPIRES]],
  ['expireDate', EXPIRES, undefined, [], [EXPIRES, EXPIRES]],
  ['expireDate', LATER, undefined, [EXPIRES, EXPIRES], [LATER, LATER]],
  ['expireDate', EXPIRES, undefined, [MADE, undefined], [MADE, EXPIRES]],
] as const)(
  '%s %d and %s hours of shelf life, on %j, give %j',
  (picked, time, life, had, dates) => {
    const [produceDate, expireDate] = had
    const given = datesFrom(picked, time, { produceDate, expireDate }, life)
    expect([given.produceDate, given.expireDate]).toEqual(dates)
  },
)
