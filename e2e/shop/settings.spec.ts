/*
 * Walks through the pages on which the shop is set up, from the linking of members to payments,
 * banners and customer service, and checks the messages and in places the stored configuration.
 * Much of it is about things going wrong: a request that never ends, a refusal, a lost answer, or
 * a colleague's change written straight to the database while a page is open. Such a trap has to
 * be laid before the tap that sends the request, and a trap limited to one use lets the next try
 * through.
 */
import { CLIENTS, SETTLEMENT_ACCOUNTS, STOREHOUSES, STORES } from '../../backend/books/seed/fixed'
import { MEMBERS } from '../../backend/clients/members'
import { readBaseConfig, storeBaseConfig } from '../../backend/shop/baseConfig'
import { payConfigOf } from '../../backend/shop/payments'
import type { App } from '../support/app'
import { choose, flip, tap } from '../support/controls'
import { choosePictures } from '../support/devices'
import { expect, test } from '../support/test'

async function openHome(app: App) {
  await app.signIn()
  await app.open('eventmenu.brdMain')
}

/**
 * An array of one pattern also demands that exactly one radio is shown, so the click waits until
 * the search has narrowed the list.
 */
async function pickClient(app: App, { clientName }: { clientName: string }) {
  await app.window.getByRole('searchbox').fill(clientName)
  await expect(app.window.getByRole('radio')).toHaveText([new RegExp(clientName)])
  await app.window.getByRole('radio').click()
}

test('a visitor is moved to another client, and a newcomer is linked to hers', async ({ app }) => {
  const { member, debtor, plain, prepaid } = CLIENTS
  // The visitors' server hangs, and holds back no other figure.
  await app.page.route(/getCurrentVisitMemberMallLog/, () => {}, { times: 1 })
  await openHome(app)
  // Asking for a digit from 1 to 9 rules out an empty or zero figure while the visitors' request
  // is still hanging.
  await expect(app.screen).toContainText(/近7天订单\s*[1-9]/)
  await tap(app.screen, '访客记录')
  await app.screen.getByRole('button', { name: '游客' }).first().click()
  await expect(app.toast).toHaveText('无法查看游客信息！')
  await tap(app.screen, '按明细')
  await choose(app, '按客户')
  await expect(app.screen.getByText('更早')).toBeVisible()
  await app.screen.getByRole('button', { name: member.clientName, exact: true }).click()

  await app.expectState('eventmenu.brdMemberEdit')
  await tap(app.screen, '更换绑定客户')
  await app.answer('新转单的Brindle订单则属于新客户的销售单', '继续解绑')
  await pickClient(app, debtor)
  // This client already has a member and is refused. The window stays open, so the next pick can
  // follow at once.
  await expect(app.toast).toHaveText('该客户已绑定会员,无法绑定')
  await pickClient(app, plain)
  await app.answer('确认将会员绑定该客户', '确认绑定')
  await app.answer('成功解绑会员并绑定新客户', '查看对应客户')
  await expect(app.screen).toContainText('商城会员')
  await app.pressBack()
  await expect(app.screen).toContainText(plain.clientName)

  await app.pressBack()

  await app.screen.getByRole('button', { name: MEMBERS.newcomer.nickName, exact: true }).click()
  await tap(app.screen, '绑定客户')
  await app.expectState('eventmenu.memberEdit')
  await tap(app.screen, '绑定')
  await app.answer('请选择客户')
  await tap(app.screen, '选择客户')
  await pickClient(app, prepaid)
  await expect(app.screen).toContainText('待绑定的客户')
  // Fails the first bind only. The second tap, after the page has settled, goes through, so the
  // chosen client must have survived the error.
  await app.page.route(
    (url) => url.pathname.endsWith('/bindMemberClient.ac'),
    (route) => route.fulfill({ json: { statusCode: 0, content: '系统繁忙' } }),
    { times: 1 },
  )
  await tap(app.screen, '绑定')
  await app.answer('系统繁忙')
  await app.settle()
  await tap(app.screen, '绑定')
  await app.answer('保存成功')
  await tap(app.screen, '解除绑定')
  await app.answer('将不能享受分类价格', '确认')
  await app.answer('解除绑定成功')
  await expect(app.screen).toContainText('未绑定')
})

test('payments lead to places by store, which then cannot be deleted', async ({ app }) => {
  const { main, south } = STOREHOUSES
  const { bank, southCash } = SETTLEMENT_ACCOUNTS
  const db = app.shops.web
  await openHome(app)
  await tap(app.screen, '店铺设置')
  await tap(app.screen, /^门店和仓库/)
  // Confirming without a change must leave nothing unsaved: the step back to the home page meets
  // no question.
  await tap(app.window, '确定')
  await app.pressBack()
  await tap(app.screen, '店铺设置')
  await tap(app.screen, /^门店和仓库/)
  await flip(app.window, STORES.south.name)
  await tap(app.window, '确定')
  await app.screen.getByRole('checkbox', { name: '快递配送' }).click()
  await tap(app.screen, '保存')
  await app.answer('保存成功')
  await app.pressBack()

  await tap(app.screen, '支付设置')
  await tap(app.screen.locator('.card', { hasText: '货到付款' }), /^默认仓库/)
  await choose(app, main.name)
  await tap(app.screen.locator('.card', { hasText: '货到付款' }), /^默认账户/)
  await choose(app, bank.name)
  await app.screen.getByRole('switch', { name: '按门店设置' }).first().click()
  await tap(app.screen, /^各门店的仓库和账户/)
  const store = app.window.getByRole('region', { name: STORES.south.name })
  await tap(store, /^仓库/)
  // The main warehouse is the default just chosen for the shop, but it must not be offered for
  // this store.
  await expect(app.window.getByText(main.name, { exact: true })).toHaveCount(0)
  await choose(app, south.name)
  await tap(store, /^结算账户/)
  await choose(app, southCash.name)
  await expect(store).toContainText(southCash.name)
  await tap(app.window, '确定')
  await tap(app.screen, '保存')
  await expect(app.toast).toHaveText('保存成功')
  // Extra keys in the stored configuration are ignored, but an array has to match in length, so
  // exactly one store has its own row.
  expect(payConfigOf(db)).toMatchObject({
    codDefaultStorehouseId: main.id,
    codDefaultAccountId: bank.id,
    lstStorePayConfig: [
      { storeId: STORES.south.id, payType: 1, storehouseId: south.id, accountId: southCash.id },
    ],
  })
  await app.pressBack()

  await app.open('eventmenu.accountDetailEdit', { id: southCash.id })
  await tap(app.screen, '编辑账户')
  await tap(app.screen, '删除')
  // Confirming is not enough: the payment settings saved above use this account, so the deletion
  // is turned down and the user is led to that page.
  await app.answer('您确认要删除该结算账户?', '确认')
  await app.answer('我的Brindle-支付设置', '前往修改')
  await app.expectState('eventmenu.brdPaymentSet')
})

test('two people who set up the shop keep what both have changed, and a third only looks', async ({
  app,
  addDevice,
}) => {
  const db = app.shops.web
  async function typeScale(scale: string) {
    await tap(app.screen, /^库存百分比/)
    await app.dialog.getByRole('textbox').fill(scale)
    await tap(app.dialog, '确定')
  }
  await app.signIn()
  await app.open('eventmenu.shopDetail')
  await flip(app.screen, '隐藏商品价格')
  await typeScale('80')
  // A colleague saves another field while this page is open. The page now holds an outdated copy,
  // and its save must not put the old addition back over the 5.
  storeBaseConfig(db, { storeNumberAddition: 5 })
  await tap(app.screen, '保存')
  await app.answer('保存成功')
  const both = { priceHideSwitch: 1, storeNumberScale: 80, storeNumberAddition: 5 }
  expect(readBaseConfig(db)).toMatchObject(both)

  await typeScale('70')
  // Now both change the same field: the page held 80, this user typed 70 and the colleague stored
  // 50. Cancelling at the question leaves 50.
  storeBaseConfig(db, { storeNumberScale: 50 })
  await tap(app.screen, '保存')
  await app.answer('同事刚刚也改过', '取消')
  expect(readBaseConfig(db).storeNumberScale).toBe(50)

  const salesperson = await addDevice()
  await salesperson.signIn('salesperson')
  await salesperson.open('eventmenu.shopDetail')
  await salesperson.answer('您只有查看权限')
  // Waits for content first, as the check for what is absent would pass on a blank page.
  await expect(salesperson.screen).toContainText('售后收货地址')
  await expect(salesperson.screen).not.toContainText('库存百分比')
})

test('the shop’s front is furnished: banners, notice, tags and the address for returns', async ({
  app,
}) => {
  // Without any orders the home page greets the user with the guide to opening a shop.
  app.shops.web.run('DELETE FROM memberOrders')
  await openHome(app)
  await app.answer('三步开好店', '去看看')
  await app.expectState('eventmenu.BrdShopLesson')
  await app.pressBack()
  await tap(app.screen, '轮播图')
  const banners = app.screen.getByRole('button', { name: /轮播图/ })
  await expect(banners).toHaveCount(2)
  await app.loseNextAnswer('/saveWechatShopMainImageInfo.ac')
  await choosePictures(app.page, () => tap(app.screen, '添加图片'))
  // Three and not four: the upload whose answer was lost is counted once.
  await expect(banners).toHaveCount(3)
  // The last banner is the one just added, so deleting it brings the count back to two.
  await banners.last().click()
  await choose(app, '调整顺序')
  await expect(app.screen.getByRole('heading', { name: '调整顺序' })).toBeVisible()
  await app.pressBack()
  await banners.last().click()
  await choose(app, '删除图片')
  await app.answer('您确认要删除图片么？', '确认')
  await expect(banners).toHaveCount(2)
  await app.pressBack()

  await tap(app.screen, '店铺公告')
  await app.screen.getByRole('textbox', { name: '标题' }).fill('春节照常发货')
  await app.pressBack()
  await app.answer('公告还没有保存，确认要返回？', '取消')
  await tap(app.screen, '保存')
  await expect(app.toast).toHaveText('保存成功！')

  await tap(app.screen, '服务保障')
  await app.screen.getByRole('textbox', { name: '第三个标签' }).fill('"当天"发货')
  await tap(app.screen, '保存')
  await expect(app.toast).toHaveText('保存数据中存在不支持的特殊字符，请检查！')
  await app.screen.getByRole('textbox', { name: '第三个标签' }).fill('当天发货')
  // The corrected tag is not saved yet; a visit to another page and back must keep it.
  await app.open('eventmenu.brdPageLinks')
  await app.pressBack()
  await app.settle()
  await tap(app.screen, '保存')
  await expect(app.toast).toHaveText('保存成功')
  await expect(app.screen.getByRole('textbox', { name: '第三个标签' })).toHaveValue('当天发货')
  await app.pressBack()

  await tap(app.screen, '店铺设置')
  await tap(app.screen, /^库存百分比/)
  await app.dialog.getByRole('textbox').fill('-5')
  // The first answer confirms the -5, the second cancels at the refusal it brings.
  await app.answer('请输入库存百分比')
  await app.answer('请输入不小于0的数字', '取消')
  await tap(app.screen, /^陈国华/)
  await app.window.getByRole('textbox', { name: '收件人' }).fill('')
  await tap(app.window, '保存')
  await app.answer('收件人不能为空', '确认')
  await app.window.getByRole('textbox', { name: '收件人' }).fill('仓库小李')
  await tap(app.window, '保存')
  await expect(app.toast).toHaveText('更新成功')
  await expect(app.screen).toContainText('仓库小李')
})

test('the customer service asks about changes that were made, and not while it loads', async ({
  app,
}) => {
  await openHome(app)
  // This request never ends, so the page is still loading when it is left. The other response,
  // listened for before the tap, shows that loading has begun; going back must then ask nothing.
  await app.page.route(/getTimList/, () => {}, { times: 1 })
  const toolsRead = app.page.waitForResponse(/workWeixinKefu/)
  await tap(app.screen, '客服管理')
  await toolsRead
  await app.pressBack()
  await app.expectState('eventmenu.brdMain')

  await tap(app.screen, '客服管理')
  await app.screen.getByRole('radio', { name: /企业微信客服/ }).click()
  await app.pressBack()
  await app.answer('修改的内容还未保存', '继续编辑')
  await tap(app.screen, '保存')
  await expect(app.toast).toHaveText('保存成功!')
  // Once saved, the same step back asks nothing.
  await app.pressBack()
  await app.expectState('eventmenu.brdMain')
})
