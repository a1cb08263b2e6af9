/*
 * Prints labels from orders, goods and templates and reads back what the printer put out. The
 * tests open a page, alter settings or a template, choose a printer, and compare the text from
 * takePaper with the seeded goods and orders. Each runs as the owner, signed in beforehand. The
 * local tap looks in the page and tapInWindow in the window over it, so a step has to use the one
 * its button is in.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { fixedOrderSn } from '../../backend/sales/seed/fixedSales'
import type { App } from '../support/app'
import { scanWithGun, showToCamera } from '../support/devices'
import {
  addCloudPrinter,
  choosePrinter,
  printerTray,
  readPaper,
  takePaper,
} from '../support/printer'
import { expect, test } from '../support/test'

/**
 * Matches the whole name, since 打印 would otherwise also find longer names that contain it.
 */
const tap = (app: App, name: string) =>
  app.screen.getByRole('button', { name, exact: true }).click()
const tapInWindow = (app: App, name: string) => app.window.getByRole('button', { name }).click()

/**
 * Entries are tapped one after another, so a submenu is reached by naming its parent first, as
 * with 其他打印 and then 条码打印.
 */
async function fromMenu(app: App, ...entries: string[]) {
  await tap(app, '更多')
  for (const entry of entries) await app.window.getByText(entry, { exact: true }).click()
}

async function addField(app: App, name: string) {
  await tap(app, '+字段')
  await app.window.getByText(name, { exact: true }).click()
}

test.beforeEach(({ app }) => app.signIn('owner'))

test('the goods of an order get a label for each piece, with the chosen size and fields', async ({
  app,
}) => {
  await app.open('eventmenu.saleDetail', { ordersSn: fixedOrderSn(app.shops.web, 'yesterday') })
  // Neither the kind of template nor the settings can be read at first.
  for (let lost = 0; lost < 2; lost++) await app.loseNextRequest('/getUserConfig.ac')
  await fromMenu(app, '其他打印', '条码打印')
  await tap(app, '设置')
  await tapInWindow(app, '标签类型')
  await app.window.getByRole('radio', { name: '40*50 mm' }).click()
  await app.window.getByRole('textbox', { name: '打印份数' }).fill('')
  await app.window.getByRole('switch', { name: '按库存量打印份数' }).click()
  await app.window.getByRole('checkbox', { name: '货号' }).click()
  await app.loseNextRequest('saveOrUpdateUserConfigNew.ac')
  await tapInWindow(app, '保存')
  await expect(app.toast).toBeVisible()
  // The first save was lost, so the window must have stayed open with its choices for this second
  // one.
  await tapInWindow(app, '保存')

  await tap(app, '全选')
  await expect(app.screen).toContainText('2种，共3张')
  // One of the two goods goes from 1 label to 3, so the total rises from 3 to 5.
  await app.screen.getByRole('button', { name: '1份' }).click()
  await app.dialog.getByRole('textbox').fill('3')
  await app.answer('更改打印份数', '确认')
  await tap(app, '打印')
  await expect(app.screen).toContainText('TSC/LABEL')
  await choosePrinter(app)

  await expect(printerTray(app).getByRole('img', { name: '条码' })).toHaveCount(5)
  // 40 by 50 mm drawn as 160 by 200 means 4 units to the millimetre; another label size would
  // change this box.
  await expect(printerTray(app).locator('svg.label-paper').first()).toHaveAttribute(
    'viewBox',
    '0 0 160 200',
  )
  const labels = await takePaper(app, 5)
  // Five sheets but two different texts: labels of the same goods are alike.
  expect(new Set(labels).size).toBe(2)
  expect(labels.join()).toContain('售价:¥')
  expect(labels.join()).not.toContain('货号')
  // The changed number held for one printing, and the list is back at 3.
  await expect(app.screen).toContainText('2种，共3张')
})

test('the gun searches at once, and its rows do not stay under the tab of orders', async ({
  app,
}) => {
  await app.open('eventmenu.printBarCode')
  await expect(app.screen).toContainText(GOODS.chips.name)
  await scanWithGun(app.page, GOODS.tissue.barCode)
  await expect(app.screen.getByRole('checkbox')).toHaveCount(1)
  await expect(app.screen).toContainText(/柔云 抽纸.*库存 \d+/)
  await app.screen.getByRole('tab', { name: '按单据' }).click()
  // The row found belongs to the search by goods; the tab of orders stays empty until it has a
  // search of its own.
  await expect(app.screen.getByRole('checkbox')).toHaveCount(0)

  await app.screen.getByPlaceholder('单号').fill(fixedOrderSn(app.shops.web, 'yesterday'))
  // The scan works together with the number typed above: the row shows 数量, the pieces in that
  // order, where the goods tab showed 库存.
  await scanWithGun(app.page, GOODS.tissue.barCode)
  await expect(app.screen).toContainText(/柔云 抽纸.*数量 2/)
})

test('a system template is copied in the print app, changed, used and printed both ways', async ({
  app,
}) => {
  await app.open('eventmenu.printBarCode', { goodsSn: GOODS.tissue.goodsSn })
  await tap(app, '设置')
  await tapInWindow(app, '自定义模板')
  await app.screen.getByRole('tab', { name: '自定义模板' }).click()
  await app.screen.getByText('标准价签').click()
  await tapInWindow(app, '编辑')
  await expect(app.toast).toHaveText('系统模板不支持编辑！')
  await tapInWindow(app, '复制')

  await app.screen.getByLabel('模板名称').fill('我的价签')
  await expect(app.page).toHaveURL(/#\/print\/addCustomTemplate$/)
  await tap(app, '货号:<货号>')
  // The tags must be printed as typed and not taken for markup, so both printings below are
  // compared with them literally.
  await app.screen.getByLabel('请输入前缀').fill('<b>编号</b>')
  await app.page.goBack()
  await app.answer('模板信息还未保存', '取消')
  // Saved twice in a row, yet the lookup by name below needs a single match, so only one template
  // may come of it.
  await app.screen.getByRole('button', { name: '保存' }).dblclick()

  await app.expectState('eventmenu.printCustomLabel')
  await app.screen.getByText('我的价签').click()
  await tapInWindow(app, '使用该模板')
  await expect(app.screen.getByRole('listitem').filter({ hasText: '我的价签' })).toContainText(
    '使用中',
  )
  await app.pressBack()

  await expect(app.screen).toContainText('我的价签')
  await app.screen.getByRole('searchbox').fill('没有这种商品')
  await tap(app, '搜索')
  await expect(app.screen).toContainText('没有找到商品')
  await app.screen.getByRole('searchbox').fill('抽纸')
  await tap(app, '筛选')
  await app.window.getByRole('switch', { name: '不显示无库存商品' }).click()
  await tapInWindow(app, '确定')
  await app.screen.getByRole('checkbox').first().click()
  await tap(app, '打印')
  await choosePrinter(app)
  expect(await takePaper(app)).toEqual([
    expect.stringContaining(`<b>编号</b>${GOODS.tissue.goodsSn}`),
  ])

  // Added only now, so the first printing used the other printer and this one sends the same
  // ticked row to the cloud.
  addCloudPrinter(app, 203)
  await tap(app, '打印')
  await app.screen.getByRole('tab', { name: '云打印' }).click()
  await app.screen.getByText('仓库云打印').click()
  await app.answer('打印成功')
  await app.page.goto(new URL('/outside', app.address).href)
  await expect(app.page.getByLabel('云打印机', { exact: true })).toContainText(
    `<b>编号</b>${GOODS.tissue.goodsSn}`,
  )
})

test('whoever uses the basic template uses it with what she has just ticked', async ({ app }) => {
  await app.open('eventmenu.printCustomLabel')
  const unit = app.screen.getByRole('checkbox', { name: '单位' })
  await app.screen.getByRole('tab', { name: '自定义模板' }).click()
  await app.screen.getByText('货架签').click()
  await tapInWindow(app, '使用该模板')
  await expect(app.screen.getByRole('listitem').last()).toContainText('使用中')
  await app.screen.getByRole('tab', { name: '基础模板' }).click()
  await unit.click()
  await app.screen.getByRole('tab', { name: '自定义模板' }).click()
  await app.screen.getByRole('tab', { name: '基础模板' }).click()
  // The tick has outlived the change of tabs but is not saved, so leaving must ask.
  await app.pressBack()
  await app.answer('修改的内容还未保存', '继续编辑')
  await tap(app, '使用该模板')
  await expect(app.toast).toHaveText('保存成功！')
  await app.settle()
  await expect(unit).toBeChecked()
  await app.pressBack()
  await app.expectState('eventmenu.main')
})

test('a dragged barcode keeps its turn, and the template its list of fields', async ({ app }) => {
  // Reads the content anew at each call, so the second reading shows what the save has written.
  // Rows whose cid is null or 0 are left out.
  const stored = () =>
    JSON.parse(app.shops.web.value<string>(`SELECT jsonContent FROM labelTemplates WHERE cid`)!)
  const before = stored()
  await app.open('eventmenu.printCustomLabel')
  await app.screen.getByRole('tab', { name: '自定义模板' }).click()
  await app.screen.getByText('货架签').click()
  await tapInWindow(app, '编辑')
  await app.screen.getByLabel('模板名称').fill('新货架签')
  // The editor shows a millimetre as 5.44 pixels here, and an element stops at the edge.
  const bars = (await app.screen.getByRole('button', { name: '条形码' }).boundingBox())!
  // From here the pointer goes 27 pixels left, about 5 mm, and 30 up, about 5.5 mm; the upward
  // part ends at the edge, hence the y of 0 below.
  await app.page.mouse.move(bars.x + 20, bars.y + 60)
  await app.page.mouse.down()
  await app.page.mouse.move(bars.x + 20 - 27, bars.y + 30, { steps: 3 })
  await app.page.mouse.up()
  // Only the fourth element may differ, and only in its place: comparing the whole content also
  // catches a changed order or a lost field.
  Object.assign(before.content[3], { x: 53, y: 0 })
  await tap(app, '保存')
  await expect(app.screen.getByRole('listitem').last()).toContainText('新货架签')
  expect(stored()).toEqual(before)
})

test("the print app's address shows nothing by itself", async ({ app }) => {
  // Sets the address by hand, without the steps in the app that lead to the editor.
  await app.page.evaluate(() => (location.hash = '/print/addCustomTemplate'))
  await expect(app.page).not.toHaveURL(/print/)
  await app.expectState('eventmenu.main')
  await expect(app.page.getByText('模板名称')).toHaveCount(0)
})

test('a package label is designed, chosen and printed twice', async ({ app }) => {
  const ordersSn = fixedOrderSn(app.shops.web, 'yesterday')
  await app.open('eventmenu.saleDetail', { ordersSn })
  await fromMenu(app, '其他打印', '贴包单打印')
  await app.expectState('eventmenu.bluetoothPrintList')
  await fromMenu(app, '打印设置')
  await tap(app, '去选择模板')
  await tap(app, '新增模板')
  await tap(app, '+文字')
  await expect(app.toast).toHaveText('请输入纸张大小！')

  await app.screen.getByLabel('宽度 mm').fill('60')
  await app.screen.getByLabel('高度 mm').fill('500')
  await app.screen.getByLabel('模板名称').fill('大包裹')
  // 500 is more than the page allows and is brought down to 180.
  await expect(app.screen.getByLabel('高度 mm')).toHaveValue('180')
  await addField(app, '客户')
  for (const picture of ['店铺Logo', '单号条码', '扫码添加二维码']) {
    await tap(app, '+图片')
    await app.window.getByText(picture).click()
  }
  // 20 characters and 160 more make a link of 180, which has to come through camera, template and
  // print unaltered.
  const link = `https://example.com/${'long'.repeat(40)}`
  await showToCamera(app.page, link)
  await expect(app.screen.getByRole('img', { name: link })).toBeVisible()
  await tap(app, '保存')

  await app.screen.getByText('大包裹').click()
  await app.screen.getByLabel('打印份数').fill('12')
  await tap(app, '保存')
  // Saving runs on after the tap, so the row is awaited before the number of copies is changed
  // again.
  await expect
    .poll(() => app.shops.web.value('SELECT 1 FROM printTemplates WHERE orderType > 99'))
    .toBe(1)
  await expect(app.screen.getByRole('button', { name: '保存' })).toBeEnabled()
  await app.screen.getByLabel('打印份数').fill('')
  await app.pressBack()
  await expect(app.screen.getByText(/^贴包单 /)).toHaveText(`贴包单 ${ordersSn}`)
  await fromMenu(app, '打印设置')
  // Left by going back, without 保存: the 2 must hold for this printing in place of the 12 saved
  // earlier.
  await app.screen.getByLabel('打印份数').fill('2')
  await app.pressBack()
  await choosePrinter(app)
  await expect(printerTray(app).getByRole('img', { name: `条码 ${ordersSn}` })).toHaveCount(2)
  await expect(printerTray(app).getByRole('img', { name: link })).toHaveCount(2)
  expect((await takePaper(app, 2))[1]).toContain('客户:福满多超市')
})

test("the shop's goods get QR-code labels with the fields that are ticked", async ({ app }) => {
  const labelArray = [{ goodsSn: GOODS.tissue.goodsSn, skuMinTradePrice: 1, skuMaxTradePrice: 2 }]
  await app.open('eventmenu.bluetoothPrintList', { job: { orderType: 203, sn: '', labelArray } })
  await fromMenu(app, '打印设置')
  await app.window.getByLabel('打印份数').fill('2')
  await app.window.getByRole('checkbox', { name: '名称' }).click()
  await tapInWindow(app, '确认')
  await choosePrinter(app)
  // The whole text is compared, so the name must be gone after the tap on its box, and the two
  // prices must appear as a range.
  expect((await takePaper(app, 2))[0]).toBe(`${GOODS.tissue.goodsSn}\n¥1.00~¥2.00\n`)
})

test('transfers and store documents have a preview of their template', async ({ app }) => {
  await app.open('eventmenu.printSetting')
  for (const [kind, text] of [
    ['库存调拨单', '调入仓库'],
    ['入库单', '入库数'],
    ['出库单', '出库数'],
  ] as const) {
    await app.screen.getByRole('button', { name: new RegExp(`^${kind}`) }).click()
    await tap(app, '效果预览')
    expect(await readPaper(app.window.getByRole('article'))).toContain(text)
    // The first step back closes the preview and the second leaves the template, so that the next
    // kind can be found in the list.
    await app.pressBack()
    await app.pressBack()
  }
})
