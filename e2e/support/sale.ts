import { expect, type Locator } from '@playwright/test'
import { CLIENTS, LAST_FIXED_GOODS_ID } from '../../backend/books/seed/fixed'
import { type DocumentState, STATE } from '../../backend/books/types'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import type { SampleShop } from '../../backend/frame/area'
import { bookSale, type Priced, seedLine } from '../../backend/sales/seed/bookSale'
import { type AccountName, ACCOUNTS } from '../../backend/session/accounts'
import type { App } from './app'
import { tap } from './controls'
import { scanWithGun } from './devices'

export const SAVE_PATH = '/wholesaleOrdersSave.ac'

export const lineOf = (app: App, name: string | RegExp) => app.screen.getByRole('group', { name })

export const expectDue = (app: App, amount: string) =>
  expect(app.screen.locator('[aria-label="应收"]')).toHaveText(`¥${amount}`)

export async function openNewSale(app: App): Promise<void> {
  await app.screen.getByRole('button', { name: '开销售单' }).click()
  await expectDue(app, '0.00')
}

export async function signInAndOpenSale(app: App, account?: AccountName): Promise<void> {
  await app.signIn(account)
  await openNewSale(app)
}

/** Books two each of that many plain goods, none of them among the fixed ones. Gives its number. */
export function bookLongSale({ shops }: App, lineCount: number, state: DocumentState): string {
  const db = shops.web
  const goods = db.all<Priced>(
    `SELECT id, unitId, tradePrice AS price FROM goods
    WHERE id > ? AND isOnSale AND NOT batchEnable AND NOT serialnoEnable LIMIT ?`,
    LAST_FIXED_GOODS_ID,
    lineCount,
  )
  const sale = { lines: goods.map((one) => seedLine(one, 2)), state }
  const id = bookSale(db, sale, { id: ACCOUNTS.owner.id, time: Date.now() })
  return db.value<string>('SELECT ordersSn FROM documents WHERE id = ?', id) ?? ''
}

export async function openLongDraft(app: App, lineCount: number): Promise<void> {
  await app.open('eventmenu.saleEdit', { ordersSn: bookLongSale(app, lineCount, STATE.draft) })
  await expect(app.screen).toContainText(`共 ${lineCount} 行`, { timeout: 30_000 })
}

export async function enterOnKeypad(app: App, figure: string, confirm = '确定'): Promise<void> {
  await expect(app.window.locator('output')).toBeVisible()
  for (const key of figure) await tap(app.window, key)
  await tap(app.window, confirm)
}

export async function chooseClient(app: App, name: string): Promise<void> {
  await app.screen.getByLabel('客户名称').fill(name)
  await app.screen.getByRole('radio', { name }).click()
}

/** A new sale for the member who has coupons and points, with two boxes of water at her price. */
export async function startMemberSale(app: App): Promise<void> {
  await signInAndOpenSale(app)
  await chooseClient(app, CLIENTS.member.clientName)
  await expect(app.screen).toContainText('积分 3150')
  await scanWithGun(app.page, GOODS.water.box.barCode, GOODS.water.box.barCode)
  await expectDue(app, '81.70')
}

/** Searches the open goods picker, and gives the row of that goods item. */
export async function findInPicker(app: App, name: string): Promise<Locator> {
  await app.window.getByPlaceholder(/^搜索/).fill(name)
  const rows = app.window.getByRole('listitem')
  // A list that is still loading has no other rows either, and may yet show the unsearched page.
  await expect(rows.first()).toContainText(name)
  await expect(rows.filter({ hasNotText: name })).toHaveCount(0)
  return rows.first()
}

export async function addByTap(app: App, ...names: string[]): Promise<void> {
  await tap(app.screen, '添加商品')
  for (const name of names) {
    await (await findInPicker(app, name)).getByRole('button', { name: '增加' }).first().click()
  }
  await tap(app.window, '选好了')
}

export async function expectSold(app: App): Promise<void> {
  await app.expectState('eventmenu.saleDetail')
}

interface BookedSale {
  id: number
  ordersSn: string
  state: number
  clientId: number | null
  needAmount: number
  realAmount: number
}

/** Call it before the journey sells. Its answer lists the sale orders that were made since. */
export function watchSales({ shops }: App, shop: SampleShop = 'web'): () => BookedSale[] {
  const lastId = shops[shop].value<number>('SELECT max(id) FROM documents')
  const sql = `SELECT * FROM documentAmounts WHERE kind = 'sale' AND id > ? ORDER BY id`
  return () => shops[shop].all<BookedSale>(sql, lastId)
}
