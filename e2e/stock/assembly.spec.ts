/*
 * Takes assembly orders through their life in the browser: drafted, booked, copied, reversed,
 * deleted. Each step is driven through the screen, while stock is read, and prices, settings or
 * warehouses are changed, straight in the shop's database behind the page's back. Orders have a
 * kit side and a component side, which the helpers address by group name and fill through the
 * goods picker. Changes meant to hold from the start are made before sign-in. Lost answers and
 * held requests show that a step takes effect once, and not too early.
 */
import type { Route } from '@playwright/test'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { STOREHOUSES } from '../../backend/books/seed/fixed'
import { readStock } from '../../backend/books/stock'
import { writeSetting } from '../../backend/frame/settings'
import type { App } from '../support/app'
import { button, choose, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { enterOnKeypad, findInPicker } from '../support/sale'
import { expect, test } from '../support/test'

const { chips, water, tissue, unused: kit } = GOODS

const side = (app: App, name: string) => app.screen.getByRole('group', { name, exact: true })
/**
 * Gives kit, chips and water in that fixed order, which the destructuring and the expected arrays
 * below rely on.
 */
const stockOf = (app: App) => {
  const ids = [kit.id, chips.id, water.id]
  const read = readStock(app.shops.web, ids, STOREHOUSES.main.id)
  return ids.map((id) => read(id).number)
}

async function pick(app: App, opener: string, ...names: string[]) {
  await tap(app.screen, opener)
  for (const name of names) await tap(await findInPicker(app, name), '增加')
  await tap(app.window, '选好了')
}

test('a kit is assembled from a draft and taken apart again', async ({ app, page }) => {
  const [, crisps = 0, bottles = 0] = stockOf(app)
  await app.signIn()
  await app.open('eventmenu.assemblyList')
  await tap(app.screen, '开组装拆卸单')
  await pick(app, '添加子件', chips.name)
  // The second entry must replace the first, so 12 followed by 1 gives 1. The comma in the
  // expected text keeps 数量 1 from matching 数量 12.
  for (const typed of ['12', '1']) {
    await tap(side(app, '子件'), '数量')
    await enterOnKeypad(app, typed, '确认')
    await expect(side(app, '子件')).toContainText(`数量 ${typed}，`)
  }
  // The box adds 24 bottles to the one bag, hence 25. At 1.10 a bottle and 4.20 for the bag, the
  // cost is 24 × 1.10 + 4.20 = 30.60.
  await scanWithGun(page, water.box.barCode)
  await expect(side(app, '子件')).toContainText('数量 25，成本 ¥30.60')
  await tap(app.screen, '草稿')
  await app.answer('请检查商品信息')

  // The order holds one kit, so the goods picked last push out the tissue. One kit bears the whole
  // component cost of 30.60.
  await pick(app, '添加组合件', tissue.name, kit.name)
  await expect(side(app, '组合件')).not.toContainText(tissue.name)
  await expect(side(app, '组合件')).toContainText('¥30.6000')
  await app.pressBack()
  await app.answer('单据还没有保存', '取消')
  await tap(app.screen, '草稿')
  await expect(button(app.screen, '删除')).toBeVisible()
  expect(stockOf(app)).toEqual([0, crisps, bottles])

  // The booking's answer gets lost, yet stock must move exactly once: one kit in, one bag and 24
  // bottles out.
  await app.loseNextAnswer('/confirmAssemblyOrders.ac')
  await tap(app.screen, '组装')
  await expect(app.screen).toContainText('已组装')
  expect(stockOf(app)).toEqual([1, crisps - 1, bottles - 24])

  await tap(app.screen, '复制为新单')
  await app.screen.getByRole('tab', { name: '拆卸单' }).click()
  // Two kits are asked for with one in stock, which brings the warning. Back at one, the
  // disassembly returns stock to where it began.
  await tap(side(app, '组合件'), '增加')
  await tap(app.screen, '拆卸')
  await app.answer('商品库存不足，是否继续?', '取消')
  await tap(side(app, '组合件'), '减少')
  await tap(app.screen, '拆卸')
  await expect(app.screen).toContainText('已拆卸')
  expect(stockOf(app)).toEqual([0, crisps, bottles])
})

test('goods that are made here go into a kit at what they have cost', async ({ app }) => {
  const db = app.shops.web
  db.run('UPDATE goodsUnits SET factoryPrice = 0 WHERE goodsId = ?', chips.id)
  writeSetting(db, 'unitConversionEnabled', 1)
  await app.signIn()
  await app.open('eventmenu.assemblyEdit')
  const [kits, components] = [side(app, '组合件'), side(app, '子件')]
  await pick(app, '添加子件', chips.name, water.name)
  await expect(components).toContainText('成本 ¥5.30')
  await expect(components).not.toContainText('箱')

  // Chips were picked first, so the first row is theirs: 9 + 1.10 for the water gives 10.10.
  // Lowering them to nothing and picking them again must forget the typed cost.
  await button(components, '修改成本').first().click()
  await enterOnKeypad(app, '9')
  await expect(components).toContainText('成本 ¥10.10')
  await button(components, '减少').first().click()
  await pick(app, '添加子件', chips.name)
  await expect(components).toContainText('成本 ¥5.30')

  await pick(app, '添加组合件', tissue.name)
  // The quantity is typed for the tissue and must survive the change of kit: 5.30 over 2 kits is
  // 2.6500.
  await tap(kits, '数量')
  await enterOnKeypad(app, '2', '确认')
  await pick(app, '更换组合件', kit.name)
  await expect(kits).toContainText('数量 2，')
  await tap(app.screen, '组装')
  await expect(app.screen).toContainText('单位成本 2.6500')
})

test('an order is not saved while a scanned component is still looked up', async ({
  app,
  page,
}) => {
  await app.signIn()
  await app.open('eventmenu.assemblyEdit')
  await pick(app, '添加组合件', kit.name)
  await pick(app, '添加子件', chips.name)
  // Resolving with the route keeps the look-up unanswered until it is continued below. Nothing
  // would continue a second one, so this test can scan only once.
  const lookUp = new Promise<Route>((held) => page.route(/optimizeSearchByBarcode/, held))
  await scanWithGun(page, tissue.barCode)
  const route = await lookUp
  await tap(app.screen, '组装')
  await expect(app.toast).toContainText('正在查找扫到的商品')
  await route.continue()
  await expect(side(app, '子件')).toContainText(tissue.name)
  await tap(app.screen, '组装')
  await expect(app.screen).toContainText(/已组装.*抽纸/)
})

test('a draft is found by its tab, takes no other warehouse, and is deleted once', async ({
  app,
  page,
}) => {
  app.shops.web.run('UPDATE storehouses SET status = 0 WHERE id = ?', STOREHOUSES.main.id)
  await app.signIn()
  await app.open('eventmenu.assemblyList')
  await app.screen.getByRole('tab', { name: '草稿' }).click()
  await expect(app.screen.getByRole('listitem')).toHaveCount(1)
  await app.screen.getByText('等包装盒到货').click()
  await expect(app.screen).toContainText('库存 无')
  await tap(app.screen, '草稿')
  await app.answer('请选择仓库')
  const chooseDepot = async ({ name }: { name: string }) => {
    await tap(app.screen, /^仓库/)
    await choose(app, name)
  }
  await chooseDepot(STOREHOUSES.backRoom)
  await expect(app.screen).not.toContainText('库存 无')
  // The warehouse goes out of use after it was chosen, so the refusal comes only once the stock
  // warning is confirmed.
  app.shops.web.run('UPDATE storehouses SET status = 0 WHERE id = ?', STOREHOUSES.backRoom.id)
  await tap(app.screen, '草稿')
  await app.answer('商品库存不足，是否继续?', '继续保存')
  await app.answer(`仓库【${STOREHOUSES.backRoom.name}】已停用`)
  await app.loseNextRequest('/getGoodsListStoredCount.ac')
  await chooseDepot(STOREHOUSES.south)
  await expect(app.screen).toContainText('库存 无')

  // A warehouse that never had the goods lists none of them.
  await page.route('**/getGoodsListStoredCount.ac', (route) => route.fulfill({ json: [] }))
  // Stock that could not be loaded is not yet called short; the empty list is, once saving has
  // asked.
  await expect(app.screen).not.toContainText('库存不足')
  await tap(app.screen, '草稿')
  await app.answer('商品库存不足，是否继续?', '取消')
  await expect(app.screen).toContainText(/库存 无.*库存不足/)
  await app.loseNextAnswer('/deleteAssemblyOrders.ac')
  await tap(app.screen, '删除')
  await app.answer('您确认要删除该单据？', '确认')
  await app.answer('删除成功')
  await expect(app.screen).toContainText('这里还没有草稿')
})

test('all SKUs of a component are raised and lowered at once', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.assemblyEdit')
  await tap(app.screen, '添加子件')
  await tap(app.window, '按商品')
  await (await findInPicker(app, GOODS.shirt.name)).getByText(GOODS.shirt.name).click()
  // Lowering at 0 must stay at 0. The taps then give 1, 2 and 1 for each of the 6 SKUs, 6 in all;
  // a count of -1 would end at 0.
  await tap(app.window, '全部减1')
  await tap(app.window, '全部加1')
  await tap(app.window, '全部加1')
  await tap(app.window, '全部减1')
  await tap(app.window, '确定')
  await expect(app.window).toContainText('6种，数量6')
})
