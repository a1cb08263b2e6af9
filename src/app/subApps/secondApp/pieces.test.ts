/*
 * Checks the pieces offered to the second app's pages against real local storage, the platform's
 * back button and a replaced `fetch`. The popup test mounts a small app of its own, so that
 * registrations can be followed through showing, hiding and unmounting.
 */
import { expect, test, vi } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import { pressBack } from '@/foundation/platform'
import {
  commonStore,
  formatPrice,
  getAllAccountItem,
  PopupWrapper,
  subStorage,
  useRegistration,
} from './pieces'

test('its keys keep clear of the main app, and an empty price is 0', () => {
  subStorage.local.set('sort', 'name')
  expect([localStorage.getItem('$SUB_sort'), localStorage.getItem('sort')]).toEqual(['name', null])
  // As a binary number 1.005 lies slightly below its decimal value, so the built-in `toFixed(2)`
  // would give 1.00. The exact rounding has to give 1.01.
  expect([formatPrice(''), formatPrice(1.005)]).toEqual(['0.00', '1.01'])
})

// Back is pressed three times: while the popup is shown, while it is hidden, and after the app is
// gone. Only the first press may emit. The `update` mock changes nothing, so the test sets `show`
// itself.
test('the back button closes a shown popup, and nothing stays registered afterwards', async () => {
  const [show, remove, update] = [ref(true), vi.fn(), vi.fn()]
  const popup = { props: ['show'], render: () => h('p') }
  const app = createApp({
    setup() {
      useRegistration(() => remove, 'entry')
      return () => h(PopupWrapper, { name: popup, show: show.value, 'onUpdate:show': update })
    },
  })
  app.mount(document.createElement('div'))
  await pressBack()
  show.value = false
  await nextTick()
  await pressBack()
  show.value = true
  await nextTick()
  app.unmount()
  await pressBack()

  expect(update.mock.calls).toEqual([[false]])
  expect(remove).toHaveBeenCalledOnce()
})

// Only the address of the last request is checked; the stub gives the same accepted envelope to
// whatever is asked.
test('its pages begin with the current stock, and read the account items', async () => {
  const fetch = vi.fn<typeof globalThis.fetch>(async () => Response.json({ statusCode: 1 }))
  vi.stubGlobal('fetch', fetch)
  await getAllAccountItem()
  expect(commonStore.showStore).toBe('当前库存')
  expect(String(fetch.mock.lastCall?.[0])).toContain('/accountItem/allAccountItem.ac')
  vi.unstubAllGlobals()
})
