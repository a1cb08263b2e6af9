import { rmSync } from 'node:fs'
import path from 'node:path'
import type { Page } from '@playwright/test'
import { build } from 'vite'
import { medians, report, slowDown, test } from './support'

declare global {
  interface Window {
    usableAt: Promise<number>
  }
}

const BARE_PAGE = path.resolve('dist/bare')

test.beforeAll(async () => {
  await build({
    configFile: false,
    logLevel: 'error',
    root: 'tools/bench/barePage',
    base: './',
    build: { outDir: BARE_PAGE },
  })
})

test.afterAll(() => rmSync(BARE_PAGE, { recursive: true }))

/** Runs in every page, whose clock starts when it is asked for. */
function watchStart() {
  const isBare = location.pathname.startsWith('/bare')
  const sign = isBare ? '.van-button' : '[data-state="eventmenu.main"] .shortcut'
  window.usableAt = new Promise((resolve) => {
    requestAnimationFrame(function look() {
      if (document.querySelector(sign)) setTimeout(() => resolve(performance.now()))
      else requestAnimationFrame(look)
    })
  })
}

async function timeToUsable(page: Page, address: string) {
  // Both start from the same quiet page, so that neither pays for taking the other down.
  await page.goto(new URL('/bare/index.html', address).href, { waitUntil: 'networkidle' })
  await page.goto(address, { waitUntil: 'commit' })
  return page.evaluate(() => window.usableAt)
}

test('start', async ({ app, page }) => {
  await app.signIn()
  await page.addInitScript(watchStart)
  await slowDown(page)

  const { home, bare } = await medians({
    home: () => timeToUsable(page, app.address),
    bare: () => timeToUsable(page, `${app.address}/bare/`),
  })

  report({
    ratio: home / bare,
    atMost: 3,
    what: `${home.toFixed(0)} ms from the entry page to a signed-in home, ${bare.toFixed(0)} ms for a bare page`,
  })
})
