import { cpSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { test as base, expect } from '@playwright/test'
import type { Shops, ShopSize } from '../../backend/frame/area'
import { startServer } from '../../backend/server'
import { openShops } from '../../backend/shops'
import { App } from './app'
import { repeatableBookings } from './bookings'
import { watchAddresses } from './secrets'

const newFolder = () => mkdtempSync(path.join(tmpdir(), 'corvio-'))

function closeShops(shops: Shops) {
  for (const db of Object.values(shops)) db.close()
}

/** Every journey gets a stand-in of its own, with fresh copies of the shops. */
export const test = base.extend<{ app: App }, { shopSize: ShopSize; furnishedShops: string }>({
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
    const server = await startServer({ shops })

    // What the user never sees still fails the journey: a crash, or a path that nobody answers.
    const faults: string[] = []
    page.on('pageerror', (error) => faults.push(String(error.stack)))
    page.on('console', (message) => {
      const isNetworkNotice = message.text().startsWith('Failed to load resource')
      if (message.type() === 'error' && !isNetworkNotice) faults.push(message.text())
    })
    page.on('response', (response) => {
      if (response.status() === 404) faults.push(`Not found: ${response.url()}`)
      faults.push(...repeatableBookings(response))
    })

    watchAddresses(page, (fault) => faults.push(fault))

    await use(new App(page, server.address, shops))

    // A request that a journey detours may still be on its way when the journey ends.
    await page.unrouteAll({ behavior: 'ignoreErrors' })
    await server.close()
    closeShops(shops)
    rmSync(folder, { recursive: true })
    expect(faults).toEqual([])
  },
})

export { expect }
