/*
 * Drives the app as the shop's owner through previewing and printing documents, and holds each
 * result against up to three witnesses: the paper the simulated printer gives out, the messages on
 * screen, and printCounts read straight from the shop's database. A test mostly opens the print
 * list with a job, chooses a printer and takes the paper, in that order. The count means print
 * jobs per document, not sheets, and a failed attempt must leave it alone. It is polled after
 * printing because it may be written later than the paper appears.
 */
import type { PrintJob } from '@/domain/printing/types'
import { fixedOrderSn, type FIXED_ORDERS } from '../../backend/sales/seed/fixedSales'
import type { App } from '../support/app'
import { showToCamera } from '../support/devices'
import { expectPrinted } from '../support/orders'
import { choosePrinter, printerTray, readPaper, takePaper } from '../support/printer'
import { expect, test } from '../support/test'

const snOf = (app: App, name: keyof typeof FIXED_ORDERS) => fixedOrderSn(app.shops.web, name)

/**
 * The sn of a job may be one number or a list of them; the batch test passes three. The default
 * orderType 1 serves the sales orders, and the return test passes 2.
 */
const openList = (app: App, sn: PrintJob['sn'], orderType = 1) =>
  app.open('eventmenu.bluetoothPrintList', { job: { orderType, sn } })

/**
 * Gives undefined where no document has this number, which the batch test relies on for its
 * deleted order.
 */
const printCountOf = (app: App, sn: string) =>
  app.shops.web.value<number>('SELECT printCounts FROM documents WHERE ordersSn = ?', sn)

/**
 * A string name matches any part of a button's label, ignoring case, so a label that also carries
 * a value is still found. Two buttons sharing the text would make the click fail.
 */
const tap = (app: App, name: string) => app.screen.getByRole('button', { name }).click()

async function choose(app: App, field: string, option: string) {
  // The options are looked for in the whole window, as they are not expected within the screen.
  // The exact match keeps '2份' from also hitting a longer label such as '12份'.
  await tap(app, field)
  await app.window.getByRole('radio', { name: option, exact: true }).click()
}

async function openSettings(app: App) {
  await tap(app, '更多')
  await app.window.getByText('打印设置').click()
}

test.beforeEach(({ app }) => app.signIn('owner'))

test('an order is printed with its own sums and counted once; a failed print is not', async ({
  app,
}) => {
  const sn = snOf(app, 'yesterday')
  await openList(app, sn)
  // The loss has to be armed before the printer is chosen, since that choice asks for the print
  // data. It hits one request, so the same choice succeeds the second time.
  await app.loseNextRequest('wholesaleOrdersGetForMobilePrint.ac')
  await choosePrinter(app)
  await expect(app.toast).toHaveText('获取打印数据异常！')
  expect(printCountOf(app, sn)).toBe(0)

  await choosePrinter(app)
  await expect(printerTray(app).getByRole('img', { name: `sn=${sn}` })).toBeVisible()
  const [paper] = await takePaper(app)
  // The pattern [^]* also runs over line breaks, so customer, amount due and amount paid must come
  // in this order with anything between them.
  expect(paper).toMatch(/客户：福满多超市[^]*应收金额 +¥82.80[^]*实收金额 +¥82.80/)
  await app.expectState('eventmenu.main')
  await expect.poll(() => printCountOf(app, sn)).toBe(1)

  await openList(app, sn)
  await expect(app.screen.getByLabel('已配对设备')).toContainText('上次使用')
})

test('a changed template and code show in the preview and on paper, as text', async ({ app }) => {
  const sn = snOf(app, 'yesterday')
  await openList(app, sn)
  await tap(app, '打印预览')
  // Reads the preview before any setting is changed, so that the bar code found later is owed to
  // the checkbox.
  expect(await readPaper(app.window.getByRole('article'))).not.toContain('条码：')
  await app.pressBack()

  await openSettings(app)
  await choose(app, '打印尺寸', '58mm')
  await choose(app, '打印份数', '2份')
  // The tags are there to be printed letter by letter. If the name were inserted as markup, the
  // preview's text would lack them.
  await app.screen.getByLabel('单据名称').fill('<b>国华</b>送货单')
  await app.screen.getByRole('checkbox', { name: '条码' }).click()
  await app.pressBack()
  // Declining to leave keeps the unsaved changes in the form, and the QR codes are then set from
  // the same page.
  await app.answer('是否直接退出', '取消')

  await tap(app, '打印二维码')
  const album = app.screen.getByRole('switch', { name: '商品相册' })
  await album.click()
  await tap(app, '添加二维码')
  // The code added in between has taken the last place, so the second click on the switch meets
  // the limit of three. The album's caption must accordingly be missing from the preview.
  await album.click()
  await app.answer('最多只能设置3个二维码')
  const link = app.screen.getByLabel('内容').last()
  // The address has 20 characters and is padded to 90; the field is expected to keep the first 78.
  await link.fill('https://example.com/'.padEnd(90, 'a'))
  await expect(link).toHaveValue(/^.{78}$/)
  await app.screen.getByLabel('说明', { exact: true }).last().fill('扫码付款')
  await tap(app, '保存')
  await expect(app.toast).toContainText('已为您使用跳转短链接')
  await app.expectState('eventmenu.printSettingDetail')
  // Two saves are needed: the one before returns from the codes to the template, this one stores
  // the template and returns to the print list.
  await tap(app, '保存')
  await app.expectState('eventmenu.bluetoothPrintList')

  await tap(app, '打印预览')
  const preview = await readPaper(app.window.getByRole('article'))
  // The name must open the preview with its tags visible, a rule of exactly 32 hyphens must follow
  // on a line of its own, and the caption of the new code must end the text.
  expect(preview).toMatch(/^<b>国华<\/b>送货单\n[^]*\n-{32}\n[^]*扫码付款$/)
  expect(preview).toContain('条码：')
  expect(preview).not.toContain('扫码查看商品')
  await expect(app.window.getByRole('img', { name: '/share/s?id=' })).toBeVisible()
  await app.pressBack()

  await choosePrinter(app)
  // The printing time differs between preview and paper. The dot stops at the line break, so just
  // the rest of that line is dropped and everything else must be equal.
  const withoutTime = (text: string) => text.replace(/打印时间.*/, '')
  expect((await takePaper(app, 2)).map(withoutTime)).toEqual([preview, preview].map(withoutTime))
  await expect.poll(() => printCountOf(app, sn)).toBe(1)
})

test('two copies of a return, built by the server, are two sheets and one print', async ({
  app,
}) => {
  await app.open('eventmenu.printSetting')
  await tap(app, '销售退货单')
  await choose(app, '打印份数', '2份')
  await tap(app, '保存')
  await app.expectState('eventmenu.printSetting')

  const sn = snOf(app, 'returned')
  await openList(app, sn, 2)
  await app.screen.getByLabel('未配对设备').getByText('模拟便携打印机').click()
  // The wait begins before the printer is chosen and is awaited afterwards; begun later, it could
  // miss the request.
  const asked = app.page.waitForRequest(/getPrinterCommand/)
  await choosePrinter(app, '模拟便携打印机')
  expect((await asked).postDataJSON().printers).toEqual([
    { macAddress: '020000000003', brand: 'Tavrel', commandType: 'JSON' },
  ])
  await expect.poll(() => printCountOf(app, sn)).toBe(1)
  expect((await takePaper(app, 2))[1]).toMatch(/销售退货单[^]*应退金额/)
})

test('several codes that are the same on every order are kept as one picture, and lead somewhere', async ({
  app,
  page,
}) => {
  await app.open('eventmenu.qrCodeSetting', { typeId: 1 })
  await app.screen.getByRole('switch', { name: '电子小票' }).click()
  await tap(app, '保存')
  await app.expectState('eventmenu.main')
  const { imgUrl, text } = await page.evaluate(() => JSON.parse(localStorage.PrintQRCode1))
  expect(text).toHaveLength(2)
  // Asks for the shared picture and for the target of both codes, so a code that leads nowhere
  // fails here.
  for (const address of [imgUrl, ...text]) await expect(await page.request.get(address)).toBeOK()

  await openList(app, snOf(app, 'yesterday'))
  await tap(app, '打印预览')
  await expect(app.window.getByRole('img', { name: '二维码' })).toHaveCount(2)
})

test('a batch passes over the order that fails', async ({ app }) => {
  // The missing order stands in the middle, so the third is printed only if the batch goes on
  // after a failure.
  const orders = [snOf(app, 'firstOnCredit'), 'XS-deleted', snOf(app, 'secondOnCredit')]
  await openList(app, orders)
  await choosePrinter(app)
  await app.answer('总共打印 「3」 条单据记录，成功「2」条，失败「1」条')
  // The failed order yields no paper, so the second sheet belongs to the third order. Its sums
  // must add up: 360.00 of this order and 440.00 from before make 800.00.
  const [, second] = await takePaper(app, 2)
  expect(second).toMatch(
    /\[开单时]\n本单欠款 +¥360.00\n上次欠款 +¥440.00\n\[.+]\n累计欠款 +¥800.00/,
  )
  await expect.poll(() => orders.map((sn) => printCountOf(app, sn))).toEqual([1, undefined, 1])
})

test('a printer is paired and given a note; one that is off says so', async ({ app }) => {
  await openList(app, snOf(app, 'yesterday'))
  await app.screen.getByLabel('未配对设备').getByText('已关机').click()
  await choosePrinter(app, '模拟打印机（已关机）')
  await app.answer('设备连接失败')

  await app.screen.getByRole('listitem').filter({ hasText: '已关机' }).getByText('备注').click()
  await app.dialog.getByRole('textbox').fill('仓库😀')
  await app.dialog.getByRole('button', { name: '确认' }).click()
  // The refused note leaves the dialog open, and the next fill replaces the text in it.
  await expect(app.dialog).toContainText('蓝牙备注不能包含特殊字符')
  await app.dialog.getByRole('textbox').fill('仓库')
  await app.answer('修改蓝牙备注', '确认')
  await app.answer('蓝牙备注修改成功！')
  await expect(app.screen).toContainText('仓库(模拟打印机（已关机）)')
})

test('a cloud printer is added, renamed, printed on, switched off and removed', async ({ app }) => {
  const sn = snOf(app, 'yesterday')
  await openList(app, sn)
  await app.screen.getByRole('tab', { name: '云打印' }).click()
  await tap(app, '新增打印机')
  // The codes fail one check after another: the first is malformed, the second has the right form
  // but a wrong check part, the third is accepted. Each round has to start the scanner again.
  for (const [code, answer] of [
    ['a-b-c', '二维码信息有误'],
    ['88001234-0000', '添加失败！校验码不正确'],
    ['88001234-1234', '添加成功！'],
  ] as const) {
    await app.window.getByRole('button', { name: '扫码新增' }).click()
    await showToCamera(app.page, code)
    await app.answer(answer)
  }

  await tap(app, '改名')
  await app.dialog.getByRole('textbox').fill('仓库云打印')
  await app.answer('修改云打印机名称', '确认')
  await app.answer('云打印机名称修改成功！')
  await tap(app, '仓库云打印')
  await app.answer('打印成功,请等待打印机打印！')
  await expect.poll(() => printCountOf(app, sn)).toBe(1)
  // Matching an array also compares its length, so exactly one such job may exist.
  expect(app.shops.web.all('SELECT * FROM cloudPrintJobs WHERE status = 3')).toMatchObject([
    { printerName: '仓库云打印', cmdContent: expect.stringContaining('¥82.80') },
  ])

  await app.open('eventmenu.saleDetail', { ordersSn: sn })
  await tap(app, '打印')
  await app.answer('打印成功,请等待打印机打印！')
  // The same order was already counted once from the print list, so printing it from its detail
  // page brings it to 2.
  await expectPrinted(app, 2)

  await openList(app, sn)
  await tap(app, '停用')
  await expect(app.screen.getByRole('button', { name: '仓库云打印' })).toBeDisabled()
  await tap(app, '删除')
  await app.answer('确定删除当前打印机？')
  await app.answer('云打印机删除成功！')
  await expect(app.screen).toContainText('暂无绑定打印机')
})
