import { expect } from '@playwright/test'
import axe from 'axe-core'
import type { App } from './app'

declare global {
  interface Window {
    axe?: typeof axe
  }
}

async function findBarriers({ page }: App): Promise<string[]> {
  if (!(await page.evaluate(() => !!window.axe))) await page.evaluate(axe.source)
  return page.evaluate(async () => {
    // A button that has just been enabled is still pale for a moment; on a hidden screen, for good.
    for (const one of document.getAnimations()) if (one instanceof CSSTransition) one.finish()
    const { violations } = await window.axe!.run('.screen--shown', {
      resultTypes: ['violations'],
      iframes: false,
      rules: { 'label-content-name-mismatch': { enabled: true } },
    })
    return violations
      .filter(({ impact }) => impact === 'serious' || impact === 'critical')
      .flatMap(({ id, nodes }) => nodes.map(({ html, any }) => `${id}: ${html} ${any[0]?.message}`))
  })
}

/** Nothing on the shown screen keeps out who cannot see it well, or uses a keyboard. */
export async function expectNoBarriers(app: App, place: string): Promise<void> {
  await app.settle()
  expect.soft(await findBarriers(app), place).toEqual([])
}
