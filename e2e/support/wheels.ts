import { expect } from '@playwright/test'
import type { Dayjs } from 'dayjs'
import type { App } from './app'
import { tap } from './controls'
import { DAY_FORMAT } from './days'

/** Only so many rows above and below the chosen one can be seen and tapped. */
const IN_SIGHT = 2

/** Taps its way along the open wheels to that day, and confirms it. */
export async function pickDay(app: App, day: Dayjs) {
  const wheels = app.window.locator('.van-picker-column')
  for (const [index, part] of day.format(DAY_FORMAT).split('-').entries()) {
    const wheel = wheels.nth(index)
    const chosen = wheel.locator('.van-picker-column__item--selected')
    // Unlike the list of all rows, this waits for the wheel.
    const text = await chosen.innerText()
    const texts = await wheel.locator('.van-picker-column__item').allInnerTexts()
    const wanted = texts.findIndex((text) => parseInt(text) === Number(part))
    let at = texts.indexOf(text)
    while (at !== wanted) {
      at += Math.max(-IN_SIGHT, Math.min(wanted - at, IN_SIGHT))
      await wheel.getByText(texts[at] ?? '', { exact: true }).click()
      await expect(chosen).toHaveText(texts[at] ?? '')
    }
  }
  await tap(app.window, '确认')
}
