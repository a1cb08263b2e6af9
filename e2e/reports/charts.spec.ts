/*
 * Checks the chart screens through the table rows inside each figure, since a canvas has no text
 * to read; the canvas itself is only looked at or clicked. Sales are booked before sign-in where
 * exact amounts matter, and elsewhere the number of rows shows which period or ranking was drawn.
 * The device forms for counters and cameras are filled in as well, including a lost answer and a
 * serial number that is already taken. Waits for a download or a request are started before the
 * action that causes them.
 */
import { DATE, dateFormat, getOffsetDayBegin } from '@/foundation/core/time/dates'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { CLIENTS } from '../../backend/books/seed/fixed'
import { button, choose, field, tap } from '../support/controls'
import { expect, test } from '../support/test'
import { pickDay } from '../support/wheels'
import { sellChips } from './sellChips'

test('a goods page charts its sales, names its buyers and exports them', async ({ app }) => {
  sellChips(app, 'sale', 10)
  sellChips(app, 'saleReturn', 2)
  await app.signIn()
  await app.open('eventmenu.goodScanMain', { code: GOODS.chips.id })
  await button(app.screen, /^查看$/).click()
  const chart = app.screen.getByRole('figure', { name: '近30天销售' })
  // Both bookings have to be netted: 10 − 2 = 8 bags, and 8 at 12 make ¥96.00. The pattern is tied
  // to the end of the row only, so whatever stands before these three cells is left open.
  await expect(chart.getByRole('row').last()).toHaveText(/¥96\.00\s*¥36\.00\s*8$/)
  await expect(chart.locator('canvas')).toBeVisible()
  await expect(app.screen.getByRole('region', { name: '销售统计' })).toContainText('8袋¥96.00')

  const buyers = app.screen.getByRole('region', { name: '购买客户' })
  // Only the next request is lost. The first export fails with a message, and the same choice made
  // again goes through.
  await app.loseNextRequest('/getClientGoodsSaleVolumeListByClient.ac')
  await tap(buyers, '导出')
  await tap(app.window, '导出汇总')
  await expect(app.toast).toContainText('网络连接失败')
  await tap(buyers, '导出')
  // The promise is created before the tap and awaited after it; a wait begun later could miss the
  // event.
  const download = app.page.waitForEvent('download')
  await tap(app.window, '导出汇总')
  expect((await download).suggestedFilename()).toMatch(/^客户统计_.*\.xlsx$/)
  // isVisible answers at once without waiting, so a dialog is closed if it is there and its
  // absence is no failure.
  if (await app.dialog.isVisible()) await app.dialog.getByRole('button').last().click()

  await buyers.locator('.list-row', { hasText: CLIENTS.plain.clientName }).click()
  await buyers.getByRole('button', { name: /^XS/ }).click()
  await app.expectState('eventmenu.saleDetail')
})

test('a counter and a camera are added, and the shop is watched', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.passengerVolume')
  const visits = app.screen.getByRole('figure', { name: '进店人次' })
  await expect(visits.getByRole('row')).toHaveCount(25)
  await tap(app.screen, '新增设备')
  await field(app.screen, '店铺名称').fill('城南分店')
  await field(app.screen, '设备编号').fill('860000000000025')
  // Here the answer goes missing, not the request. Save is tapped once only, and still the form
  // has to close and the new shop has to be on offer.
  await app.loseNextAnswer('/passengerCounterSaveOrUpdate.ac')
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.passengerVolume')
  await tap(app.screen, '总店')
  await expect(button(app.window, '城南分店')).toBeVisible()
  await app.pressBack()
  await tap(app.screen, '进店记录')
  await app.expectState('eventmenu.pvRecord')
  await tap(app.screen, /^\d{4}-/)
  // Positive offsets go forward: this is the day after tomorrow, for which nothing can have been
  // recorded.
  await pickDay(app, getOffsetDayBegin(Date.now(), 2))
  await expect(app.screen).toContainText('这一天没有记录')

  await app.open('eventmenu.monitorMain')
  await tap(app.screen, '设备')
  await tap(app.screen, '新增设备')
  await field(app.screen, '设备名称').fill('收银台')
  await field(app.screen, '序列号').fill('203000117')
  await field(app.screen, '验证码').fill('ABCDEF')
  await tap(app.screen, '保存')
  await expect(app.toast).toContainText('不能重复添加')
  // The refused form stays open with its other fields filled, so only the serial number is typed
  // again.
  await field(app.screen, '序列号').fill('203000118')
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.monitorList')
  await expect(app.screen).toContainText('收银台')
  await app.pressBack()
  await tap(app.screen, '总店门口')
  await choose(app, '收银台')
  await tap(app.screen, '看直播')
  // The address must carry the serial number that was accepted, 203000118, which shows that the
  // choice of camera has reached the player.
  await expect(app.window).toContainText('203000118/1.live')
  await expect(app.window).not.toContainText('trial-')
})

test('the charts follow their own dates, kinds and months', async ({ app, page }) => {
  const { screen } = app
  const chart = (name: string) => screen.getByRole('figure', { name })
  const rows = (name: string) => chart(name).getByRole('row')
  await app.signIn()
  await app.open('eventmenu.saleVolumeChart')
  // The names of the series, and a row for each day.
  await expect(rows('销量走势')).toHaveCount(16)
  await screen.locator('[data-label="开始"]').click()
  // A start 40 days back is over the limit. The range is cut instead of refused: the 31 rows are
  // the names and 30 days, where 16 rows meant 15 days before.
  await pickDay(app, getOffsetDayBegin(Date.now(), -40))
  await expect(app.toast).toHaveText('查询时间范围不能超过30天')
  await expect(rows('销量走势')).toHaveCount(31)
  // A click lands in the middle of the canvas, so it is a point of the drawn line that has to show
  // its values.
  await chart('销量走势').locator('canvas').click()
  await expect(chart('销量走势')).toContainText(/销售额: ¥/)

  await tap(screen, '切换图表')
  await choose(app, '毛利分析')
  await app.expectState('eventmenu.statisticalChartProfit')
  await expect(rows('毛利排行前十')).toHaveCount(11)
  // Both rankings have 11 rows, the names and ten goods, so the count cannot tell them apart. The
  // texts are kept to prove that the rows did change.
  const best = await rows('毛利排行前十').allInnerTexts()
  await tap(screen, '毛利排行前十')
  await choose(app, '毛利率排行后十')
  await expect(rows('毛利率排行后十')).toHaveCount(11)
  expect(await rows('毛利率排行后十').allInnerTexts()).not.toEqual(best)
  await screen.locator('[data-label="结束"]').click()
  const end = getOffsetDayBegin(Date.now(), -2)
  // The wait and the pick start together, so the request cannot slip by before anyone listens for
  // it.
  const [asked] = await Promise.all([
    page.waitForRequest(/profitReportTopByGoodsJSON/),
    pickDay(app, end),
  ])
  // The end goes out as the last second of the chosen day, which keeps that whole day inside the
  // period.
  expect(asked.postDataJSON().endTime).toContain(`${dateFormat(end, DATE)}T23:59:59`)
  await app.pressBack()
  await app.expectState('eventmenu.main')

  await app.open('eventmenu.turnOverRateChart')
  await expect(rows('周转率排行前十')).toHaveCount(11)
  await screen.getByRole('tab', { name: '周转率排行后十' }).click()
  await expect(rows('周转率排行后十')).toHaveCount(11)
  await tap(screen, /年\d+月$/)
  await app.window.getByRole('button').last().click()
  await expect(screen).toContainText('这个月没有销售')
})
