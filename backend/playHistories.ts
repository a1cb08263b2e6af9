import { createApp, shallowReactive } from 'vue'
import { visitKey } from '@/foundation/platform/visits'

/**
 * A hundred or so of the histories, spread over all of them. `HISTORIES=all` plays every one, for when
 * the rule behind them changes.
 */
export function sampleOf<History>(histories: readonly History[], size = 100): History[] {
  const step = process.env.HISTORIES === 'all' ? 1 : Math.ceil(histories.length / size)
  // A step that goes into the number of choices would meet the same few of them again and again.
  const isEven = (each: number) => [2, 3, 5, 7].some((factor) => each % factor === 0)
  let stride = step
  while (stride > 1 && isEven(stride)) stride++
  return histories.filter((_, place) => place % stride === 0)
}

/** Opens an editor as its screen does. Closing it is leaving the screen. */
export function openOnScreen<Editor>(use: () => Editor): Editor & { close(): void } {
  const visit = { id: 0, name: '', params: {}, component: {}, guards: new Set<never>() }
  let editor!: Editor
  const screen = createApp({ setup: () => void (editor = use()), render: () => null })
  screen.provide(visitKey, { ...visit, windows: shallowReactive([]) })
  screen.mount(document.createElement('div'))
  return { ...editor, close: () => screen.unmount() }
}
