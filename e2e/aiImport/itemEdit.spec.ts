/*
 * Walks a scanned stock-in paper from its item list to a finished purchase. The tests open a paper
 * with openPaper, correct its rows in the item windows and hand over to buy, which needs the
 * details screen that openPaper ends on. What the screens promised is then checked against the
 * shop's database: units, prices, goods numbers and stock. The stock check compares readings from
 * before and after, so it does not depend on the seeded quantity.
 */
import { toNumber } from '@/foundation/core/numbers/exact'
import { readUnits } from '../../backend/books/catalogue/read'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { STOREHOUSES } from '../../backend/books/seed/fixed'
import { readStock } from '../../backend/books/stock'
import { SUPPLIERS } from '../../backend/suppliers/seed'
import type { App } from '../support/app'
import { button, choose, field, tap } from '../support/controls'
import { choosePictures } from '../support/devices'
import { expectPayable } from '../support/purchase'
import { expect, test } from '../support/test'

const { tissue } = GOODS
/**
 * A row is found by the goods' name it shows, so after linking it has to be looked up under the
 * linked name.
 */
const item = (app: App, name: string) => app.screen.getByRole('region', { name })

async function openPaper(app: App, title: string) {
  await app.signIn()
  await app.open('eventmenu.aiScanStoreInOrder')
  await app.screen.frameLocator('iframe').getByRole('button', { name: title }).click()
  await app.expectState('eventmenu.aiScanStoreInOrderRuler')
  await tap(app.screen, '下一步')
  await app.expectState('eventmenu.aiScanStoreInOrderDetails')
}

async function buy(app: App, amount: string) {
  // Editing may have left the list scrolled down. Back at the top, the supplier row can be found
  // and tapped.
  await app.screen.locator('.virtual-list').evaluate((list) => list.scrollTo(0, 0))
  await tap(app.screen, /^供应商/)
  await choose(app, SUPPLIERS.regular.supplierName)
  await tap(app.screen, '生成采购单')
  await app.answer('是否前往确认', '前往采购')
  await expectPayable(app, amount)
  await tap(app.screen, '采购')
  await app.expectState('eventmenu.purchaseDetail')
}

test('goods linked by hand take a new unit, and new goods come with theirs into stock', async ({
  app,
}) => {
  // Builds a fresh reader on each call, so the same helper gives the stock before and after the
  // purchase.
  const stockOf = (id: number) => readStock(app.shops.web, [id], STOREHOUSES.main.id)(id).number
  const tissuesBefore = stockOf(tissue.id)
  await openPaper(app, '新商品')

  await tap(item(app, '竹编收纳篮'), '关联商品')
  await choose(app, tissue.name)
  await tap(app.window, '确定')
  await expect(item(app, tissue.name)).toContainText('待完善')
  await tap(app.screen, new RegExp(`^修改信息：${tissue.name}`))
  await tap(app.window, /^个/)
  await tap(app.window, '新增')
  // One new unit equals two pieces. The last assertion relies on this 2, expecting the added unit
  // to sell at twice the price of a piece.
  await field(app.window, '换算关系').fill('2')
  await tap(app.window, '确定')
  await expect(field(app.window, '货号')).toHaveValue(tissue.goodsSn)
  await tap(app.window, '确定')
  await expect(item(app, tissue.name)).toContainText('已有商品')

  await tap(app.screen, /^修改信息：晨雾/)
  await tap(app.window, /^主单位/)
  await choose(app, '新增单位“扎”')
  await field(app.window, '采购价').fill('7')
  await field(app.window, '销售价').fill('12')
  // Takes the number of the linked tissue on purpose. Moving the focus away brings the first
  // refusal and confirming brings the second. Their texts differ, and toHaveText compares the
  // whole text, so a leftover first toast cannot pass for the second.
  await field(app.window, '货号').fill(tissue.goodsSn)
  await field(app.window, '销售价').focus()
  await expect(app.toast).toHaveText('货号重复，请重新输入')
  await tap(app.window, '确定')
  await expect(app.toast).toHaveText('货号重复，请重新输入货号')
  await field(app.window, '货号').fill('XX-01')
  await tap(app.window, '确定')
  await choosePictures(app.page, async () => {
    await tap(item(app, '晨雾 手工线香'), '添加图片')
    await choose(app, '从相册中选择')
  })
  await expect(button(app.screen, '图片1主图')).toBeVisible()

  await buy(app, '335.00')
  const sql = `SELECT id, unit, goodsSn, factoryPrice, tradePrice FROM goods WHERE name = ?`
  const [incense] = app.shops.web.all<{ id: number }>(sql, '晨雾 手工线香')
  expect(incense).toMatchObject({ unit: '扎', goodsSn: 'XX-01', factoryPrice: 7, tradePrice: 12 })
  // The fallback to 0 is there for the type: a missing row has already failed the assertion above.
  expect(stockOf(incense?.id ?? 0)).toBe(30)
  expect(stockOf(tissue.id)).toBe(tissuesBefore + 20)
  const [piece, added] = readUnits(app.shops.web, [tissue.id])(tissue.id)
  expect(added?.salePrice).toBe(2 * toNumber(piece?.salePrice))
})

test('the specs of one row tell those of the others, and each SKU is created', async ({ app }) => {
  await openPaper(app, '多规格商品')
  await tap(app.screen, /^修改信息：亚麻衬衫/)
  await tap(app.window, /^白色\/M/)
  await expect(button(app.window, /^颜色/)).toContainText('白色')
  await tap(app.window, '确定')
  // Confirming 白色/M has also filled in its sibling, which is now listed as 混装/L without having
  // been opened.
  await expect(button(app.window, /^混装\/L/)).toContainText('混装/L · 件混装/L · 件')
  await tap(app.window, /^销售价/)
  await field(app.window, '销售价').fill('99')
  await tap(app.window, '确定')
  await expect(button(app.window, /^销售价/)).toContainText('¥99.00')
  await tap(app.window, '确定')

  await buy(app, '225.00')
  const sql = `SELECT tradePrice FROM goods WHERE name LIKE '亚麻衬衫%'`
  // toEqual also fixes the number of rows: two SKUs must exist, both with the 99 that was typed
  // once.
  expect(app.shops.web.all(sql)).toEqual([{ tradePrice: 99 }, { tradePrice: 99 }])
})
