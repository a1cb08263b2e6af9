/*
 * Checks that a document is booked once when replies are lost, say nothing useful or meet a dead
 * network, and that a line stays readable on a narrow phone. The looped test drives two tabs that
 * hold the same kept draft, and compares the row count in the shop's database before and after.
 * The other tests work on a single sale, with Playwright routes acting as the broken network. A
 * route registered later is asked first, so the order in which handlers are added and removed
 * decides which requests get through.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { SUPPLIERS } from '../../backend/suppliers/seed'
import { App } from '../support/app'
import { choose, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { expectKept } from '../support/kept'
import { chooseSupplier, PURCHASE_SAVE_PATH } from '../support/purchase'
import {
  enterOnKeypad,
  expectDue,
  expectSold,
  lineOf,
  SAVE_PATH,
  signInAndOpenSale,
  watchSales,
} from '../support/sale'
import { expect, test } from '../support/test'

const { chips, giftBox } = GOODS
const GATEWAY_TIMEOUT = { status: 504, json: { statusCode: 504 } }

const EDITORS = [
  { name: 'sale', entry: '开销售单', action: /^出 售/, path: SAVE_PATH },
  { name: 'return', entry: /^销售退货/, action: /^退 货/, path: '/rejectWholesaleOrdersSave.ac' },
  { name: 'checkout', entry: '开销售单', action: '收款', path: SAVE_PATH },
  { name: 'purchase', entry: /采购开单/, action: '采购', path: PURCHASE_SAVE_PATH },
]

for (const { name, entry, action, path } of EDITORS) {
  test(`a gateway's replies, an unread alert and a second tab make one ${name}`, async ({
    app,
    page,
    context,
  }) => {
    test.slow()
    const isTill = name === 'checkout'
    // The rows have to be counted in the shop that the user below signs in to, and the till has
    // its own.
    const db = isTill ? app.shops.retail : app.shops.web
    const count = () => db.value<number>('SELECT count(*) FROM documents') ?? 0
    const before = count()
    const enter = ({ screen }: App) => screen.getByRole('button', { name: entry }).click()
    async function submit() {
      await tap(app.screen, action)
      if (isTill) await tap(app.window, /^确认收款/)
    }

    await app.signIn(isTill ? 'retailer' : 'owner')
    await enter(app)
    await expect(app.screen).toContainText('添加商品')
    if (name === 'purchase') await chooseSupplier(app, SUPPLIERS.plain)
    await scanWithGun(page, chips.barCode)
    await expectKept(page, chips.name)

    const secondTab = new App(await context.newPage(), app.server, app.shops)
    await secondTab.signIn(isTill ? 'retailer' : 'owner')
    await enter(secondTab)
    await secondTab.answer('检测到有未保存商品数据', '恢复')
    await expect(lineOf(secondTab, chips.name)).toBeVisible()

    await page.bringToFront()
    // The first reply has no `status`, so the save is not passed on and the page gets a 200 that
    // names no document. Before the 408, `route.fetch()` does pass it on, so the server has the
    // save while the page is told of a failure.
    for (const reply of [{ json: { message: 'ok' } }, { status: 408 }]) {
      await page.route(
        `**${path}*`,
        async (route) => {
          // Registered before the reply goes out, so that the question about the outcome fails as
          // well. `times: 1` lets the next question through, which is how the tap after the loop
          // learns of the success.
          await page.route('**/outcome.ac*', (asked) => asked.fulfill(GATEWAY_TIMEOUT), {
            times: 1,
          })
          if (reply.status) await route.fetch()
          await route.fulfill(reply)
        },
        { times: 1 },
      )
      await submit()
      await app.answer('还不能确认是否已成功')
    }
    await tap(app.screen, action)
    // The alert is left unanswered on purpose: the reload drops it, and the news has to be told
    // again when the editor is next entered.
    await expect(app.dialog).toContainText('上一次提交已经成功')
    await page.reload()
    await enter(app)
    await app.answer('已保存成功，无需重新开单')

    await secondTab.page.bringToFront()
    await tap(secondTab.screen, action)
    await secondTab.answer('上一次提交已经成功')
    expect(count()).toBe(before + 1)
  })
}

test('an open order is finished without a network, and sold when it is back', async ({
  app,
  page,
}) => {
  const sales = watchSales(app)
  await signInAndOpenSale(app)
  await scanWithGun(page, chips.barCode)
  await expect(lineOf(app, chips.name)).toBeVisible()
  // This must come before the route below, which aborts whatever the page still asks for.
  await app.loadWindows()
  await page.route('**/*', (route) => route.abort())

  await tap(lineOf(app, chips.name), '商品操作')
  await choose(app, '改价/单位')
  await tap(app.window, '确定')
  await tap(lineOf(app, chips.name), '数量')
  await enterOnKeypad(app, '2')
  await expectDue(app, '13.00')
  await tap(app.screen, /优惠\/收款/)
  await tap(app.window, '出售')
  await expect(app.toast).toContainText('网络连接失败')

  await page.unroute('**/*')
  // The line breaks again once the sale is booked.
  await page.route(`**${SAVE_PATH}*`, async (route) => {
    // The save is booked first, then the network is cut, and only then does the page get its
    // answer, so whatever it requests next fails.
    const response = await route.fetch()
    await page.route('**/*', (next) => next.abort())
    await route.fulfill({ response })
  })
  await tap(app.window, '出售')
  await expect(app.dialog).toContainText('已保存成功，无需重新录入')
  await page.unrouteAll()
  await app.answer('已保存成功', '查看')
  await expectSold(app)
  // Matching an array also checks its length: one sale of 2 × 6.50 = 13, although "出售" was tapped
  // twice.
  expect(sales()).toMatchObject([{ needAmount: 13 }])
})

test('on a narrow phone a line shows all of a long name, its spec and number, and stays low', async ({
  app,
  page,
}) => {
  await page.setViewportSize({ width: 360, height: 640 })
  await signInAndOpenSale(app)
  await scanWithGun(page, chips.barCode, giftBox.barCode)
  const long = lineOf(app, giftBox.name)
  await expect(long).toContainText(giftBox.goodsSn)
  const isCut = (name: Element) => name.scrollWidth > name.clientWidth
  expect(await long.getByRole('button', { name: giftBox.name }).evaluate(isCut)).toBe(false)
  expect(await lineOf(app, chips.name).boundingBox()).toMatchObject({ height: 80 })

  // The line holds one piece, so reducing it asks whether to delete the line.
  await tap(lineOf(app, chips.name), '减少')
  await app.answer(`从单据中删除“${chips.name} · ${chips.goodsSn}”？`, '删除')
})
