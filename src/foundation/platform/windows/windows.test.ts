/*
 * Runs the window code on fake timers, first the loading ahead of windows and then the back button
 * on a dialog. Waits of seconds pass at once, and the recorded order of requests shows who was
 * served first.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { createApp, defineComponent, effectScope } from 'vue'
import { pressBack } from '../backButton'
import { showAlert } from './dialogs'
import WindowFrame from './WindowFrame.vue'
import { defineWindow, dialogs, useWindowsAhead } from './windows'

afterEach(() => void vi.useRealTimers())

it('loads a screen’s windows ahead: a stuck one holds up no other, and a lost one is asked for again', async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockReturnValue()
  const asked: string[] = []
  const component = { default: defineComponent(() => () => null) }
  const files = {
    keypad: async () => component,
    discount: async () => {
      // The name is pushed before this runs, so the count includes the present call: 1 throws, 2
      // succeeds.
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

  // Each `ask()` makes a new function, and being basic goes by the function, so this keypad is not
  // basic and the newer "stuck" precedes it.
  defineWindow(ask('keypad'))
  defineWindow(ask('stuck'))
  void screen.run(useWindowsAhead)?.()
  await vi.advanceTimersByTimeAsync(0)
  expect(asked.slice(3)).toEqual(['stuck', 'keypad'])
  screen.stop()
})

it('keeps an alert on the screen that comes up under a press of the back button', async () => {
  vi.useFakeTimers()
  void showAlert('短信已发送：成功1条')
  // The alert is already in `dialogs`, since nothing is awaited before it is pushed.
  createApp(WindowFrame, { window: dialogs[0] }).mount(document.createElement('div'))
  await pressBack()
  expect(dialogs).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(500)
  await pressBack()
  expect(dialogs).toHaveLength(0)
})
