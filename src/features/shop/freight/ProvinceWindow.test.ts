/*
 * Checks that confirming the province window at once hands back the provinces it was opened with.
 */
import { expect, it, vi } from 'vitest'
import { createApp } from 'vue'
import { windowKey } from '@/foundation/platform/windows/windows'
import ProvinceWindow from './ProvinceWindow.vue'

it('keeps the provinces of a rule that is confirmed before their list has come', () => {
  const chosen = [{ provinceId: 330000, areaName: '浙江省', areaType: 1 }]
  const onClose = vi.fn()
  const window = { id: 1, component: {}, props: {}, opener: null, guards: new Set<never>() }
  const app = createApp(ProvinceWindow, { chosen, taken: [], onClose })
  app.provide(windowKey, { ...window, answer: () => undefined })
  const host = document.createElement('div')
  app.mount(host)
  // Clicked right after mounting, without waiting, so that nothing loaded asynchronously can have
  // arrived. The answer can only come from `chosen`.
  host.querySelector<HTMLElement>('.van-button')?.click()
  expect(onClose).toHaveBeenCalledWith(chosen)
  app.unmount()
})
