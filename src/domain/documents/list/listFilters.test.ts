/*
 * Moving the begin of a March 2024 period back to 2022 draws no message under the shared rules,
 * and the kind's own message once its `limit` is passed in.
 */
import { expect, it } from 'vitest'
import { moveBound, periodOfDays } from '@/foundation/widgets/period/period'
import { periodRules } from './listFilters'

it("a list's period is as long as one likes, unless its kind has a limit", () => {
  const period = periodOfDays('2024-03-01', '2024-03-31')
  const limit = () => ({ time: period.end, message: '太长' })
  const messageBy = (own?: Parameters<typeof periodRules>[0]) =>
    moveBound(period, 'begin', '2022-01-01', periodRules(own)).message
  expect([messageBy(), messageBy({ limit })]).toEqual([undefined, '太长'])
})
