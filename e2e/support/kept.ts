import { expect, type Page } from '@playwright/test'

/** What the device keeps where a killed app cannot lose it: open orders and saves, by name. */
export const lastingTexts = (page: Page) =>
  page.evaluate(async () => {
    const name = 'lastingTexts'
    // Opening a database that is not there would make an empty one.
    if (!(await indexedDB.databases()).some((database) => database.name === name)) return {}
    const answered = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result)
        request.onerror = () => reject(new Error(request.error?.message))
      })
    const database = await answered(indexedDB.open(name))
    const rows = await answered<{ name: string; text: string }[]>(
      database.transaction('texts').objectStore('texts').getAll(),
    )
    database.close()
    return Object.fromEntries(rows.map((row) => [row.name, row.text]))
  })

/** All that this app has written to the device, as one text. */
export async function allKept(page: Page): Promise<string> {
  const stores = await page.evaluate(() => JSON.stringify([localStorage, sessionStorage]))
  return stores + JSON.stringify(Object.values(await lastingTexts(page)))
}

export const expectKept = (page: Page, text: string) =>
  expect.poll(() => allKept(page)).toContain(text)
