/*
 * Drives the fling detector through a mounted list and row under fake timers. The frames helper
 * sends scroll events and lets 16 ms pass after each.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { createApp, h } from 'vue'
import { provideRacing, useRacing } from './useRacing'

afterEach(() => vi.useRealTimers())

it('takes a fling to go on through a stall, and to end when the list slows down', () => {
  vi.useFakeTimers()
  let scroll: ReturnType<typeof provideRacing> = () => undefined
  let isRacing: ReturnType<typeof useRacing> | undefined
  const Row = {
    setup() {
      isRacing = useRacing()
      return () => null
    },
  }
  const List = {
    setup() {
      scroll = provideRacing()
      return () => h(Row)
    },
  }
  createApp(List).mount(document.createElement('div'))

  let [top, time] = [0, 0]
  function frames(count: number, pixels: number, milliseconds = 16) {
    for (let frame = 0; frame < count; frame++) {
      scroll((top += pixels), (time += milliseconds))
      vi.advanceTimersByTime(16)
    }
    return isRacing?.value
  }

  expect(frames(5, 10)).toBe(false)
  expect(frames(2, 60)).toBe(true)
  // Events 200 ms apart could not start a fling, but one under way looks only at distance: 60
  // pixels exceed the 24 that count as settling.
  expect(frames(20, 60, 200)).toBe(true)
  expect(frames(12, 10)).toBe(false)
})
