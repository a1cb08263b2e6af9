import { cpSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { test as base, expect, type Page, type ViewportSize } from '@playwright/test'
import type { Shops, ShopSize } from '../../backend/frame/area'
import { startServer } from '../../backend/server'
import { openShops } from '../../backend/shops'
import { App } from './app'
import { repeatableBookings } from './bookings'
import { newLeakCheck } from './secrets'

const newFolder = () => mkdtempSync(path.join(tmpdir(), 'corvio-'))

function closeShops(shops: Shops) {
  for (const db of Object.values(shops)) db.close()
}

/** A crash fails the journey, though the user may never see it. */
function watchFaults(page: Page, faults: string[]) {
  page.on('pageerror', (error) => faults.push(String(error.stack)))
  page.on('console', (message) => {
    const isNetworkNotice = message.text().startsWith('Failed to load resource')
    if (message.type() === 'error' && !isNetworkNotice) faults.push(message.text())
  })
}

/**
 * So do a path that nobody answers and a request that gives too much away. The stand-in tells of them:
 * to hear of each from the browser costs more than to answer it.
 */
function watchRequests(page: Page, faults: string[]) {
  const leaksIn = newLeakCheck()
  // Pages of others are not asked for at the stand-in. What follows a "#" is not sent to them.
  page.on('framenavigated', (frame) => faults.push(...leaksIn(frame.url().replace(/#.*/, ''))))
  return (request: Request, reply: Response) => {
    const session = request.headers.get('ZELSessionSID')
    if (reply.status === 404) faults.push(`Not found: ${request.url}`)
    faults.push(...repeatableBookings(request, reply), ...leaksIn(request.url, session))
  }
}

/** A request that a journey detours may still be on its way when the journey ends. */
const endDetours = (page: Page) => page.unrouteAll({ behavior: 'ignoreErrors' })

interface Fixtures {
  app: App
  /** Another device of the same shop. Without a size it is a phone. */
  addDevice: (viewport?: ViewportSize) => Promise<App>
}

/** Every journey gets a stand-in of its own, with fresh copies of the shops. */
export const test = base.extend<Fixtures, { shopSize: ShopSize; furnishedShops: string }>({
  shopSize: [{}, { option: true, scope: 'worker' }],

  furnishedShops: [
    async ({ shopSize }, use) => {
      const folder = newFolder()
      closeShops(openShops(folder, shopSize))
      await use(folder)
      rmSync(folder, { recursive: true })
    },
    { scope: 'worker', timeout: 180_000 },
  ],

  async app({ page, furnishedShops, shopSize }, use) {
    const folder = newFolder()
    cpSync(furnishedShops, folder, { recursive: true })
    const shops = openShops(folder, shopSize)
    const faults: string[] = []
    const server = await startServer({ shops, onAnswer: watchRequests(page, faults) })
    watchFaults(page, faults)

    await use(new App(page, server, shops))

    await endDetours(page)
    await server.close()
    closeShops(shops)
    rmSync(folder, { recursive: true })
    expect(faults).toEqual([])
  },

  async addDevice({ app, browser }, use) {
    const faults: string[] = []
    const pages: Page[] = []
    await use(async (viewport) => {
      const page = await browser.newPage(viewport && { viewport })
      pages.push(page)
      watchFaults(page, faults)
      return new App(page, app.server, app.shops)
    })
    for (const page of pages.filter((opened) => !opened.isClosed())) {
      await endDetours(page)
      await page.close()
    }
    expect(faults).toEqual([])
  },
})

export { expect }
