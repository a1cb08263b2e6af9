/*
 * Checks what a client's statement holds once it has left the app as a PDF, a spreadsheet or a
 * print. The tests sign in as the owner, open a ledger, pick a way out from the statement menu,
 * and read the resulting file or paper back to judge its contents. Templates, export settings and
 * rights are changed on the way, since they decide what is offered and written. One test follows
 * the invitation of a client from the same ledger.
 */
import { readFile } from 'node:fs/promises'
import { CLIENTS } from '../../backend/books/seed/fixed'
import { BUSY_CLIENT, seedLongLedger } from '../../backend/sales/seed/longLedger'
import { ACCOUNTS } from '../../backend/session/accounts'
import { grantOnly } from '../../backend/session/rights'
import { readPdf, readSpreadsheet } from '../../tools/readFiles'
import type { App } from '../support/app'
import { openLedger } from '../support/money'
import { actOutside } from '../support/outside'
import { choosePrinter, takePaper } from '../support/printer'
import { expect, test } from '../support/test'

const { debtor, regular } = CLIENTS

async function choose(app: App, item: string) {
  await app.screen.getByRole('button', { name: '对账单' }).click()
  await app.window.getByText(item).click()
}

/**
 * The exact match is needed because names contain one another: 导出 would otherwise also fit 导出设置.
 */
const tap = (app: App, name: string) =>
  app.window.getByRole('button', { name, exact: true }).click()

async function download(app: App, button: string) {
  // Listens before tapping, since a quick download could start before anyone waits for it.
  const [file] = await Promise.all([app.page.waitForEvent('download'), tap(app, button)])
  return { name: file.suggestedFilename(), bytes: await readFile(await file.path()) }
}

/** Has the picture store answer with a photo of that type for the goods whose name holds `name`. */
async function givePhoto(app: App, name: string, type: 'jpeg' | 'png') {
  const url = `${app.address}/img/store/photo.${type}`
  // A screenshot gives real image bytes of the wanted type, which the exports can embed.
  const body = await app.page.screenshot({ type, clip: { x: 0, y: 0, width: 200, height: 400 } })
  await app.page.route(
    ({ href }) => href.startsWith(url),
    (route) => route.fulfill({ body, contentType: `image/${type}` }),
  )
  const sql =
    'UPDATE goodsMedia SET url = ? WHERE spuId IN (SELECT id FROM spus WHERE instr(name, ?))'
  app.shops.web.run(sql, url, name)
}

test.beforeEach(({ app }) => app.signIn('owner'))

test('a renamed column and the goods’ pictures reach the PDF and the spreadsheet', async ({
  app,
}) => {
  // The oldest phones have none.
  await app.page.evaluate(() => Reflect.deleteProperty(window, 'BigInt'))
  await givePhoto(app, '抽纸', 'jpeg')
  await givePhoto(app, '蜡烛', 'png')
  await openLedger(app, regular)
  await choose(app, '导出对账单')
  await tap(app, '编辑按明细模板')
  await tap(app, '修改名称 商品名称')
  // A leading equals sign could turn the name into a formula in a spreadsheet; the header row
  // below must hold it as plain text.
  await app.dialog.getByRole('textbox').fill('=笤帚')
  await app.answer('修改名称')
  await app.window.getByRole('checkbox', { name: '图片' }).click()
  await tap(app, '保存')
  await expect(app.toast).toHaveText('保存成功')
  await app.window.getByRole('radio', { name: '按明细' }).click()

  const pdf = await download(app, '导出')
  expect(pdf.name).toBe('国华百货批发部-客户对账单.pdf')
  // The limit holds with all six pictures inside, so they can't be embedded at just any size.
  expect(pdf.bytes.length).toBeLessThan(200_000)
  const { text, pictures } = await readPdf(pdf.bytes)
  expect(text).toMatch(/客户：福满多超市[^]*=笤帚[^]*合计 43 432.80[^]*退货明细[^]*合计 -1 -18.90/)
  expect(pictures).toHaveLength(6)

  await choose(app, '导出对账单')
  await tap(app, 'Excel')
  const excel = await download(app, '分享')
  expect(excel.name).toBe('国华百货批发部-客户对账明细表.xlsx')
  await expect(app.page.getByRole('dialog', { name: '分享' })).toContainText(/\.xlsx\s*\d+ KB/)
  const { rows, pictureCells } = await readSpreadsheet(excel.bytes)
  expect(rows).toContainEqual(['日期', '单号', '图片', '=笤帚', '单位', '数量', '单价', '金额'])
  expect(rows).toContainEqual(['合计', null, null, null, null, '-1', null, '-18.90'])
  // The name stands one column to the right of its picture: with 图片 at index 2, column + 1 = 3 is
  // the renamed column. This ties each picture to the goods of its own line.
  expect(pictureCells.map(({ row, column }) => rows[row]?.[column + 1])).toEqual(
    ['蜡烛', '矿泉水', '抽纸', '矿泉水', '蜡烛', '抽纸'].map((name) =>
      expect.stringContaining(name),
    ),
  )

  // The owner edited the template, yet the salesperson's record must hold the new name too.
  const sql = `SELECT count(*) FROM customFields WHERE userId = ? AND instr(record, '=笤帚')`
  expect(app.shops.web.value(sql, ACCOUNTS.salesperson.id)).toBe(1)
})

test('an export whose font is lost ends, and the font is fetched once after that', async ({
  app,
}) => {
  const fonts: string[] = []
  // This event does not fire for failed requests, so the lost font is not counted.
  app.page.on(
    'requestfinished',
    (request) => request.url().endsWith('.woff') && fonts.push(request.url()),
  )
  await openLedger(app, debtor)
  await choose(app, '导出对账单')
  await app.loseNextRequest('.woff')
  await tap(app, '导出')
  await expect(app.toast).toHaveText('字体加载失败，请重试')

  expect((await readPdf((await download(app, '导出')).bytes)).text).toContain(
    '200.00 600.00 0.00 800.00',
  )
  // Taken after the first good export, so that any later fetch shows up as a difference.
  const fetched = fonts.length
  await choose(app, '导出对账单')
  await download(app, '导出')
  expect(fonts).toHaveLength(fetched)
})

test('the export settings decide what is offered, and how amounts are written', async ({ app }) => {
  const flip = (name: string) => app.window.getByRole('switch', { name }).click()
  await openLedger(app, debtor)
  await choose(app, '导出对账单')
  await tap(app, '导出设置')
  // Each click toggles a switch. All four go off here, which can't be saved, and a single one is
  // turned on again below.
  for (const way of ['按单 PDF', '按单 Excel', '按明细 PDF', '按明细 Excel']) await flip(way)
  await tap(app, '保存')
  await expect(app.toast).toHaveText('请至少选择一种导出方式')
  await flip('按单 Excel')
  await flip('金额不显示小数')
  await tap(app, '保存')
  await expect(app.toast).toHaveText('保存成功')

  await tap(app, '导出')
  await expect(app.toast).toHaveText('请选择分享类型')
  await tap(app, 'Excel')
  await expect(app.window.getByRole('radio')).toHaveCount(1)
  const { rows } = await readSpreadsheet((await download(app, '导出')).bytes)
  // Without decimals the total reads 600 and not 600.00.
  expect(rows.at(-1)).toEqual(['合计', null, null, '600', '0', '600', null, null])
})

test('a spreadsheet so long that it is packed in a worker keeps its dragged columns', async ({
  app,
}) => {
  app.shops.web.transaction(() => seedLongLedger(app.shops.web, 800))
  await openLedger(app, BUSY_CLIENT)
  await choose(app, '导出对账单')
  await tap(app, '编辑按单模板')
  const handles = app.window.getByLabel('单据信息').getByRole('img', { name: '拖动排序' })
  // Scrolls past both handles of the drag, so that they are in view when it starts.
  await handles.nth(4).scrollIntoViewIfNeeded()
  await handles.nth(1).dragTo(handles.nth(2), { steps: 10, targetPosition: { x: 24, y: 45 } })
  await expect(app.window.getByLabel('单据信息').getByRole('checkbox').nth(1)).toHaveText('类型')
  await tap(app, '保存')
  await tap(app, 'Excel')
  const { rows } = await readSpreadsheet((await download(app, '导出')).bytes)
  // Dragging the second column below the third has swapped 单号 and 类型. The header at index 7 leaves
  // 809 − 8 = 801 rows, which fits 800 entries and a total.
  expect(rows[7]?.slice(0, 3)).toEqual(['日期', '类型', '单号'])
  expect(rows).toHaveLength(809)
})

test('a PDF of the back end is saved under a safe name, and a refusal is not saved', async ({
  app,
}) => {
  // The name holds a slash and a space, and both must come out as underscores in the file name.
  await openLedger(app, { ...debtor, clientName: '../好 邻居' })
  await choose(app, 'PDF账单（按单）')
  const { name, bytes } = await download(app, '查看PDF账单（按单）')
  expect(name).toMatch(/_好_邻居的客户对账单\(按单\)\.pdf$/)
  expect((await readPdf(bytes)).text).toContain('合计 600.00 0.00 600.00')

  await app.screen.getByRole('tab', { name: '按单收款情况' }).click()
  await choose(app, '单据欠款明细PDF')
  // Takes the rights away while the window is already open, so the tap meets a refusal that the
  // window could not foresee.
  grantOnly(app.shops.web, ACCOUNTS.owner.id, [])
  await tap(app, '分享PDF账单（按单）')
  await expect(app.toast).toHaveText('权限不足，请联系贵公司负责人授权')
})

test('whoever sees a ledger invites its client, but does not authorise the official account', async ({
  app,
}) => {
  grantOnly(app.shops.web, ACCOUNTS.owner.id, ['clientFinanceManView'])
  // Rights and the official account are changed behind the app's back, so it is reloaded to start
  // with the new state.
  const openAfterRestart = async () => {
    await app.page.reload()
    await app.expectState('eventmenu.main')
    await openLedger(app, debtor)
  }
  await openAfterRestart()
  await app.screen.getByRole('button', { name: '邀请关注' }).click()
  await expect(app.window).toContainText('关注')
  await app.pressBack()
  await actOutside(app, 'officialAccount/withdraw')
  await openAfterRestart()
  await app.screen.getByRole('button', { name: '去授权' }).click()
  await expect(app.toast).toHaveText('权限不足，请联系贵公司负责人授权')
})

test('the printed statement holds the whole period, whatever the ledger is filtered by', async ({
  app,
}) => {
  await openLedger(app, debtor)
  await app.screen.getByRole('button', { name: '筛选' }).click()
  await tap(app, '退款')
  await tap(app, '确定')
  await choose(app, '打印对账单')
  // The failed lookup must not stop the print: the paper is taken first, and the message is
  // answered after it.
  await app.loseNextRequest('/getExistPrinterByMac.ac')
  await choosePrinter(app)
  const [paper] = await takePaper(app)
  await app.answer('Mac地址获取失败')
  // The ledger on the screen is narrowed to refunds, of which she has none. The paper still lists
  // both orders, and 200 + 360 + 240 = 800.
  expect(paper).toMatch(
    /客户：好邻居便利店[^]*360.00[^]*240.00[^]*上期欠款 +¥200.00[^]*期末欠款 +¥800.00/,
  )
  await app.expectState('eventmenu.clientDebtDetail')
})

test('a cloud printer prints the statement', async ({ app }) => {
  app.shops.web.insert('cloudPrinters', { deviceId: '88001234', checkCode: '1234', name: '前台' })
  await openLedger(app, debtor)
  await choose(app, '打印对账单')
  await app.screen.getByRole('tab', { name: '云打印' }).click()
  await app.screen.getByRole('button', { name: '启用' }).click()
  await app.screen.getByRole('button', { name: '前台' }).click()
  await app.answer('打印成功')
  // There is no paper to take here, so the job handed to the cloud printer is read from the books.
  expect(
    app.shops.web.value('SELECT cmdContent FROM cloudPrintJobs WHERE orderType = 7'),
  ).toContain('¥800.00')
})
