import { DATE, dateFormat, getOffsetDayBegin } from '@/foundation/core/time/dates'
import type { App } from '../support/app'
import { button, tap } from '../support/controls'
import { expect, test } from '../support/test'

const [first, last, after] = [-9, -4, -3].map((days) => getOffsetDayBegin(Date.now(), days))

/** Taps its way along the wheels: only the two rows above and below the chosen one can be seen. */
async function turnTo(app: App, day?: Date) {
  const wheels = app.window.locator('.van-picker-column')
  for (const [index, wanted] of dateFormat(day, DATE).split('-').entries()) {
    const rows = wheels.nth(index).locator('.van-picker-column__item')
    const chosen = wheels.nth(index).locator('.van-picker-column__item--selected')
    for (;;) {
      const texts = await rows.allInnerTexts()
      const at = texts.indexOf(await chosen.innerText())
      const away = texts.findIndex((text) => parseInt(text) === Number(wanted)) - at
      if (away === 0) break
      const next = at + Math.max(-2, Math.min(away, 2))
      await rows.nth(next).click()
      await expect(chosen).toHaveText(texts[next] ?? '')
    }
  }
  await tap(app.window, '确认')
}

/** Of a period's window, both days, to its last button. */
async function choosePeriod(app: App) {
  await tap(app.window, '开始日期')
  await turnTo(app, first)
  await tap(app.window, '结束日期')
  await turnTo(app, last)
  await tap(app.window, '确定')
}

test('a report and a list of documents ask for the two days that were chosen', async ({
  app,
  page,
}) => {
  const shown = [first, last].map((day) => dateFormat(day, 'MM-dd')).join(' 至 ')
  async function expectAsked(place: string, path: RegExp, begin: string, end: string) {
    await tap(app.screen, place)
    const request = page.waitForRequest(path)
    await choosePeriod(app)
    const asked = new URLSearchParams((await request).postData() ?? '')
    expect([asked.get(begin), asked.get(end)]).toEqual([first, after].map((day) => dateFormat(day)))
    await expect(button(app.screen, shown)).toBeVisible()
  }

  await app.signIn()
  await app.open('eventmenu.purchaseReportByOrder')
  await expectAsked('今天', /purchaseGroupByOrderListJSON/, 'beginTime', 'endTime')
  await app.open('eventmenu.purchaseList')
  await expectAsked('全部时间', /purchaseListJSON/, 'createTimeBegin', 'createTimeEnd')
})
