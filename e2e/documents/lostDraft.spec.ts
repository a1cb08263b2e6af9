/*
 * Checks what happens to an open document whose stored row is deleted or changed by somebody else
 * in the meantime. Each test puts a draft into the shop's database or finds a seeded one, opens it
 * in the app, and then changes or deletes the row with plain SQL, as a colleague's action would.
 * The user's next save must then offer to go on as a new document, and the tests compare the rows
 * or screens that result. The order matters: the app has to show the draft before its row is
 * touched, or it would load the new state and there would be no conflict.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { CLIENTS, STOREHOUSES } from '../../backend/books/seed/fixed'
import { type DocumentRow, STATE } from '../../backend/books/types'
import type { Database } from '../../backend/frame/database'
import { writeSetting } from '../../backend/frame/settings'
import { bookPurchase } from '../../backend/purchases/seed/bookPurchase'
import { bookSale, seedLine } from '../../backend/sales/seed/bookSale'
import { FIXED_QUOTATIONS } from '../../backend/sales/quotations/seed'
import { ACCOUNTS } from '../../backend/session/accounts'
import { bookTransfer } from '../../backend/stock/transfers/book'
import { SUPPLIERS } from '../../backend/suppliers/seed'
import type { App } from '../support/app'
import { tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { expectKept } from '../support/kept'
import { lineOf } from '../support/sale'
import { expect, test } from '../support/test'

const { chips, tissue } = GOODS
const { owner } = ACCOUNTS
/**
 * One line of three chips. The tests add tissue by scanner, so a tissue line on the screen is
 * proof that the user's own change was kept.
 */
const lines = [seedLine(chips, 3)]
const ofClient = { lines, clientId: CLIENTS.plain.id, state: STATE.draft }
const transfer = {
  lines,
  isDraft: true,
  businessTime: Date.now(),
  remark: '',
  outStorehouseId: STOREHOUSES.main.id,
  inStorehouseId: STOREHOUSES.backRoom.id,
}

/**
 * `book` writes the draft and returns its id, and `open` takes the document's number, which each
 * screen expects under its own parameter name. `as const` keeps the entries as distinct types, so
 * that `'question' in more` can tell the return, which has an extra question, from the rest.
 */
const EDITORS = [
  {
    name: 'sale',
    action: /^出 售/,
    detail: 'eventmenu.saleDetail',
    book: (db: Database) => bookSale(db, ofClient, owner),
    open: (app: App, ordersSn: string) => app.open('eventmenu.saleEdit', { ordersSn }),
  },
  {
    name: 'return',
    action: /^退 货/,
    detail: 'eventmenu.saleReturnDetail',
    question: '有超退商品',
    answer: '继续退货',
    book: (db: Database) => bookSale(db, { ...ofClient, kind: 'saleReturn' }, owner),
    open: (app: App, ordersSn: string) => app.open('eventmenu.saleReturnEdit', { ordersSn }),
  },
  {
    name: 'purchase',
    action: /^采 购/,
    detail: 'eventmenu.purchaseDetail',
    book: (db: Database) =>
      bookPurchase(db, { lines, supplierId: SUPPLIERS.plain.id, state: STATE.draft }, owner),
    open: (app: App, purchaseSn: string) => app.open('eventmenu.purchaseEdit', { purchaseSn }),
  },
  {
    name: 'transfer',
    action: /^调 拨/,
    detail: 'eventmenu.storeTransferDetail',
    book: (db: Database) => bookTransfer(db, transfer, owner),
    open: (app: App, orderNo: string) => app.open('eventmenu.storeTransferEdit', { orderNo }),
  },
] as const

for (const { name, book, open, action, detail, ...more } of EDITORS) {
  test(`a ${name} goes on as a new one when a colleague has deleted its draft`, async ({ app }) => {
    const db = app.shops.web
    writeSetting(db, 'synGoodsPurchasePrice', 0)
    const id = book(db)
    // Read before the row is deleted, because the number, the kind and the parties are still
    // needed for the comparisons below.
    const draft = db.get<DocumentRow>('SELECT * FROM documents WHERE id = ?', id)
    await app.signIn()
    await open(app, draft?.ordersSn ?? '')
    await expect(lineOf(app, chips.name)).toBeVisible()
    await scanWithGun(app.page, tissue.barCode)
    await expect(lineOf(app, tissue.name)).toBeVisible()
    db.run('DELETE FROM documents WHERE id = ?', id)

    await tap(app.screen, action)
    // The return asks about its surplus goods before it is sent, so the question comes before the
    // news of the deletion, and again at the second attempt.
    if ('question' in more) await app.answer(more.question, more.answer)
    await app.answer(`${draft?.ordersSn} 已被删除`, '转为新单据')
    // Once the number is gone from the screen, the form is a new document, but it is not saved
    // yet: the action has to be tapped a second time.
    await expect(app.screen).not.toContainText(draft?.ordersSn ?? '')
    await expect(lineOf(app, tissue.name)).toBeVisible()
    await tap(app.screen, action)
    if ('question' in more) await app.answer(more.question, more.answer)
    await app.expectState(detail)
    const sql = 'SELECT clientId, supplierId, state FROM documents WHERE id > ? AND kind = ?'
    const { clientId, supplierId } = draft ?? {}
    // Exactly one later row of the same kind may exist, already out of its draft state and with
    // the client or supplier of the deleted draft.
    expect(db.all(sql, id, draft?.kind)).toMatchObject([{ clientId, supplierId, state: 2 }])
  })
}

test('what two people have entered into one draft is kept as two drafts', async ({ app, page }) => {
  const db = app.shops.web
  const id = bookSale(db, ofClient, owner)
  const ordersSn = db.value<string>('SELECT ordersSn FROM documents WHERE id = ?', id) ?? ''
  await app.signIn()
  await app.open('eventmenu.saleEdit', { ordersSn })
  await expect(lineOf(app, chips.name)).toBeVisible()
  // The raised version acts as a colleague's save after the app has read the draft. The remark
  // marks this row, so the final comparison can tell the two documents apart.
  db.run('UPDATE documents SET optimisticLockVersion = 1, remark = ? WHERE id = ?', '同事改的', id)

  await scanWithGun(page, tissue.barCode)
  await expect(lineOf(app, tissue.name)).toBeVisible()
  await tap(app.screen, '草稿')
  await app.answer(`${ordersSn} 刚被其他人修改`, '转为新单据')
  await expect(app.screen).not.toContainText(ordersSn)
  // Turning it into a new document does not store it, so the draft is saved once more.
  await tap(app.screen, '草稿')
  await expect(app.toast).toContainText('保存成功！')
  // Counts the lines per document from the first draft on. The colleague's row comes first, with
  // the one line it was booked with, and the new draft follows with chips and tissue, so neither
  // has overwritten the other.
  const lineCounts = `SELECT remark, (SELECT count(*) FROM documentLines WHERE documentId = documents.id) AS lines
    FROM documents WHERE id >= ? ORDER BY id`
  expect(db.all(lineCounts, id)).toEqual([
    { remark: '同事改的', lines: 1 },
    { remark: '', lines: 2 },
  ])
})

test('changes to a draft that was deleted since come back as a new order', async ({
  app,
  page,
}) => {
  const db = app.shops.web
  const id = bookSale(db, ofClient, owner)
  const ordersSn = db.value<string>('SELECT ordersSn FROM documents WHERE id = ?', id)
  await app.signIn()
  await app.open('eventmenu.saleEdit', { ordersSn })
  await expect(lineOf(app, chips.name)).toBeVisible()
  await scanWithGun(page, tissue.barCode)
  // The change has to be stored on the device before the reload, as it was never sent to the
  // server.
  await expectKept(page, tissue.name)
  db.run('DELETE FROM documents WHERE id = ?', id)

  await page.reload()
  await app.expectState('eventmenu.main')
  // The deleted draft is not opened again by its number. The kept changes are offered when a new
  // sale is started, and are sold from there without a conflict.
  await tap(app.screen, '开销售单')
  await app.answer('检测到有未保存商品数据', '恢复')
  await expect(lineOf(app, tissue.name)).toBeVisible()
  await tap(app.screen, '出售')
  await app.expectState('eventmenu.saleDetail')
})

test('a deleted quotation and a deleted assembly draft are saved anew at once', async ({ app }) => {
  const db = app.shops.web
  const sql = 'SELECT id, priceOrderSn FROM priceOrders WHERE remark = ?'
  // The quotation is found by its remark, and the same remark in the list afterwards shows that
  // its content was carried over into the new one.
  const quotation = db.get<{ id: number; priceOrderSn: string }>(sql, FIXED_QUOTATIONS.plain)
  await app.signIn()
  await app.open('eventmenu.orderQuotationEdit', { priceOrderId: quotation?.id })
  await expect(app.screen).toContainText('总价格：¥103.00')
  db.run('DELETE FROM priceOrders WHERE id = ?', quotation?.id)
  await tap(app.screen, '保存')
  // Unlike in the four editors above, this answer also saves, so the list appears without a second
  // tap.
  await app.answer(`${quotation?.priceOrderSn} 已被删除`, '转为新单据')
  await app.expectState('eventmenu.orderQuotation')
  await expect(app.screen).toContainText(FIXED_QUOTATIONS.plain)

  const draft = db.get<DocumentRow>("SELECT * FROM documents WHERE remark = '等包装盒到货'")
  await app.open('eventmenu.assemblyEdit', { ordersSn: draft?.ordersSn })
  // Waits until the draft is loaded, so that the deletion hits a document that is already open.
  await expect(app.screen).toContainText(`草稿 ${draft?.ordersSn}`)
  db.run('DELETE FROM documents WHERE id = ?', draft?.id)
  await tap(app.screen, '组装')
  await app.answer(`${draft?.ordersSn} 已被删除`, '转为新单据')
  await expect(app.screen).toContainText('已组装')
})
