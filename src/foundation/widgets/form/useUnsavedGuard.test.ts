/*
 * Mounts a real screen stack and checks that leaving an edited screen holds back a save already
 * under way. The editor starts its save during set-up and pauses it; the test asks to go back,
 * resumes the save, then answers the question. Staying lets the request go out once, giving up
 * drops it.
 */
import { afterAll, expect, it, vi } from 'vitest'
import { createApp, defineComponent, h, nextTick, ref } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { saveOnce } from '@/foundation/core/http/saveOnce'
import { sleep } from '@/foundation/core/time/clock'
import { fromHere, goByName, useSave } from '@/foundation/platform'
import { registerScreens } from '@/foundation/platform/screens'
import ScreenStack from '@/foundation/platform/stack/ScreenStack.vue'
import { useUnsavedGuard } from './useUnsavedGuard'

const page = document.createElement('div')
const app = createApp(ScreenStack)
app.mount(page)
afterAll(() => app.unmount())

it.each([
  ['继续编辑', 1],
  ['放弃修改', 0],
])(
  'a save that is being prepared waits for her answer, and after %s leaves %d times',
  async (answer, times) => {
    AppContext.isSignedIn = true
    const send = vi.fn(async () => ({ statusCode: 1, content: '' }))
    const read: { again?: () => void } = {}
    const saved: { done?: Promise<unknown> } = {}
    const Editor = defineComponent(() => {
      const name = ref('')
      useUnsavedGuard(() => name.value)
      // Changed after the guard took the empty name as saved, so the screen counts as edited.
      name.value = '新名称'
      const { run } = useSave()
      saved.done = run(async (ticket) => {
        await new Promise<void>((goOn) => (read.again = goOn))
        await saveOnce(ticket, send)
      })
      return () => h('p')
    })
    registerScreens({
      home: { load: async () => ({ default: defineComponent(() => () => h('p')) }) },
      editor: { load: async () => ({ default: Editor }) },
    })
    await goByName('home')
    await goByName('editor')
    await nextTick()
    // Not awaited yet, since it settles only once a button below is clicked.
    const leaving = fromHere().back()
    await nextTick()
    read.again?.()
    // Lets the resumed save run as far as it can; otherwise the next check would prove nothing.
    await sleep(0)
    expect(send).not.toHaveBeenCalled()
    ;[...page.querySelectorAll('button')].find((each) => each.textContent.includes(answer))?.click()
    await leaving
    await saved.done
    expect(send).toHaveBeenCalledTimes(times)
  },
)
