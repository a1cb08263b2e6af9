import { createApp, shallowReactive } from 'vue'
import { visitKey } from '@/foundation/platform/visits'

/** Opens an editor as its screen does, in an `….whole.test.ts`. To close it is to leave the screen. */
export function openOnScreen<Editor>(use: () => Editor): Editor & { close(): void } {
  const visit = { id: 0, name: '', params: {}, component: {}, guards: new Set<never>() }
  let editor!: Editor
  const screen = createApp({ setup: () => void (editor = use()), render: () => null })
  screen.provide(visitKey, { ...visit, windows: shallowReactive([]) })
  screen.mount(document.createElement('div'))
  return { ...editor, close: () => screen.unmount() }
}
