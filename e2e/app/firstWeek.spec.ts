/*
 * Walks a newly opened shop through its first jobs in the browser: entering goods with opening
 * stock, selling them, paying a supplier, and taking an order from the web shop. Before each test
 * the empty shop is opened and signed in to, so a test need not reckon with goods or money left by
 * another. Tests that need goods call addGoods, which ends on the main screen, and go on from
 * there.
 */
import type { App } from '../support/app'
import { button, choose, field, flip, tap } from '../support/controls'
import { EMPTY_SHOP, openEmptyShop } from '../support/emptyShop'
import { expectFigure } from '../support/money'
import { expectListening } from '../support/outside'
import { addByTap, expectSold, lineOf, openNewSale } from '../support/sale'
import { expect, test } from '../support/test'

const [YOGHURT, CUP] = ['酸奶', '茶杯']

test.beforeEach(async ({ app }) => {
  openEmptyShop(app)
  await app.signIn(EMPTY_SHOP)
})

/**
 * Fills in the goods form and saves it with 10 pieces in 总仓. `more` runs while the form is still
 * open and before 保存 is tapped, so a switch that it flips is saved along with the goods.
 */
async function addGoods(app: App, name: string, price: string, more: () => Promise<unknown>) {
  await app.open('eventmenu.goodEdit')
  await field(app.screen, '商品名称').fill(name)
  await field(app.screen, '销售价').fill(price)
  await tap(app.screen, /^初始库存/)
  await field(app.window, '总仓').fill('10')
  await tap(app.window, '完成')
  await more()
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.main')
}

test('goods in batches are sold from their opening stock', async ({ app }) => {
  await addGoods(app, YOGHURT, '6', () => flip(app.screen, '批次管理'))
  await openNewSale(app)
  await addByTap(app, YOGHURT)
  await expect(lineOf(app, YOGHURT)).toContainText('初始批次')
  await tap(app.screen, '出售')
  await expectSold(app)
})

test('an empty list speaks of the tab that it shows', async ({ app }) => {
  await app.open('eventmenu.saleList')
  await expect(app.screen).toContainText('这里还没有销售单')
  await app.screen.getByRole('tab', { name: '草稿' }).click()
  await expect(app.screen).toContainText('这里还没有草稿')
  await app.screen.getByRole('tab', { name: '已撤销' }).click()
  await expect(app.screen).toContainText('这里还没有已撤销的销售单')
})

test('the first payment to a supplier is an expense for purchases', async ({ app }) => {
  await app.open('eventmenu.supplierEdit')
  await field(app.screen, '名称').fill('茶山合作社')
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.main')
  await app.open('eventmenu.supplierList')
  await tap(app.screen, '付款')
  await expect(button(app.window, /^账目类型/)).toContainText('采购支出')
})

test('a buyer comes by the shop’s own link, and her money arrives', async ({ app }) => {
  await addGoods(app, CUP, '25', () => flip(app.screen, '上架微商城'))
  await expectListening(app, 1, 'company5001')
  await app.open('eventmenu.brdMain')
  await app.answer('三步开好店', '以后再说')
  // The wait has to begin before the tap that opens the new page. Begun afterwards, it could miss
  // the event and run until the test times out.
  const opening = app.page.context().waitForEvent('page')
  await tap(app.screen, '打开店铺')
  await choose(app, '打开网页版')
  const street = await opening
  await street.getByRole('link', { name: '去下单' }).click()
  const buyer = street.getByRole('region', { name: '微商城的买家' })
  await buyer.getByLabel('付款方式').selectOption('微信支付')
  await tap(buyer, '下单')
  await expect(buyer).toContainText('已下单')
  await street.goto(`${app.address}/brd/static/view#/couponDetail?cid=5001&couponId=1`)
  await street.getByRole('link', { name: '去领取' }).click()
  await expect(street.locator('[aria-current=true]')).toHaveText('小满杂货')
  await street.close()

  await app.answer('您有新的订单', '查看')
  await expect(app.screen.getByRole('listitem')).toContainText('¥25.00')
  await app.open('eventmenu.proxyCollection')
  // One cup at 25 was bought and nothing else came in, so the balance is the price itself.
  await expectFigure(app, '余额', '¥25.00')
})
