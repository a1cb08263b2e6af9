/*
 * Exercises the purchase and purchase return editors with drafts: what they show when side
 * requests fail, and how the amount paid behaves while goods are added. Drafts are either booked
 * straight into the shop's database or saved through the app and opened again. Failures come in
 * two kinds, a refusal that lasts for the whole test and a single lost request. Expected sums
 * follow from the chips price of 4.20 or from prices given in the test.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { readDocument } from '../../backend/books/documents'
import { FREIGHT_ITEM } from '../../backend/books/seed/fixed'
import { STATE } from '../../backend/books/types'
import { bookPurchase, type SeedPurchase } from '../../backend/purchases/seed/bookPurchase'
import { seedLine } from '../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../backend/session/accounts'
import { SUPPLIERS } from '../../backend/suppliers/seed'
import type { App } from '../support/app'
import { choose, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { chooseSupplier, expectPayable, watchPurchases } from '../support/purchase'
import { enterOnKeypad, lineOf } from '../support/sale'
import { expect, test } from '../support/test'

const { chips, speaker } = GOODS
const { plain, discounting } = SUPPLIERS

/** Gives a way to read what the stand-in keeps of it. */
function bookDraft(app: App, order: SeedPurchase) {
  const db = app.shops.web
  // An order may replace the supplier, but the state comes last and cannot be overridden.
  const draft = { supplierId: plain.id, ...order, state: STATE.draft }
  const id = bookPurchase(db, draft, ACCOUNTS.owner)
  return () => readDocument(db, id)
}

async function openDraft(
  app: App,
  purchaseSn: string,
  editor: 'eventmenu.purchaseEdit' | 'eventmenu.purchaseReturnEdit' = 'eventmenu.purchaseEdit',
) {
  // Waiting for the chips line tells that the draft has loaded, so a draft opened through here
  // must contain chips.
  await app.open(editor, { purchaseSn })
  await expect(lineOf(app, chips.name)).toBeVisible()
}

/**
 * The refusal arrives as a normal response whose body says so, not as a network error, and it
 * stays in force for later requests to the path.
 */
const refuse = (app: App, path: string) =>
  app.page.route(`**${path}*`, (route) =>
    route.fulfill({ json: { statusCode: 0, content: '没有权限' } }),
  )

test('a draft opens without what is refused beside it, and its other cost asks for its item', async ({
  app,
}) => {
  const db = app.shops.web
  // 10 × 4 + 128 + 6 of other cost makes 174.00 due; after the 50 paid, 124.00 stays open.
  const lines = [seedLine({ ...chips, price: 4 }, 10), seedLine({ ...speaker, price: 128 }, 1)]
  const draft = bookDraft(app, { lines, otherCost: 6, paid: 50 })
  const { id, ordersSn } = draft()
  // Attaches one picture to the draft. Its list is refused to the editor below, and saving must
  // nevertheless not lose it.
  db.run('INSERT INTO documentImages (documentId, imgId) SELECT ?, min(id) FROM pictures', id)
  await app.signIn()
  for (const path of ['/goodsSnListJSONForSnlistEdit.ac', '/purchaseOrdersImgs.ac']) {
    await refuse(app, path)
  }
  // The name must then come from the draft itself, as the supplier's record is lost on opening.
  await app.loseNextRequest('/supplierGet.ac')
  await openDraft(app, ordersSn)
  await expect(app.screen).toContainText(plain.supplierName)
  await expectPayable(app, '174.00')
  await expect(app.screen).toContainText('本单未付 ¥124.00')

  // The draft was booked with another cost but no account item, so saving is held back until one
  // is chosen.
  await tap(app.screen, '草稿')
  await app.answer('请选择账目类型')
  await tap(app.screen, /优惠\/付款/)
  await tap(app.window, /其他费用/)
  await tap(app.window, /账目类型/)
  await choose(app, FREIGHT_ITEM.name)
  await tap(app.window, '确定')
  await tap(app.window, '草稿')
  // The speaker has fewer serial numbers than pieces, which a draft may keep after confirmation.
  await app.answer('序列号数量小于商品的数量', '继续保存')
  await expect(app.toast).toContainText('保存成功！')
  expect(draft()).toMatchObject({ otherCost: 6, accountItemId: FREIGHT_ITEM.id, realAmount: -50 })
  expect(db.value('SELECT count(*) FROM documentImages WHERE documentId = ?', id)).toBe(1)
})

test('a new purchase starts with the last supplier, as he was while his record cannot be read', async ({
  app,
}) => {
  const { id, supplierName: text } = discounting
  // The remembered discount of 95 has to serve while the supplier's record is refused: 4.20 × 0.95
  // = 3.99.
  const remembered = JSON.stringify({ id, val: id, text, discount: 95 })
  const sql = `REPLACE INTO userConfig VALUES (?, 'purchaseList.supplier', ?)`
  app.shops.web.run(sql, ACCOUNTS.owner.id, remembered)
  await app.signIn()
  await refuse(app, '/supplierGet.ac')
  await tap(app.screen, /采购开单/)
  await expect(app.screen).toContainText(text)
  await scanWithGun(app.page, chips.barCode)
  await expectPayable(app, '3.99')
})

// Both editors go through the same steps with their own wording, each starting from a different
// zeroPaid setting.
for (const { name, verb, editor, zeroPaid } of [
  { name: 'purchase', verb: '付', editor: 'eventmenu.purchaseEdit', zeroPaid: 0 },
  { name: 'return', verb: '退', editor: 'eventmenu.purchaseReturnEdit', zeroPaid: 1 },
] as const) {
  test(`what is paid with a ${name} stays as it was set, and all of it follows the amount due`, async ({
    app,
  }) => {
    const purchases = watchPurchases(app)
    const sql = `REPLACE INTO userConfig VALUES (?, 'businessConfig', ?)`
    app.shops.web.run(sql, ACCOUNTS.owner.id, JSON.stringify({ zeroPaid }))
    await app.signIn()
    await app.open(editor)
    await chooseSupplier(app, plain)
    await scanWithGun(app.page, chips.barCode)
    await expectPayable(app, '4.20', verb)
    await tap(app.screen, /优惠\//)
    // Set to unpaid, the document must stay so when goods are added: with the second pack the
    // whole 8.40 is open.
    await tap(app.window, `未${verb}`)
    await scanWithGun(app.page, chips.barCode)
    await expectPayable(app, '8.40', verb)
    await expect(app.screen).toContainText(`本单未${verb} ¥8.40`)

    await tap(app.screen, /优惠\//)
    await tap(app.window, `实${verb}金额`)
    // A typed amount is fixed and must survive saving and reopening. With a third pack, 12.60 is
    // due and 7.60 stays open.
    await enterOnKeypad(app, '5')
    await app.pressBack()
    await tap(app.screen, '草稿')
    await expect(app.toast).toContainText('保存成功！')
    await app.pressBack()
    await openDraft(app, purchases()[0]?.ordersSn ?? '', editor)
    await scanWithGun(app.page, chips.barCode)
    await expect(app.screen).toContainText(`本单未${verb} ¥7.60`)

    await tap(app.screen, /优惠\//)
    // Paying in full is kept as a choice, not as a number, so the fourth pack lifts the paid
    // amount to 4 × 4.20 = 16.80.
    await tap(app.window, '全款')
    await scanWithGun(app.page, chips.barCode)
    await expect(app.screen).toContainText(`实${verb} ¥16.80`)
  })
}
