import { afterEach, expect, it, vi } from 'vitest'
import { defineComponent, effectScope } from 'vue'
import { defineWindow, useWindowsAhead } from './windows'

afterEach(() => void vi.useRealTimers())

it('loads a screen’s windows ahead: a stuck one holds up no other, and a lost one is asked for again', async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockReturnValue()
  const asked: string[] = []
  const component = { default: defineComponent(() => () => null) }
  const files = {
    keypad: async () => component,
    discount: async () => {
      if (asked.filter((name) => name === 'discount').length < 2) throw new Error('offline')
      return component
    },
    stuck: () => new Promise<typeof component>(() => undefined),
  }
  const ask = (name: keyof typeof files) => () => {
    asked.push(name)
    return files[name]()
  }
  defineWindow(ask('keypad'), { isBasic: true })
  defineWindow(ask('discount'))
  const screen = effectScope()
  screen.run(useWindowsAhead)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(asked).toEqual(['keypad', 'discount', 'discount'])

  defineWindow(ask('keypad'))
  defineWindow(ask('stuck'))
  void screen.run(useWindowsAhead)?.()
  await vi.advanceTimersByTimeAsync(0)
  expect(asked.slice(3)).toEqual(['stuck', 'keypad'])
  screen.stop()
})
