/*
 * Works through the client list and the screens reached from it: new clients, import, bulk
 * changes, filters, calls, visits and the tabbed detail. Most steps go through the interface,
 * while the shop's database is used to prepare a state or to change a client behind the app's
 * back. The small helpers carry a test from signing in to one found row, and several tests then
 * lean on the search staying in place. Amounts are followed from screen to screen, so a figure
 * typed early in a test decides what later lists must show.
 */
import { readClient, setClientScore } from '../../backend/books/clients'
import { CLIENT_ITEMS, CLIENTS, SETTLEMENT_ACCOUNTS } from '../../backend/books/seed/fixed'
import { CLIENT_TAGS } from '../../backend/clients/seed'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { ACCOUNTS, type AccountName } from '../../backend/session/accounts'
import type { App } from '../support/app'
import { tap } from '../support/controls'
import { choosePictures, showToCamera } from '../support/devices'
import { chooseOpenOrders, expectFigure, moneyField } from '../support/money'
import { addByTap, enterOnKeypad, expectDue, expectSold, signInAndOpenSale } from '../support/sale'
import { expect, test } from '../support/test'

const { debtor, member, plain, prepaid, stopped } = CLIENTS

const rows = (app: App) => app.screen.getByRole('listitem')
const choose = (app: App, name: string) => app.window.getByRole('radio', { name }).click()
/**
 * Exact, because a menu entry can be part of another one, as 欠款 is of 欠款 ↓.
 */
const chooseInMenu = (app: App, text: string) => app.window.getByText(text, { exact: true }).click()
/**
 * Label and value are matched as one run of text, without a space between them, as in 总欠款¥100.00.
 */
const expectRow = (app: App, text: string) =>
  expect(app.screen.locator('.details > .row', { hasText: text })).toBeVisible()

async function openList(app: App, account?: AccountName) {
  await app.signIn(account)
  await app.screen.getByRole('button', { name: '客户管理' }).click()
  await expect(rows(app).first()).toBeVisible()
}

/**
 * Waits until a single row is left, so the caller can click the result without picking one. The
 * locator is looked up afresh on each use, and the search text stays in the box afterwards.
 */
async function find(app: App, { clientName }: { clientName: string }) {
  await app.screen.getByRole('searchbox').fill(clientName)
  await expect(rows(app)).toHaveText([new RegExp(clientName)])
  return rows(app)
}

async function openFromMenu(app: App, entry: string) {
  await tap(app.screen, '更多')
  await chooseInMenu(app, entry)
}

/**
 * Starts from a client's detail and comes back to it. Entering 0 as the amount received leaves the
 * full 1.80 as her debt.
 */
async function sellWaterOnCredit(app: App) {
  await tap(app.screen, '销售开单')
  await addByTap(app, GOODS.water.name)
  await expectDue(app, '1.80')
  await tap(app.screen, /^优惠\/收款/)
  await tap(app.window, '实收金额')
  await enterOnKeypad(app, '0')
  await tap(app.window, '出售')
  await expectSold(app)
  await app.pressBack()
}

test('a new client’s debt is the same in list, detail and ledger, and her money is in the account', async ({
  app,
}) => {
  const { southCash } = SETTLEMENT_ACCOUNTS
  await openList(app)
  await tap(app.screen, '新增客户')
  await app.screen.getByRole('textbox', { name: '名称', exact: true }).fill('南山小馆')
  await tap(app.screen, /^客户分类/)
  await choose(app, CLIENT_ITEMS.wholesale.name)
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.clientList')
  // The new client must stand first in the list, before a search is made.
  await expect(rows(app).first()).toContainText('南山小馆')
  await (await find(app, { clientName: '南山小馆' })).click()
  await expectRow(app, '未购买过')
  await expect(app.screen.getByRole('button', { name: '充值', exact: true })).toBeVisible()

  await tap(app.screen, /^期初欠款/)
  await moneyField(app, '期初欠款').fill('100')
  await tap(app.window, '保存')
  await expectRow(app, '总欠款¥100.00')
  await sellWaterOnCredit(app)
  await sellWaterOnCredit(app)
  // 100.00 of opening debt plus two sales of 1.80.
  await expectRow(app, '总欠款¥103.60')
  await expectRow(app, '距上次购买今天')

  await tap(app.screen, '收款')
  await chooseOpenOrders(app, 2)
  // The two orders come to 3.60. With 0.60 waived, 3.00 is left to be paid into the chosen
  // account.
  await moneyField(app, '优惠金额').fill('0.6')
  await tap(app.window, /^结算账户/)
  await choose(app, southCash.name)
  await tap(app.window, '确认收款')
  // The debt falls by the full 3.60, the waived part included, which leaves the opening 100.00.
  await expectRow(app, '总欠款¥100.00')
  await tap(app.screen, '新版')
  await app.expectState('eventmenu.newClientDetail')
  await tap(app.screen, /^总欠款 ?¥100\.00/)
  await expectFigure(app, '期末欠款', '¥100.00')
  await app.pressBack()
  await app.pressBack()
  // Two steps back lead to the list, where the search for her still stands, so there is one row to
  // compare.
  await expect(rows(app)).toContainText('¥100.00')
  await expect(rows(app)).toContainText('最近购买 今天')

  await app.pressBack()
  await app.screen.getByRole('button', { name: '结算账户' }).click()
  // The account has received the 3.00 paid, without the 0.60 that was waived.
  await expect(rows(app).filter({ hasText: southCash.name })).toContainText('¥3.00')
})

test('two imported contacts change their category at once', async ({ app }) => {
  const names = ['高志强', '丁晓燕']
  await openList(app)
  await openFromMenu(app, '通讯录导入')
  for (const name of names) await app.screen.getByRole('checkbox', { name }).click()
  await tap(app.screen, /^导入/)
  await app.answer('导入 2 个联系人', '确认导入')
  await app.answer('成功导入 2 名联系人', '确认')
  await app.expectState('eventmenu.clientList')

  await openFromMenu(app, '批量操作')
  await tap(app.window, '修改分类')
  // Nobody is ticked yet, so the change is refused before a category can be picked.
  await expect(app.toast).toHaveText('请选择客户再进行操作！')
  for (const name of names) {
    await app.window.getByRole('searchbox').fill(name)
    await expect(app.window.getByRole('listitem')).toHaveText([new RegExp(name)])
    // 全选 ticks what the search has left, here one contact. The ticks add up over the two searches:
    // 1 + 1 gives the 已选 2 expected below.
    await app.window.getByRole('checkbox', { name: '全选' }).click()
  }
  // Leaving the bulk window and opening it again must not lose the ticks.
  await app.pressBack()
  await openFromMenu(app, '批量操作')
  // The first round declines. That the second still finds 已选 2 shows that declining keeps the
  // selection; confirming then empties it.
  for (const answer of ['取消', '确定']) {
    await expect(app.window).toContainText('已选 2')
    await tap(app.window, '修改分类')
    await choose(app, CLIENT_ITEMS.vip.name)
    await app.answer('确认将客户分类修改为【贵宾客户】', answer)
  }
  await expect(app.window).toContainText('已选 0')

  await app.pressBack()
  await tap(app.screen, '分类')
  await chooseInMenu(app, CLIENT_ITEMS.vip.name)
  for (const clientName of names)
    await expect(await find(app, { clientName })).toContainText('贵宾客户')
})

test('the list is narrowed by a tag, a filter and a card, and sorted', async ({ app, page }) => {
  const { id: hasLeft, name } = ACCOUNTS.salesperson
  // The salesperson's account is switched off, yet the filter further down must still offer the
  // name.
  app.shops.web.update('staff', hasLeft, { isEnabled: 0 })
  await openList(app)
  await openFromMenu(app, '客户标签')
  await app.screen.getByText(CLIENT_TAGS.unused.name).click()
  await tap(app.window, /^查看客户/)
  await expect(app.screen).toContainText('没有找到客户')

  await tap(app.screen, /^筛选/)
  await expect(app.window).toContainText(CLIENT_TAGS.unused.name)
  // The tag chosen on the tag screen has been carried into the filter. Without the reset it would
  // go on narrowing the list, and the stopped client would not appear.
  await tap(app.window, '重置')
  await tap(app.window, '停用')
  await tap(app.window, '确定')
  await expect(rows(app)).toHaveText([new RegExp(stopped.clientName)])
  await tap(app.screen, '更多操作')
  // The list is compared as a whole and in order, so an entry such as 销售开单 would fail here for a
  // stopped client.
  await expect(app.window.getByRole('button')).toHaveText([
    '修改信息',
    '交易历史',
    '充值',
    '打电话',
    '发短信',
    '加微信',
    '取消',
  ])
  await app.pressBack()

  await tap(app.screen, /^筛选/)
  await tap(app.window, '重置')
  await tap(app.window, /^销售员/)
  await choose(app, name)
  await tap(app.window, '确定')
  // Choosing the same entry again turns the order round. After the first choice the entry reads 欠款
  // ↓, and the button that opens the menu shows an arrow instead of 排序, hence the pattern below.
  for (const entry of ['欠款', '欠款 ↓']) {
    await tap(app.screen, /^排序|[↑↓]/)
    await chooseInMenu(app, entry)
  }
  await expect(rows(app).first()).toContainText(prepaid.clientName)

  await tap(app.screen, '扫码')
  await showToCamera(page, member.serialCardNumber)
  await expect(rows(app)).toHaveText([new RegExp(member.clientName)])
})

test('a number is dialled only by a user who may see it', async ({ app, page }) => {
  const db = app.shops.web
  // The two clients get different owners: the debtor belongs to the owner, the plain one to the
  // salesperson who signs in. With the cellphone emptied, the call has to fall back on the other
  // number.
  db.update('clients', debtor.id, { userId: ACCOUNTS.owner.id })
  db.update('clients', plain.id, {
    userId: ACCOUNTS.salesperson.id,
    cellphone: '',
    phone: '0571-8800',
  })
  await openList(app, 'salesperson')
  // Puts the link into the page title instead of opening it, so the test can read what would have
  // been dialled. It has to run after signing in and lasts until the page is loaded anew.
  await page.evaluate(() => {
    window.open = (link) => {
      document.title = String(link)
      return window
    }
  })

  await tap(await find(app, plain), '更多操作')
  await tap(app.window, '打电话')
  // The hyphen of 0571-8800 is dropped from the link.
  await expect(page).toHaveTitle('tel:05718800')

  await (await find(app, debtor)).click()
  // Keys are the buttons and values the words used in the refusal, which differ for the first two.
  for (const [way, feature] of Object.entries({
    打电话: '电话',
    发短信: '短信',
    加微信: '加微信',
  })) {
    await tap(app.screen, way)
    await app.answer(`无法使用${feature}功能`)
  }
  // Still the title of the earlier call, so none of the three refused ways has opened a link.
  await expect(page).toHaveTitle('tel:05718800')
})

test('points and pictures are changed in the detail, which is left once she is deleted', async ({
  app,
  page,
}) => {
  await openList(app)
  // This search stays in place for the rest of the test. The plain click on the row below needs
  // it, and so does the empty list expected after the deletion.
  await find(app, plain)
  await openFromMenu(app, '批量操作')
  await app.window.getByText(plain.clientName).click()
  await expect(app.window).toContainText('已选 1')
  await app.pressBack()
  await rows(app).click()
  await tap(app.screen, /^积分/)
  await app.dialog.getByRole('textbox').fill('12')
  // She earns points while the question is open.
  setClientScore(app.shops.web, plain.id, 5)
  // The question still names 0, the score the screen was loaded with. The change to 5 comes to
  // light on confirming and brings a second question; declining that one must leave the 5 alone.
  await app.answer('当前积分为 0', '确认')
  await app.answer('积分刚刚变为 5 ', '取消')
  expect(readClient(app.shops.web, plain.id).score).toBe(5)
  // Confirmed this time, 12 replaces the 5.
  await app.answer('当前积分为 0', '确认')
  await expectRow(app, '积分12')
  expect(readClient(app.shops.web, plain.id).score).toBe(12)

  await tap(app.screen, /^图片/)
  // The button carries the number of pictures so far, so the second round cannot begin before the
  // first picture has arrived.
  for (const count of [0, 1]) {
    await tap(app.screen, `添加图片（${count}/9）`)
    await choosePictures(page, () => page.getByText('从相册中选择').click())
  }
  // Counting starts at 0, so this removes the second of the two.
  await app.screen.getByRole('button', { name: '删除图片' }).nth(1).click()
  await app.answer('删除这张图片', '删除')
  await expect(app.screen).toContainText('1/9')
  await app.pressBack()
  await expectRow(app, '图片1张')
  await expect(app.screen.getByRole('button', { name: '查看图片' })).toHaveCount(1)

  await tap(app.screen, '编辑')
  await tap(app.screen, /^删除/)
  await app.answer('删除该客户', '确认')
  await app.answer('删除成功')
  await app.expectState('eventmenu.clientList')
  await expect(app.screen).toContainText('没有找到客户')
  // She must not be asked for again once she is gone, which would bring up a message that she does
  // not exist.
  await expect(app.toast).not.toContainText('不存在')
  await openFromMenu(app, '批量操作')
  // She was ticked in the bulk window at the start, and the deletion has to take her out of that
  // selection too.
  await expect(app.window).toContainText('已选 0')
})

test('a visit is noted once, with its picture, from the picker’s detail', async ({ app, page }) => {
  await signInAndOpenSale(app)
  await tap(app.screen, '选择客户')
  await tap(app.window.getByRole('listitem').first(), '详情')
  await tap(app.screen, '添加回访')
  const content = app.window.getByRole('textbox')
  // A blank is refused as empty, an emoji as a special character. Both times the window stays
  // open, so the next text can be typed.
  for (const [text, refusal] of Object.entries({ ' ': '不可为空', '好😀': '特殊字符' })) {
    await content.fill(text)
    await tap(app.window, '保存')
    await expect(app.toast).toContainText(refusal)
  }
  await content.fill('下周补货')
  await app.pressBack()
  await app.answer('请确认不保存编辑内容退出页面', '取消')
  await tap(app.window, '电话回访')
  await tap(app.window, '添加图片')
  await choosePictures(page, () => page.getByText('从相册中选择').click())
  await expect(app.window.getByRole('button', { name: '删除图片' })).toBeVisible()
  await app.loseNextAnswer('/visit/add.ac')
  await tap(app.window, '保存')
  // An array of one pattern also demands exactly one row, so a visit stored twice because of the
  // lost answer would fail.
  await expect(rows(app)).toHaveText([/电话回访下周补货/])
  await expect(rows(app).getByRole('button', { name: '查看图片' })).toBeVisible()

  await tap(app.screen, '添加回访')
  // A new visit starts with the way of contact used last.
  await expect(app.window.getByRole('button', { pressed: true })).toHaveText('电话回访')
})

test('the tabbed detail is remembered, and shows what she has bought', async ({ app, page }) => {
  await openList(app)
  await (await find(app, debtor)).click()
  // The choice of the new detail has to be stored before the page is left. The wait is set up
  // ahead of the tap so that a fast answer is not missed.
  const saved = page.waitForResponse(/saveOrUpdateUserConfigNew/)
  await tap(app.screen, '新版')
  await saved
  // Leaving the app drops what the page held in memory, so the new detail can come back only from
  // something that was kept.
  await page.goto('about:blank')
  await openList(app)
  const asked: string[] = []
  // Listens before the detail opens: the album figures must not be requested until their section
  // is scrolled into view.
  page.on('request', (request) => asked.push(request.url()))
  await (await find(app, debtor)).click()
  await expectRow(app, '总欠款¥800.00')
  expect(asked.filter((url) => url.includes('getShopPostViewInfo'))).toEqual([])
  await app.screen.getByText('近30天相册浏览').scrollIntoViewIfNeeded()
  await expect(app.screen).toContainText(/浏览次数\d/)
  await app.screen.getByRole('tab', { name: '拿货统计' }).click()
  await tap(app.screen, '全部分类')
  await choose(app, '服饰鞋帽')
  await expect(app.screen).toContainText('没有拿货记录')

  await tap(app.screen, '按单据')
  await expect(rows(app)).toHaveText([/周.*XS.*¥360\.00/, /周.*XS.*¥240\.00/])
  await rows(app).first().getByText(/^XS/).click()
  await expectSold(app)
  await app.pressBack()

  await tap(app.screen, /^筛选/)
  await tap(app.window, /^结算账户/)
  await choose(app, SETTLEMENT_ACCOUNTS.southCash.name)
  await tap(app.window, '确定')
  await expect(app.screen).toContainText('没有拿货记录')
  await tap(app.screen, '按明细')
  await tap(app.screen, /^筛选/)
  await tap(app.window, /^门店/)
  await choose(app, '总店')
  // The emoji must be refused when the filter is confirmed, and the window stays open until the
  // step back.
  await app.window.getByLabel('单据编号').fill('XS😀')
  await tap(app.window, '确定')
  await expect(page.getByText('保存数据中存在不支持的特殊字符，请检查！')).toBeVisible()
  await app.pressBack()

  await tap(app.screen, '按商品')
  // 360.00 + 240.00 from the two orders above. The account filter that emptied 按单据 therefore does
  // not narrow this view.
  await expect(app.screen).toContainText('合计 ¥600.00')
  await rows(app).first().getByText('¥').click()
  await app.expectState('eventmenu.goodScanMain')
})

test('the list sends no empty filter, and refuses a period with one end', async ({ app, page }) => {
  const asked = page.waitForRequest(/clientListJSONExcludeTotalBalance/)
  await openList(app)
  // The full body is compared, so one more parameter or another order fails. clientItem and area
  // are sent although they are empty; the filters nobody has set are left out.
  expect((await asked).postData()).toBe('status=1&sidx=showOrder&sord=asc&page=1&clientItem=&area=')
  await expect(await find(app, debtor)).toContainText(CLIENT_TAGS.delivery.name)

  await tap(app.screen, '筛选')
  // The end is set and the start left empty, a period that has to be refused.
  await tap(app.window, /^结束/)
  await tap(app.window, '确认')
  await tap(app.window, '确定')
  await expect(app.toast).toHaveText('开始时间不能为空！')
})
