import { createApp, shallowReactive } from 'vue'
import { onTestFinished } from 'vitest'
import { type Visit, visitKey, visits } from '@/foundation/platform/visits'

/**
 * Opens an editor as its screen does, in an `….whole.test.ts`. To close it is to leave the screen. The end of
 * the test does so too, or a timer of the editor's would ring after the page has gone.
 */
export function openOnScreen<Editor>(use: () => Editor): Editor & { close(): void } {
  const windows: Visit['windows'] = shallowReactive([])
  const visit: Visit = { id: 0, name: '', params: {}, component: {}, guards: new Set(), windows }
  let editor!: Editor
  const screen = createApp({ setup: () => void (editor = use()), render: () => null })
  screen.provide(visitKey, visit)
  visits.push(visit)
  screen.mount(document.createElement('div'))
  function close() {
    screen.unmount()
    if (visits.includes(visit)) visits.splice(visits.indexOf(visit), 1)
  }
  onTestFinished(close)
  return { ...editor, close }
}
