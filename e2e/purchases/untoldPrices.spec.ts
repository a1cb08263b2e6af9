/*
 * Checks what a buyer without the right to see purchase prices can do, and that no price reaches
 * her on screen or paper. The helpers take those rights from the salesperson, sign her in and scan
 * a delivery for her. Prices she types herself are shown and count; the others appear as a dash
 * but must still be booked correctly. The database and a colleague's device, which do see the
 * amounts, serve as the check.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { readDocument } from '../../backend/books/documents'
import { STATE } from '../../backend/books/types'
import { bookPurchase } from '../../backend/purchases/seed/bookPurchase'
import { seedLine } from '../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../backend/session/accounts'
import { grantOnly } from '../../backend/session/rights'
import { SUPPLIERS } from '../../backend/suppliers/seed'
import { ALL_RIGHTS } from '../../src/foundation/core/constants/rights'
import type { App } from '../support/app'
import { tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { chooseFromMenu } from '../support/orders'
import { choosePrinter, takePaper } from '../support/printer'
import { chooseSupplier, expectPayable, watchPurchases } from '../support/purchase'
import { enterOnKeypad, lineOf } from '../support/sale'
import { expect, test } from '../support/test'

const { chips, tissue } = GOODS
const { plain } = SUPPLIERS
const PRICES = ['purchaseOrderPurchasePrice', 'goodsManPurchasePrice']

/** A buyer who is shown no purchase prices. */
async function signInBlind(app: App, without: string[] = []) {
  // Starts from all rights and removes the price rights and whatever the test names, so that
  // nothing else can be the cause of a refusal.
  const rights = ALL_RIGHTS.filter((right) => ![...PRICES, ...without].includes(right))
  grantOnly(app.shops.web, ACCOUNTS.salesperson.id, rights)
  await app.signIn('salesperson')
}

/** She scans a delivery. */
async function startBlind(
  app: App,
  without: string[],
  ...goods: { barCode: string; name: string }[]
) {
  await signInBlind(app, without)
  await app.open('eventmenu.purchaseEdit')
  await chooseSupplier(app, plain)
  await scanWithGun(app.page, ...goods.map(({ barCode }) => barCode))
  // Waits until every scan has become a line, since saving or typing earlier could miss one.
  for (const { name } of goods) await expect(lineOf(app, name)).toBeVisible()
}

async function typePrice(app: App, name: string, price: string) {
  await lineOf(app, name).click()
  await tap(app.window, /^采购价/)
  await enterOnKeypad(app, price)
  await tap(app.window, '确定')
}

test('who is shown no purchase prices types them before she buys, and a typed 0 counts', async ({
  app,
}) => {
  await startBlind(app, [], chips, tissue)
  await expect(lineOf(app, chips.name)).toContainText('—/袋')
  await expect(app.screen.locator('[aria-label="应付"]')).toHaveText('—')
  await tap(app.screen, '采购')
  // The purchase stops at the first line without a price, and names the next one only after that
  // is filled.
  await app.answer(`请输入【${chips.name}】的采购价`)
  await typePrice(app, chips.name, '5')
  await tap(app.screen, '采购')
  await app.answer(`请输入【${tissue.name}】的采购价`)
  // A typed 0 is a price, not a gap: no further question comes, and 5 + 0 makes the sum visible as
  // 5.00.
  await typePrice(app, tissue.name, '0')
  await expectPayable(app, '5.00')
  await tap(app.screen, '采购')
  await expect(app.toast).toContainText('采购成功！')
})

test('who may not change prices either buys at those of the goods', async ({ app }) => {
  const purchases = watchPurchases(app)
  // Without this right she could not answer the demand for a price, so the purchase must go
  // through with the goods' own 4.20, unseen by her.
  await startBlind(app, ['purchaseOrderChangePriceByUnitPrice'], chips)
  await tap(app.screen, '草稿')
  await expect(app.toast).toContainText('保存成功！')
  await tap(app.screen, '采购')
  await expect(app.toast).toContainText('采购成功！')
  // One entry: completing the draft continues the same document.
  expect(purchases().map(({ trueTotalAmount }) => trueTotalAmount)).toEqual([4.2])
})

test('whoever completes her draft pays as usual', async ({ app, addDevice }) => {
  const purchases = watchPurchases(app)
  await startBlind(app, [], chips, tissue)
  await expect(lineOf(app, tissue.name)).toBeVisible()
  await typePrice(app, chips.name, '5')
  await tap(app.screen, '草稿')
  await expect(app.toast).toContainText('保存成功！')

  const colleague = await addDevice()
  await colleague.signIn()
  // The defaults keep this from throwing when no purchase was saved.
  const [{ ordersSn: purchaseSn = '' } = {}] = purchases()
  await colleague.open('eventmenu.purchaseEdit', { purchaseSn })
  // The typed 5 and the tissue's own 12.00, which she left untyped and unseen, both came through
  // the draft.
  await expectPayable(colleague, '17.00')
  await tap(colleague.screen, '采购')
  await tap(colleague.window, '不同步')
  await expect(colleague.toast).toContainText('采购成功！')
  // Paid in full, so the draft carried over no unpaid rest from her blind entry.
  expect(purchases()).toMatchObject([{ needAmount: -17, realAmount: -17 }])
})

test('she reads none in a saved purchase, and completes a colleague’s draft at its own prices', async ({
  app,
}) => {
  const db = app.shops.web
  const lines = [seedLine({ ...chips, price: 5 }, 10), seedLine({ ...tissue, price: 11 }, 2)]
  // 10 × 5 + 2 × 11 = 72, of which 60 is paid. The prices differ from the goods' own 4.20 and
  // 12.00, which would make 66.
  const draft = { lines, supplierId: plain.id, paid: 60, state: STATE.draft }
  const { ordersSn: purchaseSn } = readDocument(db, bookPurchase(db, draft, ACCOUNTS.owner))
  const purchases = watchPurchases(app)
  // Looks for a currency sign before a digit or any number with two decimals, so a price without
  // its sign is caught too.
  const expectNoPrice = () => expect(app.screen).not.toContainText(/¥\d|\d\.\d\d/)
  await signInBlind(app)
  await app.open('eventmenu.purchaseList')
  // Waits for the list to fill, as an empty page would pass the check for prices at once.
  await expect(app.screen.getByRole('listitem').first()).toContainText(plain.supplierName)
  await expectNoPrice()

  await app.screen.getByText(purchaseSn).click()
  await expect(lineOf(app, chips.name)).toContainText('—/袋')
  await expect(app.screen).toContainText('实付 —')
  await expectNoPrice()
  await tap(app.screen, '采购')
  await app.expectState('eventmenu.purchaseDetail')
  await expect(app.screen).toContainText('应付金额—')
  // What is owed since comes beside it.
  await app.settle()
  await expectNoPrice()
  // The amounts are those of the draft: completing it blind has neither repriced the lines nor
  // changed what is paid.
  expect(readDocument(db, purchaseSn)).toMatchObject({ needAmount: -72, realAmount: -60 })

  await tap(app.screen, '打印')
  await choosePrinter(app)
  expect((await takePaper(app))[0]).not.toMatch(/\d\.\d\d/)

  await chooseFromMenu(app, '复制单据', '复制为采购退货单')
  await tap(app.screen, '退货')
  // The return is saved after the tap, hence the polling. The draft was booked before the watching
  // began, so the return stands alone here, with the opposite sign of the purchase.
  await expect.poll(purchases).toMatchObject([{ needAmount: 72 }])
  await app.expectState('eventmenu.purchaseReturnDetail')
  await tap(app.screen, '打印')
  await choosePrinter(app)
  expect((await takePaper(app))[0]).not.toMatch(/\d\.\d\d/)
})
