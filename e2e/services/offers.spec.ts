/*
 * Checks what the app shows from outside the shop: offers in popups and banners, framed pages that
 * talk to the app through messages, and help called up by a shake. Offers are published through an
 * outside service and their read marks are counted in the shop's books. The frame tests tap
 * buttons of a small page and read its log, which tells which messages the app has answered.
 */
import { CLIENTS } from '../../backend/books/seed/fixed'
import type { App } from '../support/app'
import { button, tap } from '../support/controls'
import { actOutside } from '../support/outside'
import { openNewSale } from '../support/sale'
import { expect, test } from '../support/test'

/**
 * The note contains markup on purpose; the popup has to show the tags as plain text.
 */
const publish = (app: App, place: string, name: string) =>
  actOutside(app, 'campaigns/publish', { place, name, note: '<b>三步盘清库存</b>' })

const readMarks = (app: App) => app.shops.web.value('SELECT count(*) FROM slotReads')

async function openFrame(app: App, currentUrl: string) {
  await app.open('eventmenu.commonIFrame', { title: '活动', currentUrl })
  return app.screen.frameLocator('iframe').locator('body')
}

test('a popup and a banner lead to their pages, and are shown to a user once', async ({ app }) => {
  await publish(app, 'picturePopup', '年终盘点季')
  await publish(app, 'textPopup', '新功能')
  await publish(app, 'sale', '开单有礼')
  // The pictures of the offers are made to fail first. The popup must then stay away, the floating
  // entry falls back to an icon, and nothing may count as read.
  await app.page.route(/shape=(popup|float|slide)/, (route) => route.abort())
  // Created before signing in, because the failing request is sent during the start.
  const isLost = app.page.waitForEvent('requestfailed', (sent) => /shape=popup/.test(sent.url()))
  await app.signIn()
  await isLost
  await app.settle()
  await expect(app.window).toBeHidden()
  await expect(button(app.screen, '活动').locator('.van-icon')).toBeVisible()
  expect(readMarks(app)).toBe(0)
  // With the pictures let through again, the reload offers the same popup, since the failed
  // attempt left no mark.
  await app.page.unrouteAll()
  await app.page.reload()

  await tap(app.window, '年终盘点季')
  await expect(app.screen.getByRole('heading', { name: '年终盘点季' })).toBeVisible()
  // The mark is written in the background, so its count is polled.
  await expect.poll(() => readMarks(app)).toBe(1)

  await app.page.reload()
  // The second start goes on to the text popup; the picture popup has had its one showing.
  await app.answer('<b>三步盘清库存</b>', '打开小程序')
  await expect(app.window).toContainText('pages/start/index')
  await tap(app.window, '完成')

  await tap(app.screen, '三步开始做生意')
  await expect(app.screen.frameLocator('iframe').getByText('录入商品')).toBeVisible()
  await app.pressBack()

  await openNewSale(app)
  await tap(app.screen, '开单有礼')
  await app.expectState('eventmenu.commonIFrame')
  await app.pressBack()
  await app.expectState('eventmenu.saleEdit')
  await expect(button(app.screen, '开单有礼')).toBeHidden()
  // Three offers were published and three marks stand at the end, however often the app was
  // started.
  await expect.poll(() => readMarks(app)).toBe(3)
})

test('a framed page of our own is obeyed, and a foreign one ignored', async ({ app, page }) => {
  await app.signIn()
  const own = await openFrame(app, `${app.address}/activity/actions.html`)
  await tap(own, '读取登录信息')
  await tap(own, '检查存储空间')
  // The list must match in number and order: one answer for each button tapped, and no more.
  await expect(own.getByRole('log').getByRole('paragraph')).toHaveText([
    /SEND_LOGIN_DATA.*ZELSessionSID/,
    /verifyStorageSpace：file/,
  ])
  await tap(own, '分享本页')
  await tap(app.window, 'QQ好友')
  await expect(app.window.getByRole('link')).toHaveAttribute('href', /actions\.html$/)
  await tap(app.window, '完成')

  // Neither another window nor a way to the doors.
  await page.evaluate(() => postMessage({ actionType: 'goState', object: { goBack: true } }, '*'))
  // This message does come from the framed page, so it is the target, the sign-in screen, that
  // must be refused. The client list opened next shows that permitted requests still work.
  await own.evaluate(() =>
    parent.postMessage({ actionType: 'goState', object: { state: 'signin' } }, '*'),
  )
  await tap(own, '打开客户列表')
  await expect(app.screen).toContainText(CLIENTS.regular.clientName)
  await app.pressBack()
  await app.expectState('eventmenu.commonIFrame')

  // It is the same server under another host name, which makes it a different origin to the
  // browser and thus a foreign page to the app.
  const elsewhere = app.address.replace('127.0.0.1', 'localhost')
  const foreign = await openFrame(app, `${elsewhere}/activity/actions.html`)
  for (const action of ['打开客户列表', '打开小程序', '读取登录信息']) await tap(foreign, action)
  // That nothing happens can only be judged once the app has had time to act.
  await app.settle()
  await app.expectState('eventmenu.commonIFrame')
  await expect(app.window).toBeHidden()
  await expect(foreign.getByRole('log')).toBeEmpty()
})

test('the host for cached pages keeps its page between entries, and is deaf meanwhile', async ({
  app,
}) => {
  await app.signIn()
  const activity = { title: '活动', currentUrl: `${app.address}/activity/actions.html` }
  const framed = app.screen.frameLocator('iframe').locator('body')
  await app.open('eventmenu.subCommonIFrame', activity)
  await tap(framed, '读取应用版本')
  await tap(framed, '返回上一页')
  await app.expectState('eventmenu.main')

  await app.open('eventmenu.clientList')
  // The frame is found although another screen is open, which shows that its page was kept. If it
  // were gone, the next line would fail.
  const left = app.page.frame({ url: activity.currentUrl })
  await left!.evaluate(() => parent.postMessage({ actionType: 'FETCH_LOGIN_DATA' }, '*'))
  await app.open('eventmenu.subCommonIFrame', activity)
  await tap(framed, '检查存储空间')
  // The first entry survives from before the page was left, so the page was not loaded again. A
  // reply to the message sent meanwhile would appear as an extra entry.
  await expect(framed.getByRole('log').getByRole('paragraph')).toHaveText([
    /returnAppVersion/,
    /verifyStorageSpace/,
  ])

  await app.pressBack()
  // A different address replaces the kept page, and the log starts empty.
  await app.open('eventmenu.subCommonIFrame', { currentUrl: `${activity.currentUrl}?next` })
  await expect(framed.getByRole('log')).toBeEmpty()
})

test('a shake brings the help of the screen, once', async ({ app, page }) => {
  await app.signIn()
  await openNewSale(app)
  await page.evaluate(() => {
    // Eight swings in alternating directions count as one shake and must open one dialog, not
    // several.
    for (const x of [15, -15, 15, -15, 15, -15, 15, -15]) {
      dispatchEvent(new DeviceMotionEvent('devicemotion', { accelerationIncludingGravity: { x } }))
    }
  })
  await expect(page.getByRole('dialog', { name: '需要帮助吗？' })).toHaveCount(1)
  await tap(app.window, '查看功能教程')
  await expect(app.window).toContainText('与当前页面有关')
  await button(app.window, '商品排序').first().click()
  await expect(app.screen.frameLocator('iframe').getByText('怎样排序')).toBeVisible()
  await app.pressBack()
  await app.expectState('eventmenu.saleEdit')
})
