/*
 * Checks that a period chosen on one screen is the period that is asked for and shown. The same
 * pair of past days is picked in the overview, the reports and the document lists, and either the
 * request body or the sales total is compared. The page's clock is also moved to a later morning,
 * to see that a screen left open asks for the new day. Each choice relies on the button still
 * showing the label that is passed in, so the order of the steps matters.
 */
import type { Dayjs } from 'dayjs'
import { momentOf } from '../../backend/frame/days'
import type { App } from '../support/app'
import { button, choose, tap } from '../support/controls'
import { DAY_FORMAT, shopDay } from '../support/days'
import { expect, test } from '../support/test'
import { pickDay } from '../support/wheels'

/**
 * The third day is the one after the last: it is never picked, but it is the end that the requests
 * are expected to name.
 */
const [first, last, after] = [shopDay(-9), shopDay(-4), shopDay(-3)]

/**
 * The two fields are in a window on most screens here, but on the page itself for 按时间段, hence the
 * place.
 */
async function pickBothDays(app: App, place = app.window) {
  await tap(place, '开始日期')
  await pickDay(app, first)
  await tap(place, '结束日期')
  await pickDay(app, last)
}

async function choosePeriod(app: App, shownBefore: string) {
  await tap(app.screen, shownBefore)
  await pickBothDays(app)
  await tap(app.window, '确定')
}

test('a report and a list of documents ask for the two days that were chosen', async ({
  app,
  page,
}) => {
  // Gives a pattern such as "03-01 至 .*03-06", with room for anything that is written before the
  // second day.
  const shown = new RegExp([first, last].map((day) => day.format('MM-DD')).join(' 至 .*'))
  async function expectAsked(shownBefore: string, path: RegExp, begin: string, end: string) {
    const [request] = await Promise.all([
      page.waitForRequest((sent) => path.test(sent.url()) && !!sent.postData()?.includes(begin)),
      choosePeriod(app, shownBefore),
    ])
    const asked = new URLSearchParams(request.postData() ?? '')
    // The end is exclusive: with days −9 to −4 chosen, the request runs up to day −3, so that the
    // last day counts in full.
    expect([asked.get(begin), asked.get(end)]).toEqual(
      [first, after].map((day) => day.format(`${DAY_FORMAT} HH:mm:ss`)),
    )
    await expect(button(app.screen, shown)).toBeVisible()
  }

  await app.signIn()
  await app.open('eventmenu.purchaseReportByOrder')
  await expectAsked('今天', /purchaseGroupByOrderListJSON/, 'beginTime', 'endTime')
  await app.open('eventmenu.purchaseList')
  await expectAsked('全部时间', /purchaseListJSON/, 'createTimeBegin', 'createTimeEnd')

  // The app stays open over night. By the clock of the shop it may be tomorrow already.
  async function takeUpOn(morning: Dayjs) {
    // The clock moves first, because the page reads the time when it is told that it is visible
    // again. The event is sent by hand, as the page was never hidden.
    await page.clock.setFixedTime(momentOf(morning))
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  }
  async function expectAskedNextMorning(path: RegExp, morning: Dayjs) {
    await expect(button(app.screen, '今天')).toBeVisible()
    // Lets the requests of the old day finish, or one of them could be taken for the new one.
    await app.settle()
    const [request] = await Promise.all([page.waitForRequest(path), takeUpOn(morning)])
    expect(request.postData()).toContain(`beginTime=${morning.format(DAY_FORMAT)}`)
    await expect(button(app.screen, '今天')).toBeVisible()
  }
  await app.open('eventmenu.storeReportDetail')
  // The mornings go up, 2, 3, 4, because the clock stays where the last step put it.
  await expectAskedNextMorning(/storeRecordDetailListJSON/, shopDay(2))
  await app.open('eventmenu.operateDetail')
  await expectAskedNextMorning(/getSaleDetailData/, shopDay(3))
  await app.open('eventmenu.businessStatistical')
  // No period follows the current one. After the night the period shown has passed, so there is a
  // next one.
  await expect(button(app.screen, '下一个')).toBeDisabled()
  await app.settle()
  await takeUpOn(shopDay(4))
  await expect(button(app.screen, '下一个')).toBeEnabled()
})

test('the days that she chose have the same sales on every report', async ({ app }) => {
  const { screen } = app
  const sums = screen.locator('.controls > .figures')
  const card = screen.getByRole('region', { name: '销售', exact: true })
  await app.signIn()
  await app.open('eventmenu.operateDetail')
  await expect(card).toContainText('¥')
  // Today's text is kept, since waiting for it to change is what shows that the card has moved to
  // the chosen days.
  const today = await card.innerText()
  await choosePeriod(app, '今天')
  await expect(card).toContainText(/¥[1-9]/)
  await expect(card).not.toHaveText(today)
  const sold = /¥[\d,.]+/.exec(await card.innerText())?.[0] ?? 'none'
  await tap(card, '销售')
  await app.expectState('eventmenu.saleReportDetail')
  await expect(sums).toContainText(sold)

  await app.open('eventmenu.businessStatistical')
  await tap(screen, '按天')
  await choose(app, '按时间段')
  // Picked on the page and applied without a confirming button, unlike in choosePeriod.
  await pickBothDays(app, screen)
  await tap(card, '销售')
  await app.expectState('eventmenu.saleReportDetail')
  await expect(sums).toContainText(sold)

  await app.open('eventmenu.profitAnalysis')
  await tap(screen, '按月')
  await choose(app, '按时间段')
  await pickBothDays(app, screen)
  await expect(sums).toContainText(sold)
})
