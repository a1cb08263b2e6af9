/*
 * Sets a timed discount on one item's case and follows its effect into the sale. The price shown
 * while editing must equal the amount due after scanning, and revoking the discount must bring the
 * old price back.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { button, choose, field, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { enterOnKeypad, expectDue, openNewSale } from '../support/sale'
import { expect, test } from '../support/test'

const { water } = GOODS

test('a discount on cases prices the next order, until it is revoked', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.promotionActivity')
  await expect(app.screen.getByText('门店', { exact: true })).toBeVisible()
  await tap(app.screen, '新增限时折扣')
  await field(app.screen, '活动名称').fill('整箱水八五折')
  await tap(app.screen, '添加商品')
  await tap(app.window, '批量')
  await choose(app, '全选')
  // The expected number is counted in the database, one per `spuId`, so the test holds when the
  // seeded goods change.
  const goods = app.shops.web.all('SELECT DISTINCT spuId FROM goods WHERE isOnSale')
  await expect(button(app.window, `确定(${goods.length})`)).toBeVisible()
  await tap(app.window, '批量')
  // Everything is deselected again, so that the water found next is the single item chosen.
  await choose(app, '全不选')
  await app.window.getByRole('searchbox').fill(water.name)
  const rows = app.window.getByRole('listitem')
  await expect(rows).toHaveCount(1)
  await rows.click()
  await expect(button(app.window, '确定(1)')).toBeVisible()
  await app.pressBack()

  await tap(app.screen, '箱折扣：100%')
  await enterOnKeypad(app, '850')
  await tap(app.screen, '保存')
  // 850% would raise the price, so the app asks. Cancelling keeps the entry for correction, as the
  // next tap finds it unchanged.
  await app.answer(`${water.name}的折扣大于100%，会比现价贵，是否继续？`, '取消')
  await tap(app.screen, '箱折扣：850%')
  await enterOnKeypad(app, '85')
  // 85% of the case price of 45.00 is 38.25. The bottle has no discount and stays at 2.00.
  await expect(button(app.screen, /^箱折后价/)).toHaveText('¥38.25')
  await expect(button(app.screen, /^瓶折后价/)).toHaveText('¥2.00')
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.promotionActivity')
  await expect(app.screen.getByText('整箱水八五折')).toBeVisible()
  await expect(app.screen.getByText('门店未生效')).toHaveCount(1)

  await app.pressBack()
  await openNewSale(app)
  await scanWithGun(app.page, water.box.barCode, water.barCode)
  // One case and one bottle: 38.25 + 2.00 = 40.25.
  await expectDue(app, '40.25')
  await app.pressBack()
  await app.answer('单据还未保存', '不保存')

  await app.open('eventmenu.promotionActivity')
  await app.screen.getByText('整箱水八五折').click()
  await tap(app.screen, '更多')
  await choose(app, '撤销活动')
  await app.answer('确认要撤销此活动吗?', '撤销')
  await expect(app.screen.getByText('活动已撤销')).toBeVisible()
  await app.pressBack()
  await expect(app.screen.getByText('整箱水八五折')).toBeHidden()
  await app.pressBack()
  await openNewSale(app)
  await scanWithGun(app.page, water.box.barCode)
  // The discount is revoked, so the case costs its full 45.00 again.
  await expectDue(app, '45.00')
})
