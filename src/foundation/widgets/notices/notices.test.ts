/*
 * Tries notices, first-use guides and floating buttons against a real screen stack, which is
 * mounted once and shared by all the tests. Only the toasts are mocked.
 */
import { afterAll, expect, it, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import { selectServer } from '@/foundation/core/serverConfig'
import ScreenStack from '@/foundation/platform/stack/ScreenStack.vue'
import { openFloatingTarget } from '../floating/floatingTarget'
import { createConfirm } from './createConfirm'
import { rearmGuide, showGuideOnce } from './guide'

vi.mock('@/foundation/platform/toast')

const page = document.createElement('div')
const app = createApp(ScreenStack)
app.mount(page)
afterAll(() => app.unmount())

async function tap(text: string) {
  await nextTick()
  ;[...page.querySelectorAll('button')].findLast((each) => each.textContent.includes(text))?.click()
}

it('lets the oldest notice give way, and tells a refusal only in words of its own', async () => {
  const { show } = createConfirm(3)
  // The fourth finds three open, so the first is withdrawn and answers nothing. The taps then
  // confirm the fourth, refuse the third in its own words, and cancel the second with the usual
  // word, which also answers nothing.
  const answers = [show(), show(), show({ cancelText: '忽略' }), show()]
  await tap('确认')
  await tap('忽略')
  await tap('取消')
  expect(await Promise.all(answers)).toEqual([undefined, undefined, false, true])
})

it('shows a guide once on a device, and once more in the demonstration', async () => {
  const open = vi.fn(async () => undefined)
  // Each server comes twice in a row, and only its first turn opens the guide: two calls in all.
  for (const server of ['webServer', 'webServer', 'exServer', 'exServer'] as const) {
    selectServer(server)
    await showGuideOnce('home', open)
  }
  expect(open).toHaveBeenCalledTimes(2)

  // The demonstration server is still selected, so its mark is the one removed.
  rearmGuide('home')
  await showGuideOnce('home', open)
  expect(open).toHaveBeenCalledTimes(3)
})

it("follows a floating button only with its target's right, unless it needs none", async () => {
  const menuObj = { state: 'eventmenu.flashSale', authority: 'marketingManagementView' } as const
  const target = { menuObj, type: 'home', state: 'activity', run: vi.fn() }
  await openFloatingTarget(target)
  expect(target.run).not.toHaveBeenCalled()
  await openFloatingTarget({ ...target, isIgnoreAcc: true })
  expect(target.run).toHaveBeenCalled()
})
