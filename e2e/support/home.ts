/*
 * Finds the way to home and its functions from wherever a journey stands, and checks what a screen
 * shows. `openFunction` goes through `goHome` first, so it works from deeper screens too.
 */
import { expect } from '@playwright/test'
import type { App } from './app'
import { tap } from './controls'

const stateOf = (app: App) => app.page.locator('.screen--shown').getAttribute('data-state')

export async function goHome(app: App) {
  for (let state = await stateOf(app); state !== 'eventmenu.main'; state = await stateOf(app)) {
    await app.pressBack()
    // Without this wait, the loop could read the old state again and press back once too often.
    await expect(app.page.locator('.screen--shown')).not.toHaveAttribute('data-state', state ?? '')
  }
}

export async function openFunction(app: App, name: string) {
  await goHome(app)
  await tap(app.screen, '全部功能')
  await app.expectState('eventmenu.mainUserDefined')
  await app.screen.getByRole('button', { name, exact: true }).last().click()
}

/** The screen shows these words and figures in this order, whatever stands at the bars. */
export function expectShown(app: App, figures: string, what?: string) {
  // Bars stay unescaped for the next step: "3.5 | 2" becomes `3\.5.*2`.
  const signs = figures.replace(/[.*+?^${}()[\]\\]/g, '\\$&')
  const inOrder = signs.replace(/\s*\|\s*/g, '.*').replace(/ /g, '\\s*')
  return expect.soft(app.screen, what).toHaveText(new RegExp(inOrder))
}
