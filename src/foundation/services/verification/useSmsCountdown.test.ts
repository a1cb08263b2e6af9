/*
 * Checks the countdown's label and its end on fake time, inside an effect scope because the
 * composable registers a disposal hook.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { useSmsCountdown } from './useSmsCountdown'

afterEach(() => vi.useRealTimers())

it('counts from 60 to 0, also while the app is in the background, and then frees the button', () => {
  vi.useFakeTimers()
  effectScope().run(() => {
    const countdown = useSmsCountdown()
    const after = (seconds: number) => vi.advanceTimersByTime(seconds * 1000) && countdown.text
    countdown.start()
    expect([after(0), after(1)]).toEqual(['60秒后重新获取', '59秒后重新获取'])
    // Moves the clock without firing the interval: 1 + 58 + 1 seconds leave 0, and the next tick
    // gives -1, which stops it.
    vi.setSystemTime(Date.now() + 58_000)
    expect([after(1), after(1)]).toEqual(['0秒后重新获取', '获取短信验证码'])
    expect(countdown.isRunning).toBe(false)
  })
})
