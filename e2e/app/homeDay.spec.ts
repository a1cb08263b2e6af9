/*
 * Plays a shop's day on the home screen: searching, scanning, selling, reading figures and meeting
 * the dialogs and offers that appear there. Most of the set-up goes straight into the shop's
 * database, and the page is then expected to catch up when home is reopened, the app becomes
 * visible again or the clock moves on. Where timing matters, a test holds or drops one request and
 * lets it go at a chosen moment. Waits for a request or reply are mostly set up before the action
 * that causes it.
 */
import type { Locator } from '@playwright/test'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { PUBLIC_BARCODES } from '../../backend/books/catalogue/seed/publicBarcodes'
import { CLIENTS } from '../../backend/books/seed/fixed'
import { ACCOUNTS } from '../../backend/session/accounts'
import { grantOnly } from '../../backend/session/rights'
import type { App } from '../support/app'
import { button, choose, flip, tap } from '../support/controls'
import { scanWithGun, showToCamera } from '../support/devices'
import { fingerOn } from '../support/finger'
import { actOutside } from '../support/outside'
import { expectDue, expectSold, openNewSale } from '../support/sale'
import { shopDay } from '../support/days'
import { expect, test } from '../support/test'

/**
 * The exact name keeps a region whose longer name contains this one from matching too.
 */
const region = (app: App, name: string) => app.screen.getByRole('region', { name, exact: true })
const figures = (app: App) => region(app, '经营数据').getByRole('definition')

/**
 * businessTime counts milliseconds, so -3 days takes 259,200,000 off every document, and a later
 * +3 restores the same times.
 */
const moveDocuments = ({ shops }: App, days: number) =>
  shops.web.run('UPDATE documents SET businessTime = businessTime + ? * 86400000', days)

/** Moves the sample shop's documents out of today and yesterday. */
const beginQuietDay = (app: App) => moveDocuments(app, -3)

/**
 * Starts and ends at home. Two scans of the same chips make one sale of 2 × 6.50 = 13.00, the
 * amount that the figures are compared with later.
 */
async function sellChipsAndReturnHome(app: App) {
  await openNewSale(app)
  await scanWithGun(app.page, GOODS.chips.barCode, GOODS.chips.barCode)
  await expectDue(app, '13.00')
  await tap(app.screen, '出售')
  await expectSold(app)
  await app.pressBack()
  await app.expectState('eventmenu.main')
}

test('one field finds goods, functions, people and help', async ({ app }) => {
  await app.signIn()
  await tap(app.screen, /^搜索商品/)
  await expect(app.window.getByRole('region', { name: '近7天热销' })).toBeVisible()

  for (const [tab, keyword, found, state] of [
    ['商品', '原味薯片', GOODS.chips.name, 'eventmenu.goodScanMain'],
    ['功能', '客户对', '客户对账', 'eventmenu.clientDebt'],
    ['客户/供应商', CLIENTS.debtor.clientName, CLIENTS.debtor.clientName, 'eventmenu.clientDetail'],
  ] as const) {
    // The search window is opened once, before the loop. Going back from a result must bring it up
    // again, or the next round would find no field to fill.
    await app.window.getByRole('searchbox').fill(keyword)
    await app.window.getByRole('searchbox').press('Enter')
    await app.window.getByRole('tab', { name: tab }).click()
    if (tab === '商品')
      await expect(app.window.getByRole('listitem')).toHaveText([/SP00001.*¥6\.50/])
    await tap(app.window, found)
    await app.expectState(state)
    await app.pressBack()
    await app.expectState('eventmenu.main')
  }

  await app.window.getByRole('tab', { name: '帮助教程' }).click()
  // No Enter is pressed here: with the help tab already open, typing alone has to narrow the list.
  await app.window.getByRole('searchbox').fill('配对码')
  await expect(app.window.getByRole('listitem')).toHaveText([/连接蓝牙打印机/])
  await app.pressBack()
  await expect(app.window).toHaveCount(0)
})

test('a scan opens its goods or its link, and an unknown code is added', async ({ app, page }) => {
  await app.signIn()
  // Typing keeps to this range; a scan does not.
  await page.evaluate(() => localStorage.setItem('goodSearchRange', '["name"]'))
  await scanWithGun(page, GOODS.water.barCode)
  await app.expectState('eventmenu.goodScanMain')
  await expect(app.screen).toContainText(GOODS.water.name)
  await app.pressBack()
  await app.expectState('eventmenu.main')

  // The code is put on the shirt as a whole and not on one of its variants, so the scan cannot
  // pick one and has to list them all.
  app.shops.web.update('spus', GOODS.shirt.spuId, { spuBarCode: 'SHIRT' })
  // Only one request is lost: the first scan reports the failure, and the same scan repeated must
  // work without a reload.
  await app.loseNextRequest('goodsExactSelectForOrder.ac')
  await scanWithGun(page, 'SHIRT')
  await expect(app.toast).toHaveText('扫码获取商品信息失败')
  await scanWithGun(page, 'SHIRT')
  await expect(app.window.getByRole('listitem')).toHaveCount(GOODS.shirt.skuIds.length)
  await app.pressBack()

  await tap(app.screen, '扫一扫')
  // A link to the app's own address opens inside the app, in a frame, and back leads home again.
  await showToCamera(page, `${app.address}/site/help/quickStart.html`)
  await app.expectState('eventmenu.commonIFrame')
  await app.pressBack()
  await app.expectState('eventmenu.main')

  // The shop does not stock this code, but the public barcode list knows it and supplies the name
  // for the new goods.
  const { barcode, goodName } = PUBLIC_BARCODES.lemonTea
  await scanWithGun(page, barcode)
  await expect(app.window.getByRole('region', { name: '条码库' })).toContainText(goodName)
  await tap(app.window, '用此条码新增')
  await app.expectState('eventmenu.goodEdit')
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.main')
  // Saving returns to home with the scan's result open, now holding the goods just added.
  await expect(app.window.getByRole('listitem')).toHaveText([new RegExp(goodName)])
})

test('shortcuts are removed, added, dragged and saved', async ({ app, page }) => {
  app.shops.web.update('staff', ACCOUNTS.owner.id, { mobileHomeCfg: '20,21,30' })
  await app.signIn()
  await tap(app.screen, '全部功能')
  await tap(app.screen, '编辑常用功能')
  // While editing, a tap on a chosen shortcut removes it and a tap on another one appends it. From
  // 20,21,30 this drops 21 and puts 10 at the end, giving 20,30,10.
  await tap(app.screen, '销售历史')
  await tap(app.screen, '采购开单')
  const cells = region(app, '常用功能').getByRole('button')
  await expect(cells).toHaveText(['销售开单', '客户管理', '采购开单'])

  await expect(app.screen.locator('.waiting')).toHaveCount(0)
  await cells.last().hover()
  await page.mouse.down()
  // The button has to stay down until the cell is picked up; moving earlier would not count as
  // dragging.
  await expect(app.screen.locator('.sortable-chosen')).toBeVisible()
  const first = await cells.first().boundingBox()
  // The move is split into ten steps because sorting reacts to the movements on the way. The
  // target lies a little inside the first cell, not on its edge.
  await page.mouse.move(first!.x + 10, first!.y + 30, { steps: 10 })
  await expect(cells.first()).toHaveText('采购开单')
  await page.mouse.up()

  await tap(app.screen, '保存')
  await expect(app.toast).toHaveText('操作成功，返回继续使用。')
  await app.pressBack()
  await expect(region(app, '常用功能').locator('.shortcut__name')).toHaveText([
    '采购开单',
    '销售开单',
    '客户管理',
    '全部功能',
  ])
  const stored = 'SELECT mobileHomeCfg FROM staff WHERE id = ?'
  // Dragging turned 20,30,10 into 10,20,30, which shows that the order on the screen is what gets
  // stored.
  expect(app.shops.web.value(stored, ACCOUNTS.owner.id)).toBe('10,20,30')
})

test('the figures follow a sale, and a late reply shows no other period', async ({ app, page }) => {
  beginQuietDay(app)
  await app.signIn()
  await expect(figures(app)).toHaveText(['¥0.00', '¥0.00', '¥0.00', '0'])
  // Counting begins after the first figures have loaded, so the one load expected below is the one
  // caused by coming back from the sale.
  let loads = 0
  page.on('request', (request) => (loads += Number(request.url().includes('salesOverview'))))
  await sellChipsAndReturnHome(app)
  // Two packets sold for 13.00 leave 4.60, which is 2.30 each.
  await expect(figures(app)).toHaveText(['¥13.00', '¥13.00', '¥4.60', '2'])
  await app.settle()
  expect(loads).toBe(1)

  // What colleagues do shows on coming back to home, and to the app.
  moveDocuments(app, -3)
  await tap(app.screen, '查看报表')
  await app.expectState('eventmenu.saleReportDetail')
  await app.pressBack()
  await expect(figures(app).first()).toHaveText('¥0.00')
  moveDocuments(app, 3)
  // The event is sent by hand, since the page is not really hidden during the test. The void keeps
  // the event's result from being handed back.
  const comeBack = () =>
    page.evaluate(() => void document.dispatchEvent(new Event('visibilitychange')))
  await comeBack()
  await expect(figures(app).first()).toHaveText('¥13.00')
  await app.settle()

  // A phone that wakes up has no network yet.
  await app.loseNextRequest('/salesOverview.ac')
  // The listener is set up together with the event, so a request that fails at once is not missed.
  await Promise.all([page.waitForEvent('requestfailed'), comeBack()])
  await expect(region(app, '经营数据')).toHaveAttribute('aria-busy', 'false')
  // A failed refresh keeps the last known figures and does not blank them.
  await expect(figures(app).first()).toHaveText('¥13.00')

  let answerLate = () => {}
  // A promise runs its function at once, so answerLate already releases the request by the time it
  // is called; the empty function only satisfies the compiler.
  const held = new Promise<void>((resolve) => (answerLate = resolve))
  // Only the first request, the one for the year, is held. The one for yesterday passes and is
  // answered earlier, so the replies arrive in the wrong order.
  await page.route(/salesOverview/, (route) => held.then(() => route.continue()), { times: 1 })
  await tap(app.screen, '今日数据')
  await choose(app, '本年数据')
  await expect(figures(app).first()).toHaveText('—')
  await tap(app.screen, '本年数据')
  await choose(app, '昨日数据')
  await expect(figures(app).first()).toHaveText('¥0.00')
  answerLate()
  await app.settle()
  // The year's reply has now come, but yesterday is the chosen period, so its ¥0.00 must stand.
  await expect(figures(app).first()).toHaveText('¥0.00')

  await tap(app.screen, '数据设置')
  await flip(app.window, '销售数据')
  await tap(app.window, '保存')
  await expect(app.toast).toHaveText('保存成功')
  await page.reload()
  // Both the chosen period and the switched-off sales figures survive the reload; the customer
  // figures move up behind the period's name.
  await expect(region(app, '经营数据')).toContainText(/昨日数据.*消费客户/)
  await tap(app.screen, '隐藏数据')
  await expect(figures(app).first()).toHaveText('****')
})

test('home that stays lit over midnight shows the new day above its figures', async ({
  app,
  page,
}) => {
  // The clock must be replaced before the app starts, or its timers would run on real time and
  // fastForward would not reach them.
  await page.clock.install()
  await app.signIn()
  const label = (after: number) => `${shopDay(after).format('M月D日')} 星期`
  await expect(app.screen).toContainText(label(0))
  await page.clock.fastForward('24:00:00')
  await expect(app.screen).toContainText(label(1))
})

test('the tabs for sales and statistics', async ({ app, page }) => {
  beginQuietDay(app)
  await app.signIn()
  await sellChipsAndReturnHome(app)
  const tabs = app.screen.getByRole('navigation')
  await tap(tabs, '销售')
  await tap(app.screen, /^收款二维码/)
  await expect(app.window).toContainText('请客户扫码付款')
  await app.pressBack()
  await tap(app.screen, '销售历史')
  await app.expectState('eventmenu.saleList')
  await app.pressBack()

  // A week has passed since the last invitation to the album's report.
  const { id: userId } = ACCOUNTS.owner
  // The row goes in before the statistics tab is opened, because opening the tab is what brings up
  // the invitation.
  app.shops.web.insert('userConfig', { userId, configKey: 'albumReportNewsTime', configValue: '1' })
  const asked = page.waitForRequest(/saleDetailListSumSimple/)
  await tap(tabs, '统计')
  // The period must reach to the last second of the day in the shop's time zone, or sales made
  // later today would be left out.
  expect((await asked).postDataJSON().endTime).toMatch(/T23:59:59\.000\+0800$/)
  await app.answer('点击查看过去7天', '查看')
  await app.expectState('eventmenu.ablumReportListByPost')
  await app.pressBack()
  await expect(region(app, '今日概况')).toContainText('1销售笔数¥13.00')
  await expect(region(app, '今日收支结余')).toContainText('******')
  // The save is recognised by the setting named in its body, as other settings may be saved around
  // the same time.
  const saved = page.waitForResponse((reply) =>
    /banlanceAmountSumShowed/.test(reply.request().postData() ?? ''),
  )
  await tap(app.screen, '显示结余')
  await saved
  await page.reload()
  await app.expectState('eventmenu.main')
  // After a reload the settings arrive later than the screen. Opening the statistics before that
  // could show the balance as still hidden.
  await page.evaluate(() => window.corvio.configurationLoaded())
  await app.open('eventmenu.statisticsTabNew')
  await expect(region(app, '今日收支结余')).toContainText('¥13.00')

  // The app stays open over night.
  await expect(region(app, '今日概况')).toContainText('1销售笔数')
  // Only the page's date jumps ahead by one day; its timers keep running. The screen learns of the
  // new day when the app becomes visible, and yesterday's sale no longer counts.
  await page.clock.setFixedTime(Date.now() + 86_400_000)
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await expect(region(app, '今日概况')).toContainText('0销售笔数¥0.00')
})

test('home sells while everything around its shortcuts fails', async ({ app, page }) => {
  const extras =
    /overview\/|firstLogin|Message|MsgCount|Counselor|MarketingCenter|MallLog|optActivity|activityIcon/
  await page.route(
    (url) => extras.test(url.pathname) && !url.pathname.includes('/assets/'),
    (route) => route.abort(),
  )
  await app.signIn()
  await expect(region(app, '经营数据')).toContainText('点击重试')
  // Failures of these extras stay quiet: the figures offer a retry in their place, and no message
  // covers the screen.
  await expect(app.toast).toBeHidden()
  await sellChipsAndReturnHome(app)

  await expect(region(app, '经营数据')).toContainText('点击重试')
  await page.unrouteAll()
  // With the blocks lifted, one request for the customers' figures still fails. Sales figures must
  // appear all the same, and the customers' tab keeps a retry of its own.
  await app.loseNextRequest('/clientOverview.ac')
  await tap(app.screen, /点击重试/)
  await expect(figures(app).first()).toContainText('¥')
  await app.screen.getByRole('tab', { name: '客户' }).click()
  await expect(region(app, '经营数据')).toContainText('点击重试')
})

test('a newcomer gets the guide once, and names her shop when no order is open', async ({
  app,
  page,
}) => {
  // Without these rows every member of staff counts as new. The shop's name is then set to a bare
  // phone number, so that the app asks for a proper one.
  app.shops.web.run('DELETE FROM welcomedStaff')
  app.shops.web.run(`UPDATE company SET comName = '13800000001'`)
  await actOutside(app, 'campaigns/publish', { place: 'picturePopup', name: '年终盘点季' })
  let answer = () => {}
  // The reply is held back until the user has opened a sale. The dialogs that depend on it must
  // not cover her order, and wait until she is home again.
  const isOrderOpen = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/isCompanyRegistrant.ac', (route) => isOrderOpen.then(() => route.continue()))
  const asked = page.waitForRequest('**/isCompanyRegistrant.ac')
  await app.startAsKnown('owner')
  await asked
  await tap(app.screen, /^销售开单/)
  await app.expectState('eventmenu.saleEdit')
  answer()
  await page.waitForResponse('**/isCompanyRegistrant.ac')
  await app.pressBack()
  await app.expectState('eventmenu.main')

  // The dialogs come one after another: the shop's name, the guide, then the campaign's picture.
  // Each has to be closed before the next can be reached.
  await app.window.getByRole('textbox', { name: '店铺名称' }).fill('花')
  await tap(app.window, '保存')
  await expect(app.toast).toHaveText('店铺名称不符合标准，请重新填写')
  await app.window.getByRole('textbox', { name: '店铺名称' }).fill('花花小店')
  await app.window.getByRole('textbox', { name: '联系人' }).fill('李花')
  await tap(app.window, '保存')
  await tap(app.window, '我知道了')
  await expect(button(app.window, '年终盘点季')).toBeVisible()
  await tap(app.window, '关闭')
  await expect(app.screen.getByRole('heading', { level: 1 })).toHaveText('花花小店')

  await page.reload()
  await app.expectState('eventmenu.main')
  await app.settle()
  // None of the three may return on a second start, so the check waits until loading has settled.
  await expect(app.window).toHaveCount(0)
})

test('the guide names no step that its reader may not take', async ({ app }) => {
  app.shops.web.run('DELETE FROM welcomedStaff')
  grantOnly(app.shops.web, ACCOUNTS.salesperson.id, ['goodsManView'])
  await app.startAsKnown('salesperson')
  // A list with one pattern demands exactly one item, so a step that needs any other right would
  // fail the test.
  await expect(app.window.getByRole('listitem')).toHaveText([/查商品/])
})

test('the floating button opens the offer once, then WeChat, a pushed activity and help', async ({
  app,
  page,
}) => {
  await app.signIn()
  const float = {
    title: '年货节',
    openType: 'appRouter',
    path: 'eventmenu.clientList',
    clickHide: true,
    endTime: Date.now() + 3_600_000,
  }
  // The activity is stored under the owner's id, as if a push had delivered it, and ends an hour
  // from now. It gets its turn only after the two other offers have been opened.
  await page.evaluate(([key, text]) => localStorage.setItem(key, text), [
    `jpushActivityFloat${ACCOUNTS.owner.id}`,
    JSON.stringify(float),
  ] as const)
  await tap(app.screen, '活动')
  await app.expectState('eventmenu.commonIFrame')
  await app.pressBack()
  await tap(app.screen, '微信自动运营')
  await app.expectState('eventmenu.weChatPlatform')
  await app.pressBack()
  await tap(app.screen, '年货节')
  await app.expectState('eventmenu.clientList')
  await app.pressBack()
  await tap(app.screen, '使用帮助')
  await expect(app.window).toContainText('查看功能教程')
})

test('a stroke opens the menu, but not one that moves the floating button or a banner', async ({
  app,
  page,
}) => {
  await app.signIn()
  const finger = await fingerOn(page)
  const float = button(app.screen, '活动')
  const [left, right] = [button(app.screen, '菜单'), button(app.screen, '扫一扫')]
  const drag = async (from: Locator, to: Locator) => {
    await finger.hold(from)
    await finger.dragTo(to)
    await finger.lift()
  }
  const x = async () => (await float.boundingBox())?.x
  const { width } = page.viewportSize()!
  // Let go at either side, the button comes to rest against that edge. It is 44 wide, so on a
  // screen of 390 its left side would end at 346.
  await drag(float, left)
  await expect.poll(x).toBe(0)
  await drag(float, right)
  await expect.poll(x).toBe(width - 44)
  await drag(app.screen.locator('.van-swipe'), right)
  await expect(app.window).toBeHidden()

  // The same stroke from left to right, begun on neither the button nor the banner, does open the
  // menu. This shows that the strokes above were long enough to do so.
  await drag(left, right)
  await expect(app.window).toContainText('退出登录')
})

test('all staff see the marketing centre, which its right opens', async ({ app }) => {
  await app.signIn('salesperson')
  const panel = region(app, '营销中心')
  await panel.scrollIntoViewIfNeeded()
  await expect(panel.locator('.figure').first()).toHaveText(/^\d/)
  await tap(panel, '查看全部')
  await app.answer('权限不足，请联系贵公司负责人授权')
})
