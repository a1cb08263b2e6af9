/*
 * Steps and checks for journeys that buy from suppliers, working on the screen and, for what was
 * booked, directly on the shop's database.
 */
import { expect } from '@playwright/test'
import type { DocumentRow } from '../../backend/books/types'
import type { App } from './app'
import { choose, tap } from './controls'

export const PURCHASE_SAVE_PATH = '/purchaseOrderSave.ac'

/**
 * The text must match in full, so the amount needs its decimals: "12.50", not "12.5".
 */
export const expectPayable = (app: App, amount: string, verb: '付' | '退' = '付') =>
  expect(app.screen.locator(`[aria-label="应${verb}"]`)).toHaveText(`¥${amount}`)

export async function chooseSupplier(app: App, { supplierName }: { supplierName: string }) {
  await tap(app.screen, '供应商')
  await choose(app, supplierName)
  // Holds the journey until the choice has reached the screen.
  await expect(app.screen).toContainText(supplierName)
}

/** Call it before the journey buys. Its answer lists the purchases and returns made since. */
export function watchPurchases({ shops }: App): () => DocumentRow[] {
  const lastId = shops.web.value<number>('SELECT max(id) FROM documents')
  // The pattern takes in both 'purchase' and 'purchaseReturn'.
  const sql = `SELECT * FROM documentAmounts WHERE kind LIKE 'purchase%' AND id > ? ORDER BY id`
  return () => shops.web.all<DocumentRow>(sql, lastId)
}
