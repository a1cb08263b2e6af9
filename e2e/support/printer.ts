import { expect, type Locator } from '@playwright/test'
import { ACCOUNTS } from '../../backend/session/accounts'
import type { App } from './app'

/** Taps a paired printer on the printer list. */
export async function choosePrinter(app: App, name = '模拟打印机'): Promise<void> {
  await app.expectState('eventmenu.bluetoothPrintList')
  await app.screen.getByLabel('已配对设备').getByText(name, { exact: true }).click()
}

/** The text of a paper, line by line. */
export async function readPaper(paper: Locator): Promise<string> {
  await expect(paper).toBeVisible()
  return (await paper.locator('text').allTextContents()).join('\n')
}

export const printerTray = (app: App) => app.page.getByRole('dialog', { name: '模拟打印机' })

/** Takes what the drawn printer has put out, and gives the text of each sheet. */
export async function takePaper(app: App, count = 1): Promise<string[]> {
  const sheets = printerTray(app).getByRole('article')
  await expect(sheets).toHaveCount(count)
  const texts = await Promise.all((await sheets.all()).map(readPaper))
  await printerTray(app).getByRole('button', { name: '取走小票' }).click()
  return texts
}

/** Gives the shop a cloud printer, which the owner has enabled for these order types. */
export function addCloudPrinter({ shops }: App, ...orderTypes: number[]): void {
  shops.web.run(`INSERT INTO cloudPrinters VALUES ('1234', '1234', '仓库云打印')`)
  const enable = `INSERT INTO cloudPrinterStatuses VALUES (?, '1234', ?, 1)`
  for (const orderType of orderTypes) shops.web.run(enable, ACCOUNTS.owner.id, orderType)
}
