import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { expectSold, openLongDraft, watchSales } from '../support/sale'
import { expect, test } from '../support/test'

test.use({ shopSize: { goods: 700 } })

test('500 lines take no further goods item, but a split, and are sold', async ({ app, page }) => {
  const sales = watchSales(app)
  await app.signIn()
  await openLongDraft(app, 500)
  await scanWithGun(page, GOODS.chips.barCode)
  await expect(app.toast).toContainText('单据中的商品条数已超出500条的限制！')
  await tap(app.screen.getByRole('group').first(), '商品操作')
  await tap(app.window, '拆分一行')
  await expect(app.screen).toContainText('共 501 行')
  const due = await app.screen.getByRole('status', { name: '应收' }).innerText()
  await tap(app.screen, '出售')
  await app.answer('商品库存不足', '继续出售')
  await expectSold(app)
  expect(sales()).toMatchObject([{ needAmount: Number(due.replace(/[¥,]/g, '')) }])
})
