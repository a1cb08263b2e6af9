/*
 * Checks that the window for the delivery message offers the client's number only when it arrived
 * complete. A masked number must leave the field empty, as no message could reach it.
 */
import { expect, it } from 'vitest'
import { createApp } from 'vue'
import { windowKey } from '@/foundation/platform/windows/windows'
import { toOrderDetail } from '../orderWire'
import LogisticsSmsWindow from './LogisticsSmsWindow.vue'

it.each([
  ['13900000003', '13900000003'],
  ['139****0003', ''],
])('for a client whose number arrives as %s, the message is offered to "%s"', (sent, offered) => {
  const names = { staff: new Map<number, string>(), accountItems: [] }
  // The order goes through the real conversion from the server's reply, so the case covers how a
  // masked number is treated on the whole way to the window.
  const { order } = toOrderDetail({ order: { cellPhone: sent } }, 1, names)
  const shipment = { order, deliveryName: '顺丰', deliverySn: 'SF1' }
  const window = { id: 1, component: {}, props: {}, opener: null, guards: new Set<never>() }
  const app = createApp(LogisticsSmsWindow, { shipment })
  // The window is mounted by itself here, so the test provides the value under `windowKey`.
  app.provide(windowKey, { ...window, answer: () => undefined })
  const host = document.createElement('div')
  app.mount(host)
  expect(host.querySelector('input')?.value).toBe(offered)
  app.unmount()
})
