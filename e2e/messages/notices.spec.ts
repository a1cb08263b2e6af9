/*
 * Follows notices to clients and fans from their settings to the message that goes out. The tests
 * work through the pages, then change the database or the network behind the app's back to see how
 * it copes with data that is stale, late or lacking. Results are read from the tables notices,
 * noticeConfigs and fanMessages. Where timing matters, a route is put in place before the step
 * that sends the request.
 */
import { FANS } from '../../backend/clients/fans'
import { CLIENTS } from '../../backend/books/seed/fixed'
import { fixedPurchaseSn } from '../../backend/purchases/seed/purchases'
import { button, choose, field, flip, tap } from '../support/controls'
import { chooseFromMenu } from '../support/orders'
import { actOutside } from '../support/outside'
import { shopDay } from '../support/days'
import { expect, test } from '../support/test'

/**
 * The highest id comes first, so this has to be read after the message under test and before
 * another one goes out.
 */
const LATEST = 'SELECT content FROM fanMessages ORDER BY id DESC LIMIT 1'

test('the goods of a purchase are announced without a stopped client, changed, and taken back', async ({
  app,
}) => {
  const { member, plain } = CLIENTS
  const { web } = app.shops
  await app.signIn()
  const purchaseSn = fixedPurchaseSn(web, 'onCredit')
  // A purchase names its goods by their numbers alone.
  await app.page.route('**/purchaseOrderGet.ac*', async (route) => {
    // The real answer is fetched and only its spuId keys are renamed, so the rest of the purchase
    // stays as the backend gives it.
    const body = await (await route.fetch()).text()
    await route.fulfill({ body: body.replace(/"spuId":/g, '"unknown":') })
  })
  await app.open('eventmenu.purchaseDetail', { purchaseSn })
  await chooseFromMenu(app, '立即通知')
  await app.answer('未在微商城上架，请上架后进行通知', '上架商品')
  await app.expectState('eventmenu.noticeSetting')
  await expect(app.screen).toContainText('已选 2 种')

  await tap(app.screen, /^客户/)
  await choose(app, '指定客户')
  await tap(app.screen, '发送')
  // Choosing specified clients without naming one must stop the sending.
  await expect(app.toast).toContainText('请选择客户')
  await tap(app.screen, /^指定客户/)
  for (const { clientName } of [member, plain]) {
    await app.window.getByRole('searchbox').fill(clientName)
    // Waiting for a single row keeps the tick from landing in the list as it was before the
    // search.
    await expect(app.window.getByRole('listitem')).toHaveCount(1)
    await choose(app, clientName)
  }
  // What is ticked holds without 确定, too.
  await app.pressBack()
  await expect(button(app.screen, /^指定客户/)).toContainText('2')
  await tap(app.screen, /^发送方式/)
  await choose(app, '定时发送')
  await tap(app.screen, /^通知时间/)
  // Next year, so that the time lies ahead whatever day the test runs on.
  await app.window.getByText(String(shopDay().year() + 1)).click()
  await tap(app.window, '确认')
  // Stopped after being ticked: the first save names this client, and the second goes to 1 of the
  // 2 chosen.
  web.run('UPDATE clients SET status = 0 WHERE id = ?', plain.id)
  await tap(app.screen, '保存')
  await app.answer(`客户${plain.clientName}已停用，无法收到相关通知`)
  await tap(app.screen, '保存')
  await app.answer('向1个客户发送通知')
  await app.expectState('eventmenu.purchaseDetail')

  await app.open('eventmenu.noticeRecord')
  await app.screen.getByText('商品通知', { exact: true }).click()
  await expect(app.screen).toContainText('已选 2 种')
  await field(app.screen, '通知名称').fill('奶茶到货')
  // A colleague adds the fans meanwhile, and the record says that it is off, which nobody can see here.
  web.run("UPDATE notices SET record = json_set(record, '$.fansRange', 1, '$.pushFlag', 0)")
  // Saving must respect the fansRange now stored, hence the fans in the question, and yet set
  // pushFlag back to 1.
  await tap(app.screen, '保存')
  await app.answer('向全部粉丝、1个客户发送通知')
  await app.screen.getByText('奶茶到货').click()
  await expect(field(app.screen, '通知名称')).toHaveValue('奶茶到货')
  expect(web.value("SELECT json_extract(record, '$.pushFlag') FROM notices")).toBe(1)
  await tap(app.screen, '更多')
  await tap(app.window, '删除通知')
  await app.answer('是否确认删除通知')
  await expect(app.screen).toContainText('没有待发送的通知')
})

test('a notice that is given up while its goods are checked is not sent', async ({ app, page }) => {
  await app.signIn()
  await app.open('eventmenu.noticeSetting', { type: 'goods', spuIdsArr: [1] })
  await tap(app.screen, /^粉丝/)
  await choose(app, '全部粉丝')
  await page.route('**/getGoodsOffSale.ac*', (route) => setTimeout(() => route.continue(), 1000))
  // The listener is set before the tap so that the answer cannot pass unnoticed; the delay of a
  // second lets pressBack come first.
  const checked = page.waitForResponse('**/getGoodsOffSale.ac*')
  await tap(app.screen, '发送')
  await app.pressBack()
  await checked
  // The question whether to send does not come over this one, either.
  await page.waitForTimeout(300)
  await app.answer('确定离开吗', '放弃修改')
  await app.expectState('eventmenu.main')
  await app.settle()
  // Checked only after settling, since a count of zero would pass at once and miss a dialog that
  // comes late.
  await expect(app.dialog).toHaveCount(0)
})

test('a coupon is announced to whoever may have it, and seen in WeChat', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.wechatNoticeMain', { type: 'coupon' })
  await tap(app.screen, '去设置通知')
  await tap(app.screen, /^优惠券/)
  await app.window.getByText('老客户回馈').click()
  await tap(app.window, '确定')
  await expect(field(app.screen, '通知名称')).toHaveValue('老客户回馈')
  await expect(app.screen).toContainText('全部客户分类')
  await tap(app.screen, '发送')
  await app.answer('即将向全部客户分类发送通知')
  await expect(app.toast).toContainText('通知已发送')
  expect(app.shops.web.value(LATEST)).toBe('【优惠券通知】老客户回馈')
})

test('a payment is told by itself, once that is switched on, to those chosen before', async ({
  app,
}) => {
  const chosen = { businessType: 8, pushFlag: 0, delayTime: 0, clientRange: 2 }
  // A function, because the record is read again after each save.
  const record = () =>
    app.shops.web.value<string>('SELECT record FROM noticeConfigs WHERE businessType = 8') ?? ''
  app.shops.web.insert('noticeConfigs', { businessType: 8, record: JSON.stringify(chosen) })
  await app.signIn()
  // As it opens, and at the first save.
  await app.page.route(
    (url) => url.pathname.endsWith('/getBanlancePushEvent.ac'),
    (route) => route.fulfill({ json: { statusCode: 0, content: '忙' } }),
    { times: 2 },
  )
  await app.open('eventmenu.noticeSetting', { type: 'balance' })
  await flip(app.screen, '开启通知')
  await tap(app.screen, '保存')
  await expect(app.toast).toContainText('现在不能保存')
  // The settings could not be read, so saving must leave the record alone instead of writing over
  // the chosen clientRange of 2.
  expect(JSON.parse(record())).toEqual(chosen)
  await tap(app.screen, '保存')
  await app.answer('确认保存通知？')
  await expect(app.toast).toContainText('保存成功')
  expect(JSON.parse(record())).toMatchObject({ ...chosen, pushFlag: 1 })
  // The event waits in its table until sendNotices is called from outside.
  app.shops.web.insert('noticeEvents', {
    businessType: 8,
    clientId: FANS.linked.clientId,
    ordersSn: 'SK1',
    createTime: Date.now(),
  })
  await actOutside(app, 'wechatFan/sendNotices')
  await app.open('eventmenu.noticeRecord')
  await app.screen.getByText('已发送').click()
  await expect(app.screen).toContainText('SK1')
  expect(app.shops.web.value(LATEST)).toBe('【余额通知】SK1')
})
