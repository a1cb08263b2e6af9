import { expect } from '@playwright/test'
import { type FIXED_ORDERS, fixedOrderSn } from '../../backend/sales/seed/fixedSales'
import type { App } from './app'
import { tap } from './controls'

export async function openOrderList(app: App): Promise<void> {
  await app.screen.getByRole('button', { name: '销售历史' }).click()
  await app.expectState('eventmenu.saleList')
  await expect(app.screen.getByRole('listitem').first()).toBeVisible()
}

/** Opens the detail of one of the shop's fixed sale orders, and gives its number. */
export async function openFixedOrder(app: App, name: keyof typeof FIXED_ORDERS): Promise<string> {
  const ordersSn = fixedOrderSn(app.shops.web, name)
  await app.open('eventmenu.saleDetail', { ordersSn })
  await expect(app.screen).toContainText(ordersSn)
  return ordersSn
}

/** An item may open others, as "复制单据" does. */
export async function chooseFromMenu(app: App, ...items: string[]): Promise<void> {
  await tap(app.screen, '更多')
  for (const item of items) await app.window.getByText(item, { exact: true }).click()
}

export const orderHead = (app: App) => app.screen.getByRole('region', { name: '单据状态' })

export const expectPrinted = (app: App, times: number) =>
  expect(app.screen).toContainText(`打印次数${times} 次`)
