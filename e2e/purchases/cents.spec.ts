/*
 * Takes an upstream order through import, purchase and part payment in a shop whose price
 * precision is 0, and checks that amounts keep their cents while the unit price shows as ¥5. The
 * same sums are followed on the import page, in the editor, on the finished document and in the
 * stored purchase.
 */
import { writeSetting } from '../../backend/frame/settings'
import { insertUpstreamOrder } from '../../backend/purchases/scanImport/upstream'
import { SUPPLIERS } from '../../backend/suppliers/seed'
import { choose, tap } from '../support/controls'
import { orderHead } from '../support/orders'
import { expectPayable, watchPurchases } from '../support/purchase'
import { enterOnKeypad, lineOf } from '../support/sale'
import { expect, test } from '../support/test'

/**
 * Half a unit at 5 costs 2.50, an amount that rounding to whole numbers would change.
 */
const tea = { unit: '斤', rate: 1, barCode: '', quantity: 0.5, price: 5, salePrice: 8 }

test('where prices have no places, goods are still imported, bought and paid to the cent', async ({
  app,
}) => {
  const db = app.shops.web
  writeSetting(db, 'pricePrecision', 0)
  writeSetting(db, 'scanImportRule', 'matchGoodsSn')
  const goods = [{ goodsSn: 'FH9001', name: '散装花茶', units: [tea] as [typeof tea] }]
  const path = insertUpstreamOrder(db, {
    ordersSn: 'XS2600719',
    otherCost: 0,
    discountPrice: 0,
    goods,
  })
  const purchases = watchPurchases(app)
  await app.signIn()
  await app.open('eventmenu.scanImportGoods', { shortUrl: app.address + path })
  await expect(app.screen.getByRole('status')).toContainText('合计 ¥2.50')
  await tap(app.screen, /^供应商/)
  await choose(app, SUPPLIERS.plain.supplierName)
  await tap(app.screen, '确认导入')
  await app.answer('绑定为', '仅本次导入')
  await app.answer('已成功导入1个商品', '前往采购')

  await expectPayable(app, '2.50')
  await expect(lineOf(app, '散装花茶')).toContainText(/¥2\.50.*¥5\/斤/)
  await tap(app.screen, /优惠\/付款/)
  await tap(app.window, /抹零/)
  // Taking 0.25 off 2.50 leaves 2.25 due; paying 1.5 of it leaves 0.75 owed to the supplier.
  await enterOnKeypad(app, '0.25')
  await expectPayable(app, '2.25')
  await tap(app.window, '实付金额')
  await enterOnKeypad(app, '1.5')
  await tap(app.window, '采购')
  await expect(orderHead(app)).toContainText('¥2.25')
  await expect(orderHead(app)).toContainText('欠供应商 ¥0.75')
  // Purchases are stored with negative amounts, as money going out.
  expect(purchases()).toMatchObject([{ needAmount: -2.25, realAmount: -1.5 }])
})
