import { expect, it } from 'vitest'
import { EXPIRE_STATE, expireState } from './batches'

const HOUR = 3_600_000
const NOW = 1_000 * HOUR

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
