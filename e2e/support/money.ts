import { expect } from '@playwright/test'
import { askedFor, bookDocument, findDocument, readDocument } from '../../backend/books/documents'
import { clientMoneyDocument } from '../../backend/books/money'
import { CLIENTS, SETTLEMENT_ACCOUNTS } from '../../backend/books/seed/fixed'
import { fixedOrderSn } from '../../backend/sales/seed/fixedSales'
import { ACCOUNTS } from '../../backend/session/accounts'
import type { App } from './app'
import { button, tap } from './controls'

export async function openLedger(app: App, client: { id: number; clientName: string }) {
  await app.open('eventmenu.clientDebtDetail', {
    oppositeSideId: client.id,
    clientName: client.clientName,
  })
}

/** One of the sums above a list. */
export const expectFigure = (app: App, label: string, amount: string) =>
  expect(app.screen.locator('.figure', { hasText: label })).toHaveText(label + amount)

export const moneyField = (app: App, label: string) =>
  app.window.getByRole('textbox', { name: label, exact: true })

/** In the open money window, chooses all the client's open orders, of which there are that many. */
export async function chooseOpenOrders(app: App, count: number): Promise<void> {
  await app.window.getByRole('button', { name: '核销单据' }).click()
  await expect(app.window.getByRole('listitem')).toHaveCount(count)
  await app.window.getByRole('checkbox', { name: '全选' }).click()
  await tap(app.window, /^确定/)
}

/** Opens a choice of the money window, or of another place, and takes an option. */
export async function chooseIn(app: App, field: string, option: string, place = app.window) {
  await place.getByRole('button', { name: field }).click()
  await app.window.getByRole('radio', { name: option }).click()
}

/** The ledger's receipts bear the same name as its main button. */
export const startReceipt = (app: App) => button(app.screen, '收款').last().click()

export async function receive(app: App, amount: string) {
  await startReceipt(app)
  await moneyField(app, '本次收款').fill(amount)
  await tap(app.window, '确认收款')
}

/** What the debtor's two orders still ask for, the older one first. */
export function askedOfDebtor({ shops: { web: db } }: App): number[] {
  const orders = (['firstOnCredit', 'secondOnCredit'] as const).map((name) =>
    readDocument(db, fixedOrderSn(db, name)),
  )
  return orders.map(({ id }) => id).map(askedFor(db, orders))
}

/** A colleague receives what the debtor's older order still asks for. */
export function settleFirstOrder({ shops: { web: db } }: App, amount = 240) {
  const order = findDocument(db, fixedOrderSn(db, 'firstOnCredit'))
  const theirs = clientMoneyDocument({
    kind: 'receipt',
    clientId: CLIENTS.debtor.id,
    accountId: SETTLEMENT_ACCOUNTS.southCash.id,
    amount,
    settlements: [{ orderId: order?.id ?? 0, amount }],
  })
  bookDocument(db, theirs, ACCOUNTS.owner)
}
