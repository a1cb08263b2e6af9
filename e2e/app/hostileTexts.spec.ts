/*
 * Fills the shop's database with text that would act as markup, script, formula or printer
 * command, then visits screens, prints and exports to see that it stays plain text. The spoiling
 * happens before each sign-in, so whatever the page loads already carries it. Visits share one
 * page: the test moves from state to state, waits for requests to end and then inspects the
 * document. Each group of visits also has to show the text often enough to mean something.
 */
import { readFile } from 'node:fs/promises'
import type { Page, Request } from '@playwright/test'
import { CLIENTS } from '../../backend/books/seed/fixed'
import type { Database } from '../../backend/frame/database'
import { readSpreadsheet } from '../../tools/readFiles'
import type { App } from '../support/app'
import { tap } from '../support/controls'
import { openLedger } from '../support/money'
import { choosePrinter, takePaper } from '../support/printer'
import { expect, test } from '../support/test'
import { sampleVisits } from '../support/visits'

/** A formula, a link and a picture that run code, and a printer's command to reset itself. */
const HOSTILE = '=1+1<a href="javascript:attack()"><img src="data:," onerror="attack()"></a>\u001b@'

/**
 * These elements exist only if the text was read as markup; shown as text it creates none. The i
 * ignores case in the address.
 */
const HARMFUL = '[onerror], [href^="javascript:" i], [src^="javascript:" i]'

/** What people write is Chinese here, which codes, keys and addresses are not. */
const isWritten = (value: unknown): value is string =>
  typeof value === 'string' && /\p{Script=Han}/u.test(value)

/**
 * Plain text gets the prefix in front. Text that starts like JSON must be valid JSON, and only its
 * Chinese values are changed: {"name":"茶","id":"a1"} keeps its keys and a1, while 茶 gets the
 * prefix, so the app can still parse it.
 */
function spoil(text: string): string {
  if (!/^[[{]/.test(text)) return HOSTILE + text
  const inside = (_key: string, value: unknown) => (isWritten(value) ? HOSTILE + value : value)
  return JSON.stringify(JSON.parse(text), inside)
}

/** Puts the hostile text before every text that somebody has written, in every table. */
function spoilTexts(db: Database): void {
  const tables = db.all<{ name: string }>(
    "SELECT name FROM sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite_%'",
  )
  for (const { name: table } of tables) {
    for (const { name } of db.all<{ name: string }>(`PRAGMA table_info(${table})`)) {
      // Table and column names cannot be bound as parameters, so they are written into the
      // statement, straight from the schema. Numbers, nulls and blobs are passed over by typeof.
      const rows = db.all<{ row: number; text: unknown }>(
        `SELECT rowid AS row, ${name} AS text FROM ${table} WHERE typeof(${name}) = 'text'`,
      )
      for (const { row, text } of rows) {
        const update = `UPDATE ${table} SET ${name} = ? WHERE rowid = ?`
        if (isWritten(text)) db.run(update, spoil(text), row)
      }
    }
  }
}

/** Waits until all that the page has asked for has come. Its stream of pushes never ends. */
function watchRequests(page: Page) {
  const waiting = new Set<Request>()
  page.on('request', (request) => request.resourceType() !== 'eventsource' && waiting.add(request))
  // Failed requests have to be taken out too, or one of them would keep the set from ever becoming
  // empty.
  for (const end of ['requestfinished', 'requestfailed'] as const)
    page.on(end as 'requestfinished', (request) => waiting.delete(request))
  return () => expect.poll(() => waiting.size, { intervals: [20, 50] }).toBe(0)
}

/** The details that show most of what people write. */
const DETAILS = [
  'eventmenu.goodScanMain',
  'eventmenu.clientDetail',
  'eventmenu.newClientDetail',
  'eventmenu.clientDebtDetail',
  'eventmenu.supplierDetail',
  'eventmenu.saleDetail',
  'eventmenu.saleReturnDetail',
  'eventmenu.orderQuotationDetail',
  'eventmenu.purchaseDetail',
  'eventmenu.storeTransferDetail',
  'eventmenu.storeDetail',
  'eventmenu.brdOrderEdit',
  'eventmenu.brdReturnOrderEdit',
  'eventmenu.eshopOrderEdit',
  'eventmenu.brdCouponDetail',
  'eventmenu.couponPoster',
  'eventmenu.salePeopleDetail',
  'eventmenu.memberEdit',
  'eventmenu.comStoreDetailEdit',
] as const

async function expectHarmless(app: App, states: [state: string, params: object][]) {
  const requestsEnd = watchRequests(app.page)
  let texts = 0
  for (const [state, params] of states) {
    await app.page.evaluate(([to, given]) => window.corvio.go(to, given), [state, params] as const)
    await requestsEnd()
    const shown = app.page.locator('.screen--shown')
    // A skeleton marks a screen still being filled; checking it then would find nothing and pass
    // for the wrong reason.
    await expect(shown.locator('.skeleton')).toHaveCount(0)
    // A soft check lets the run go on, so one run names every screen that fails.
    expect.soft(await app.page.locator(HARMFUL).count(), state).toBe(0)
    if ((await shown.innerText()).includes('=1+1<a')) texts++
  }
  // A shop that shows none of them would prove nothing.
  expect(texts).toBeGreaterThan(states.length / 8)
}

test.beforeEach(async ({ app }) => {
  spoilTexts(app.shops.web)
  await app.signIn()
})

for (const quarter of [0, 1, 2, 3]) {
  test(`texts that would do harm are only shown, part ${quarter + 1}`, async ({ app }) => {
    test.slow()
    const states = await app.page.evaluate(() => window.corvio.linkableScreens())
    // The place is counted in the whole list before filtering, so each screen falls into exactly
    // one part: place 6 gives 6 % 4 = 2, which is part 3.
    const lists = states.filter(
      (name, place) => name.startsWith('eventmenu.') && place % 4 === quarter,
    )
    await expectHarmless(
      app,
      lists.map((name) => [name, {}]),
    )
  })
}

test('details and papers take them as texts too', async ({ app }) => {
  const db = app.shops.web
  const visits = sampleVisits(app)
  await expectHarmless(
    app,
    DETAILS.map((name) => [name, JSON.parse(spoil(JSON.stringify(visits[name])))]),
  )
  const sn = db.value<string>("SELECT ordersSn FROM documents WHERE kind = 'sale' ORDER BY id DESC")
  await app.open('eventmenu.bluetoothPrintList', { job: { orderType: 1, sn: sn ?? '' } })
  await choosePrinter(app)
  const [paper] = await takePaper(app)
  expect(paper).toContain('=1+1<a')
  // The pattern finds any control character except a line break. The escape in front of the @
  // would match, so it must be gone while the visible text is still printed.
  expect(paper).not.toMatch(/[^\n\P{Cc}]/u)
})

test('exported files hold no formula, and a message opens no script', async ({ app }) => {
  const tapIn = (name: string) =>
    app.window.getByRole('button', { name, exact: true }).click({ timeout: 30_000 })
  async function exported(format: string, button: string) {
    await tap(app.screen, '对账单')
    await app.window.getByText('导出对账单').click()
    await tapIn(format)
    // The download is awaited together with the tap, as it may begin before the tap returns.
    const [file] = await Promise.all([app.page.waitForEvent('download'), tapIn(button)])
    return readFile(await file.path())
  }
  await openLedger(app, CLIENTS.regular)
  const { rows, sheetXml } = await readSpreadsheet(await exported('Excel', '分享'))
  // The text must be present as a cell's value, while the sheet holds no f element, which is where
  // a spreadsheet keeps a formula.
  expect(rows.flat().filter((cell) => String(cell).startsWith('=1+1<a'))).not.toEqual([])
  expect(sheetXml).not.toContain('<f')

  app.shops.web.run("UPDATE messages SET msgUrl = 'javascript:attack()'")
  await app.open('eventmenu.accountMessage', { msgTypeId: 2, msgTypeName: HOSTILE })
  await app.screen.getByRole('listitem').first().getByRole('button').first().click()
  await expect(app.toast).toHaveText('无法打开这个链接')
})
