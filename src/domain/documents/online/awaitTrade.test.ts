/*
 * Polls a trade that stays at "wait", with fake timers in place of real pauses.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { awaitTrade } from './awaitTrade'

afterEach(() => vi.useRealTimers())

// Twelve repeats after the first make 13. With 7000 ms it is asked at 0 and 5000; the next pause
// ends at 10000, too late for a third.
it.each([
  ['is asked once more than it is waited for', Infinity, 13],
  ['is not asked again once its screen has gone', 7000, 2],
])('a trade that waits for ever %s', async (_name, wantedForMs, asked) => {
  vi.useFakeTimers({ now: 0 })
  const ask = vi.fn(async () => ({ tradeStatus: 'wait' as const }))
  const isWanted = () => Date.now() < wantedForMs
  const polling = awaitTrade({ ask, times: 12, intervalMs: 5000, isWanted })
  await vi.runAllTimersAsync()
  expect(await polling).toEqual({ tradeStatus: 'wait' })
  expect(ask).toHaveBeenCalledTimes(asked)
})
