import { rmSync } from 'node:fs'
import path from 'node:path'
import type { Page } from '@playwright/test'
import { build } from 'vite'
import { test } from '../../../e2e/support/test'

declare global {
  interface Window {
    usableAt: Promise<number>
  }
}

const BARE_PAGE = path.resolve('dist/bare')

/** Puts a page with Vue and one button beside the app, as the least that a start can cost. */
export function withBarePage(): void {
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
}

/** Runs in every page, whose clock starts when it is asked for. */
export function watchStart(): void {
  const isBare = location.pathname.startsWith('/bare')
  const sign = isBare ? '.van-button' : '.screen--shown[data-state="eventmenu.main"] .shortcut'
  window.usableAt = new Promise((resolve) => {
    requestAnimationFrame(function look() {
      if (document.querySelector(sign)) setTimeout(() => resolve(performance.now()))
      else requestAnimationFrame(look)
    })
  })
}

export async function timeToUsable(page: Page, address: string): Promise<number> {
  await page.goto(address, { waitUntil: 'commit' })
  return page.evaluate(() => window.usableAt)
}
