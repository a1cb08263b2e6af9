import { expect } from '@playwright/test'
import { browsersOf } from '../../backend/session/push'
import { shopNamed, type ShopName } from '../../backend/frame/area'
import type { App } from './app'

/** Sends a form of the page on which those outside the shop are played: "section/action". */
export async function actOutside(app: App, action: string, form: Record<string, string> = {}) {
  const reply = await app.page.request.post(`${app.address}/outside/${action}`, {
    form: { sent: '1', ...form },
    headers: { Origin: app.address },
  })
  expect(reply.ok()).toBe(true)
}

/** A push reaches only the browsers that are listening already. */
export const expectListening = (app: App, count = 1, shop: ShopName = 'web') =>
  expect.poll(() => browsersOf(shopNamed(app.shops, shop)).length).toBe(count)
