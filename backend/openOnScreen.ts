import { createApp, shallowReactive } from 'vue'
import { onTestFinished } from 'vitest'
import { visitKey } from '@/foundation/platform/visits'

/**
 * Opens an editor as its screen does, in an `….whole.test.ts`. To close it is to leave the screen. The end of
 * the test does so too, or a timer of the editor's would ring after the page has gone.
 */
export function openOnScreen<Editor>(use: () => Editor): Editor & { close(): void } {
  const visit = { id: 0, name: '', params: {}, component: {}, guards: new Set<never>() }
  let editor!: Editor
  const screen = createApp({ setup: () => void (editor = use()), render: () => null })
  screen.provide(visitKey, { ...visit, windows: shallowReactive([]) })
  screen.mount(document.createElement('div'))
  const close = () => screen.unmount()
  onTestFinished(close)
  return { ...editor, close }
}
