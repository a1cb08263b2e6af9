/*
 * Checks that ending the session during a pause between pages also ends the run.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { endSession } from '../appContext'
import { forEachPage } from './allPages'

afterEach(() => vi.useRealTimers())

it('a run that pauses while the user signs out does not go on with the next account', async () => {
  vi.useFakeTimers()
  const load = vi.fn(async () => ({ total: 3 }))
  const run = forEachPage(load, () => undefined, { pause: 250 })
  const ending = expect(run).rejects.toMatchObject({ kind: 'dropped' })
  // Past the first pause of 250: page 2 is loaded, page 3 still waits.
  await vi.advanceTimersByTimeAsync(300)
  endSession()
  await vi.runAllTimersAsync()
  await ending
  expect(load).toHaveBeenCalledTimes(2)
})
