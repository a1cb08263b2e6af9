/*
 * Follows coupons from being made to being redeemed, with the text messages that announce them.
 * The tests act on the screens and count the outcome in the shop's database, where a coupon given
 * twice or a message sent twice would show. Much of the work lies in broken connections: a lost
 * request leaves the action undone, while a lost answer hides one that was carried out. The order
 * of the steps matters, since later steps rely on who received a coupon earlier.
 */
import { CLIENT_ITEMS, CLIENTS } from '../../backend/books/seed/fixed'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { COUPONS } from '../../backend/sales/seed/coupons'
import { authorizeAccount } from '../../backend/session/officialAccount'
import type { App } from '../support/app'
import { button, choose, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import {
  addByTap,
  chooseClient,
  expectDue,
  expectSold,
  signInAndOpenSale,
  watchSales,
} from '../support/sale'
import { expect, test } from '../support/test'

/**
 * Counts the coupons handed out under exactly this name, so copies with a longer name are not
 * included.
 */
const holders = ({ shops }: App, couponName: string) =>
  shops.web.value<number>(
    'SELECT count(*) FROM clientCoupons JOIN coupons ON coupons.id = couponId WHERE couponName = ?',
    couponName,
  )

/**
 * The highest id is the message written last.
 */
const lastMessage = ({ shops }: App) =>
  shops.web.value<string>('SELECT text FROM smsOutbox ORDER BY id DESC LIMIT 1')

/**
 * Opens the list, optionally with a crowd to send to. The notice has to be dismissed before the
 * list can be used, and the seeded coupon shows that the list has loaded.
 */
async function openCoupons(app: App, audience = {}) {
  await app.open('eventmenu.brdCouponList', audience)
  await tap(app.window, '我知道了')
  await expect(app.screen).toContainText(COUPONS.thanks.couponName)
}

test('a coupon is made, sent to a crowd with a message, copied, ended and still used', async ({
  app,
}) => {
  await app.signIn()
  // The screen expects `clientId` where the seed says `id`, so each client is reshaped into what a
  // crowd would pass on.
  const crowd = [CLIENTS.member, CLIENTS.debtor, CLIENTS.vip].map(
    ({ id: clientId, clientName, cellphone, clientItem }) => ({
      clientId,
      clientName,
      cellphone,
      clientItem,
    }),
  )
  await openCoupons(app, { onClientList: crowd, crowdName: '生日客户' })

  await tap(app.screen, '新增优惠券')
  await app.screen.getByLabel('名称').fill('生日满减')
  // The amounts entered here come back in the suggested text: a minimum of 100 and 15 off give
  // 满100减15.
  await app.screen.getByLabel('最低消费').fill('100')
  await app.screen.getByLabel('优惠金额').fill('15')
  // Two coupons for a crowd of three make the limit that is tested below.
  await app.screen.getByLabel('发放数量').fill('2')
  await expect(app.screen.getByLabel('推广文案')).toHaveValue(/满100减15门店专属生日优惠券/)
  await tap(app.screen, /适用商品/)
  await tap(app.window, '全选')
  // Left by the back button, it is not for all goods.
  await expect(button(app.window, '全部取消')).toBeVisible()
  await app.pressBack()
  await expect(app.screen).toContainText(/已选 \d+ 个单品/)
  await tap(app.screen, /^可领取的客户/)
  // Ticking every kind of client one by one must be summed up as all clients.
  for (const { name } of Object.values(CLIENT_ITEMS)) await choose(app, name)
  await tap(app.window, /^确定/)
  await expect(button(app.screen, /^可领取的客户/)).toContainText('全部客户')
  await tap(app.screen, '保存')

  // The new coupon is offered for sharing at once. Two of the three can have it.
  await expect(app.window.getByAltText('海报')).toBeVisible()
  // Even without knowing who already has the coupon, the window must open with its two clients
  // chosen.
  await app.loseNextRequest('/getReceivedCouponClientIds.ac')
  await tap(app.window, '发给客户')
  await expect(app.window).toContainText('已选 2')
  await app.window.getByRole('checkbox', { name: CLIENTS.debtor.clientName }).click()
  await app.pressBack()
  await app.pressBack()
  await app.screen.getByRole('listitem').filter({ hasText: '生日满减' }).getByText('分享').click()
  await tap(app.window, '发给客户')
  // The choice survives closing the window: with the debtor unticked, one of the two is left.
  await expect(app.window).toContainText('已选 1')
  await app.window.getByRole('checkbox', { name: CLIENTS.debtor.clientName }).click()
  await app.window.getByPlaceholder(/名称/).fill(CLIENTS.vip.clientName)
  await app.window.getByRole('checkbox', { name: CLIENTS.vip.clientName }).click()
  // The debtor is ticked again, which uses up both coupons, so the third client is turned away.
  await expect(app.toast).toContainText('已达到最大发送量')
  await tap(app.window, '下一步')
  await app.window.getByRole('switch', { name: '短信通知' }).click()
  await expect(app.window).toContainText('满100减15优惠券已放入您的账户')
  await tap(app.window, '发放')
  await expect(app.window).toContainText('优惠券已发放')
  // Two clients were chosen and two coupons exist, so two are held.
  expect(holders(app, '生日满减')).toBe(2)
  expect(lastMessage(app)).toContain('满100减15')
  await tap(app.window, '完成')

  // The list knows the whole coupon.
  await app.loseNextRequest('/couponGet.ac')
  await tap(app.screen, '生日满减')
  await tap(app.screen, '复制为新优惠券')
  await expect(app.screen.getByLabel('名称')).toHaveValue('生日满减')
  await app.screen.getByLabel('名称').fill('生日满减二')
  await tap(app.screen, '保存')
  await expect(app.window.getByAltText('海报')).toBeVisible()

  // A message whose answer is lost is not sent again, and whom it was for is remembered.
  const messages = () => app.shops.web.value<number>('SELECT count(*) FROM smsOutbox') ?? 0
  const before = messages()
  // The message goes out but its answer is lost, and the request that asks for the outcome fails
  // as well. The app then has no way to know, and must say so.
  await app.loseNextAnswer('/sendSmBatchWithVariable.ac')
  await app.loseNextRequest('/save/outcome.ac')
  await tap(app.window, '短信推广')
  await app.window.getByPlaceholder(/名称/).fill(CLIENTS.vip.clientName)
  await app.window.getByRole('checkbox', { name: CLIENTS.vip.clientName }).click()
  await tap(app.window, /^发送短信/)
  await app.answer('还不能确认是否已成功')
  await tap(app.window, '短信推广')
  // Nobody is ticked this time. The button works because the earlier choice was kept, and the same
  // sending is recognised.
  await tap(app.window, /^发送短信/)
  await app.answer('这次没有重复提交')
  await expect(app.window).toBeHidden()
  // Both attempts together add exactly one message.
  expect(messages()).toBe(before + 1)

  // Where the list cannot be read after a save, no older coupon is offered instead of the new one.
  const lists = '**/couponListJSON.ac*'
  await tap(app.screen, '生日满减')
  await tap(app.screen, '复制为新优惠券')
  await app.screen.getByLabel('名称').fill('生日满减三')
  await app.page.route(lists, (route) => route.abort())
  await tap(app.screen, '保存')
  await expect(app.toast).toContainText('网络连接失败')
  await app.settle()
  // No sharing window may open, because the new coupon could not be found in a list that was not
  // read.
  await expect(app.window).toHaveCount(0)
  // The block is lifted here, or later readings of the list would fail too.
  await app.page.unroute(lists)

  // The exact text keeps the two copies out, as their names begin with the same words. The same
  // locator serves on both tabs: the coupon leaves the first and appears on the ended one.
  const row = app.screen
    .locator('.coupon')
    .filter({ has: app.page.getByText('生日满减', { exact: true }) })
  await row.getByRole('button', { name: '结束' }).click()
  await app.answer('结束后该优惠券将不能被领取')
  await expect(row).toHaveCount(0)
  await app.screen.getByRole('tab', { name: '已结束' }).click()
  await expect(row).toBeVisible()

  // It still serves whoever has it.
  const sales = watchSales(app)
  await app.open('eventmenu.saleEdit')
  await chooseClient(app, CLIENTS.member.clientName)
  await scanWithGun(app.page, ...Array<string>(3).fill(GOODS.water.box.barCode))
  // 122.55 is above the minimum of 100, so the coupon applies and leaves 122.55 - 15 = 107.55.
  await expectDue(app, '122.55')
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, /优惠券/)
  await app.window.getByRole('checkbox', { name: '生日满减' }).click()
  await expectDue(app, '107.55')
  await tap(app.window, '出售')
  await expectSold(app)
  expect(sales()).toMatchObject([{ needAmount: 107.55, couponPromotionAmount: 15 }])
})

test('a coupon sent from the open order is used on it, also when its message is lost', async ({
  app,
}) => {
  await signInAndOpenSale(app)
  await chooseClient(app, CLIENTS.prepaid.clientName)
  await addByTap(app, GOODS.tissue.name, GOODS.tissue.name)
  await tap(app.screen, '更多')
  await tap(app.window, '给客户发优惠券')
  await app.window.getByRole('checkbox', { name: COUPONS.small.couponName }).click()
  await tap(app.window, /^发放/)
  // The first sending is refused by the server's own answer, which is not the same as a lost
  // connection. `times: 1` lets the next attempt through.
  await app.page.route(
    /sendCouponToClient/,
    (route) => route.fulfill({ json: { statusCode: 0, content: '优惠券已领完' } }),
    { times: 1 },
  )
  await tap(app.window, '发放')
  await expect(app.toast).toHaveText('发送失败，请稍后重试！')
  await app.window.getByRole('switch', { name: '短信通知' }).click()
  // The coupon is given but its message is not sent. The toast has to tell the two apart, or the
  // shop would give the coupon again.
  await app.loseNextRequest('/sendSmBatchWithVariable.ac')
  await tap(app.window, '发放')
  await expect(app.toast).toContainText('优惠券已发放，但短信没有发出')

  await tap(app.screen, '更多')
  await tap(app.window, '给客户发优惠券')
  await app.window.getByRole('checkbox', { name: COUPONS.thanks.couponName }).click()
  await tap(app.window, /^发放/)
  await app.window.getByRole('switch', { name: '短信通知' }).click()
  // This time the message may have gone out, so the wording is uncertain and points to the sending
  // records.
  await app.loseNextAnswer('/sendSmBatchWithVariable.ac')
  await app.loseNextRequest('/save/outcome.ac')
  await tap(app.window, '发放')
  await expect(app.toast).toContainText('还不能确认短信是否发出，请先查看发送记录')
  await expect(app.dialog).toBeHidden()

  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, /优惠券/)
  // The coupon just sent can be used on the order that was open all along.
  await expect(app.window.getByRole('checkbox', { name: COUPONS.small.couponName })).toBeVisible()
})

test('after a sale its client is given a coupon, and the activity card counts it', async ({
  app,
}) => {
  const { web } = app.shops
  web.run(`INSERT OR REPLACE INTO companyConfig VALUES ('activityAssistant', '1')`)
  // The account row is kept before it is deleted, so it can be put back later with 50 messages.
  const account = web.get<{ signName: string }>('SELECT * FROM smsAccount')
  web.run('DELETE FROM smsAccount')
  const sql = `SELECT ordersSn FROM documents WHERE kind = 'sale' AND state = 2 AND clientId = ?`
  const ordersSn = web.value<string>(sql, CLIENTS.debtor.id) ?? ''
  await app.signIn()
  await app.open('eventmenu.saleDetail', { ordersSn })
  await tap(app.screen, /^活动助手/)
  await expect(app.window).toContainText('0张')
  await tap(app.window, '优惠券')
  await expect(app.window).toContainText('客户还没有优惠券')
  await tap(app.window, '发优惠券')
  await app.window.getByRole('checkbox', { name: COUPONS.thanks.couponName }).click()
  // Without this row the shop has no authorised official account, which the notice switch needs
  // further down.
  web.run('DELETE FROM officialAccount')
  await tap(app.window, /^发放/)
  await expect(app.window).toContainText('剩余 0 条')
  await app.window.getByRole('switch', { name: '短信通知' }).click()
  // With no messages left, the switch leads to another page instead of turning on.
  await app.expectState('eventmenu.commonIFrame')
  web.insert('smsAccount', { ...account, remainTimes: 50 })
  await app.pressBack()
  // Coming back must read the remaining number again, since it changed from 0 to 50 in the
  // meantime.
  await expect(app.window).toContainText('剩余 50 条')
  await app.settle()
  const notice = app.window.getByRole('switch', { name: '公众号通知' })
  await app.loseNextRequest('/getAuthInfo.ac')
  await notice.click()
  await expect(app.window).toContainText('授权后，用您自己的公众号服务客户')
  await app.pressBack()
  // The authorisation happens outside the app, so the same switch that was refused before now
  // turns on.
  authorizeAccount(web)
  await notice.click()
  await expect(notice).toBeChecked()
  // The coupon is given although its answer is lost. The single coupon counted at the end shows
  // that it was not given a second time.
  await app.loseNextAnswer('/sendCouponToClient.ac')
  await tap(app.window, '发放')
  await tap(app.window, '完成')
  await expect(app.window).toContainText(COUPONS.thanks.couponName)

  // Without a phone number the message switch must fall back to off.
  web.run(`UPDATE clients SET cellphone = '' WHERE id = ?`, CLIENTS.debtor.id)
  await tap(app.window, '发优惠券')
  await app.window.getByRole('checkbox', { name: COUPONS.small.couponName }).click()
  await tap(app.window, /^发放/)
  const message = app.window.getByRole('switch', { name: '短信通知' })
  await message.click()
  await expect(app.toast).toContainText('未填写手机号')
  await expect(message).not.toBeChecked()
  await app.pressBack()
  await app.pressBack()

  await app.pressBack()
  // The card showed 0张 at the start. The second coupon was abandoned before sending, so the count
  // is 1.
  await expect(app.window).toContainText('1张')
})
