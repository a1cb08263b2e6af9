/*
 * Suppliers are followed through the app's pages: adding, importing, editing and deleting them,
 * paying them, taking refunds, exporting their debts and linking them to registered companies.
 * Each test starts signed in and works on seeded suppliers, of whom one is owed ¥200.00. Results
 * are read from the screen, from the books or from the downloaded spreadsheet. Refusals, lost
 * answers and waits for a download or response are prepared before the tap that sets them off.
 */
import { readFile } from 'node:fs/promises'
import { accountBalance } from '../../backend/books/money'
import { SETTLEMENT_ACCOUNTS } from '../../backend/books/seed/fixed'
import { readSupplier } from '../../backend/books/suppliers'
import { OTHER_COMPANY } from '../../backend/suppliers/chain'
import { SUPPLIERS } from '../../backend/suppliers/seed'
import { readSpreadsheet } from '../../tools/readFiles'
import type { App } from '../support/app'
import { button, choose, field, tap } from '../support/controls'
import { choosePictures } from '../support/devices'
import { expectFigure } from '../support/money'
import { typePictureCode } from '../support/pictureCode'
import { expect, test } from '../support/test'

const { creditor, plain } = SUPPLIERS
const rows = (app: App) => app.screen.getByRole('listitem')
const rowOf = (app: App, text: string) => rows(app).filter({ hasText: text })

/** The back end says no to the next question for this. */
const refuseNext = (app: App, path: string) =>
  app.page.route(`**/${path}.ac*`, (route) => route.fulfill({ json: { statusCode: 0 } }), {
    times: 1,
  })

test.beforeEach(({ app }) => app.signIn())

test('a supplier is added from the picker, once, and keeps the sign of his opening debt', async ({
  app,
}) => {
  await app.open('eventmenu.supplierAcc')
  await tap(app.screen, '期初欠款')
  // The name goes along before it has been searched for.
  await app.window.getByRole('searchbox').fill('新味糖果厂')
  await button(app.window, '新增').first().click()
  await expect(field(app.screen, '名称')).toHaveValue('新味糖果厂')
  await field(app.screen, '默认折扣').fill('0')
  // The answer to the save is lost after the form was filled. The query at the end expects one
  // row, so a supplier stored twice by a repeated save would fail it.
  await app.loseNextAnswer('/supplierBaseInfoSave.ac')
  await tap(app.screen, '保存')

  await expect(app.window).toContainText('新味糖果厂')
  // A negative debt is money paid in advance: the list shows it without the minus as 预付余额, while
  // the books keep -35.5. The discount of 0 must likewise be stored as 0 and not be taken for an
  // empty field.
  await field(app.window, '期初欠款').fill('-35.5')
  await tap(app.window, '保存')
  await expect(rowOf(app, '新味糖果厂')).toContainText('¥35.50预付余额')
  const sql = `SELECT discount, balance FROM supplierBooks WHERE supplierName = '新味糖果厂'`
  expect(app.shops.web.all(sql)).toEqual([{ discount: 0, balance: -35.5 }])
})

test('a payment with a picture is booked once and corrected, and a refund follows', async ({
  app,
}) => {
  // A function and not a value, because the balance is read again after the payment, its
  // correction and the refund.
  const cash = () => accountBalance(app.shops.web, SETTLEMENT_ACCOUNTS.cash.id)
  const before = cash()
  await tap(app.screen, /供应商管理/)
  // An account that could not be suggested is no choice that she has made.
  await refuseNext(app, 'allAccount')
  await tap(rowOf(app, creditor.supplierName), '付款')
  await expect(button(app.window, /^账目类型/)).toContainText('采购支出')
  await expect(button(app.window, /^结算账户/)).not.toContainText('现金')
  // Closing and reopening the window asks for the accounts again, and this time cash is suggested.
  await app.pressBack()
  // Now the question for the balance is refused instead, and the window must still show the
  // ¥200.00 owed.
  await refuseNext(app, 'banlanceSupplierGet')
  await tap(rowOf(app, creditor.supplierName), '付款')
  await expect(button(app.window, /^结算账户/)).toContainText('现金')
  await expect(app.window.getByRole('group', { name: '欠供应商款' }).first()).toContainText(
    '¥200.00',
  )
  await expect(button(app.window, /^账目类型/)).toContainText('采购支出')
  await field(app.window, '本次付款').fill('150')
  await field(app.window, '优惠金额').fill('9')
  await tap(app.window, /^图片/)
  await tap(app.screen, /添加图片/)
  await choosePictures(app.page, () => tap(app.window, '从相册中选择'))
  await expect(app.screen.locator('img')).toHaveCount(1)
  await app.pressBack()
  await app.loseNextAnswer('/pay.ac')
  await tap(app.window, '确认付款')
  // Payment and discount both reduce the debt: 200 - 150 - 9 = 41. A second booking after the lost
  // answer would take off another 159.
  await expect(rowOf(app, creditor.supplierName)).toContainText('¥41.00')

  await tap(app.screen, creditor.supplierName)
  await tap(app.screen, '对账明细')
  // The discount is not money paid, so the statement names 150 and not 159.
  await expectFigure(app, '本期实付', '¥150.00')
  await rowOf(app, 'FK').click()
  await expect(app.screen).toContainText('1张')
  // The correction replaces the old amount and keeps the discount: 200 - 120 - 9 = 71.
  await field(app.screen, '本次付款').fill('120')
  await tap(app.screen, '更新付款单')
  await expect(app.toast).toHaveText('更新付款单成功')
  await app.pressBack()
  await expect(app.screen.getByRole('group', { name: '欠供应商款' })).toContainText('¥71.00')

  // Its picture outlives a correction that never saw it.
  await refuseNext(app, 'accountRecordSupplierImageGet')
  await rowOf(app, 'FK').click()
  await field(app.screen, '备注').fill('九月水款')
  await tap(app.screen, '更新付款单')
  await expect(app.screen).toContainText('1张')
  await app.pressBack()

  await button(app.screen, '付款').last().click()
  await tap(app.window, '改为退款')
  await app.answer('切换后填写的金额为【供应商退款】', '切换')
  await field(app.window, '供应商退款').fill('20')
  await tap(app.window, '确认退款')
  await expect(app.toast).toHaveText('付款成功！')
  await expect(app.screen.getByRole('group', { name: '欠供应商款' })).toContainText('¥91.00')
  // Cash has lost the corrected 120 and regained the refund of 20, so 100 is missing; the debt
  // rises from 71 to 91 by the same refund. The comparison allows for rounding in the decimals.
  expect(cash()).toBeCloseTo(before - 100, 2)
  await button(app.screen, '付款').last().click()
  // The window opens as a refund again, but the amount of the last one must not be left in it.
  await expect(field(app.window, '供应商退款')).toHaveValue('')
})

test('the debts that were found are exported with the chosen columns', async ({ app }) => {
  await tap(app.screen, /供应商对账/)
  await app.screen.getByRole('searchbox').fill(creditor.cellphone)
  await expectFigure(app, '欠 1 家供应商', '¥200.00')
  await tap(app.screen, '导出')
  await app.window.getByRole('checkbox', { name: '期初应付余额' }).click()
  // The wait for the download has to begin together with the tap; started afterwards, it could
  // miss the event.
  const [file] = await Promise.all([app.page.waitForEvent('download'), tap(app.window, /^确定/)])

  const sheet = await readSpreadsheet(await readFile(await file.path()))
  // Empty cells are dropped before comparing, which is why the row of totals has three entries
  // under five columns.
  expect(sheet.rows.map((row) => row.filter(Boolean))).toEqual([
    ['供应商名称', '负责人', '手机', '期初应付余额', '应付余额'],
    [creditor.supplierName, creditor.handler, creditor.cellphone, '200.00', '200.00'],
    ['合计', '200.00', '200.00'],
    ['总应付余额：200.00'],
    ['供应商数：1'],
    ['应付供应商数：1'],
  ])
})

test('of more than a thousand debts the chosen part is exported, with the sums of all', async ({
  app,
}) => {
  // Counts from 1 to 1002 and adds a supplier for each number, two more than the first part of the
  // export can hold.
  app.shops.web.run(`
    WITH RECURSIVE numbers (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < 1002)
    INSERT INTO suppliers (supplierName, createTime) SELECT '摊位' || n, 0 FROM numbers`)
  await app.open('eventmenu.supplierAcc')
  await app.screen.getByRole('searchbox').fill('摊位')
  // The export must wait for the search: while the creditor is still listed, the old result is on
  // the screen.
  await expect(rowOf(app, creditor.supplierName)).toHaveCount(0)
  await tap(app.screen, '导出')
  await tap(app.window, /^确定/)
  const [file] = await Promise.all([
    app.page.waitForEvent('download'),
    choose(app, '第1001-1002条'),
  ])

  const sheet = await readSpreadsheet(await readFile(await file.path()))
  // The second part holds the last two names, in falling order, whereas the count below them
  // covers all 1002. Other cells are filtered out, and String guards the test against cells that
  // are not text.
  expect(sheet.rows.flat().filter((cell) => /^摊位|^供应商数/.test(String(cell)))).toEqual([
    '摊位2',
    '摊位1',
    '供应商数：1002',
  ])
})

test('an unknown number is recommended the app, a registered one is linked', async ({ app }) => {
  await app.open('eventmenu.supplierDetail', { id: plain.id })
  await tap(app.screen, '绑定')
  await expect(field(app.window, '手机')).toHaveValue(plain.cellphone)
  await typePictureCode(app.page)
  await tap(app.window, '绑定')
  // Not awaited here, since the request is made while the message below is being answered.
  const shortening = app.page.waitForResponse(/\/shorten\?longUrl=/)
  await app.answer('供应商尚未注册')
  // The request for a short link must go out without the session's header.
  expect((await shortening).request().headers()).not.toHaveProperty('zelsessionsid')
  expect(await (await shortening).json()).toMatchObject({ statusCode: 1 })
  // A picture code serves for one attempt: it is emptied after the failure and typed again for the
  // next number.
  await expect(field(app.window, '图片验证码')).toHaveValue('')

  await field(app.window, '手机').fill(OTHER_COMPANY.cellphone)
  await typePictureCode(app.page)
  await tap(app.window, '绑定')
  await expect(app.screen).toContainText(OTHER_COMPANY.companyName)
  await tap(app.screen, '解绑')
  await app.answer('解除', '解绑')
  await expect(app.screen).toContainText('未绑定供应商的Tavrel帐号')
})

test('a contact becomes a supplier, who is edited and deleted unless he has dealings', async ({
  app,
}) => {
  await app.open('eventmenu.supplierList')
  await tap(app.screen, '更多')
  await app.page.getByText('通讯录导入').click()
  await app.screen.getByRole('checkbox', { name: '高志强' }).click()
  await tap(app.screen, /^导入/)
  await app.answer('导入 1 个联系人', '确认导入')
  await app.answer('成功导入 1 名联系人', '确认')

  await tap(app.screen, '高志强')
  await tap(app.screen, /^期初欠款.*—/)
  // No opening debt was ever entered, so the field is empty and does not offer a 0.
  await expect(field(app.window, '期初欠款')).toHaveValue('')
  await app.pressBack()
  await tap(app.screen, '编辑')
  // Takes the name of another supplier, which the save must refuse. The contact is then deleted
  // from the same page, with the refused name still in the form.
  await field(app.screen, '名称').fill(plain.supplierName)
  await tap(app.screen, '保存')
  await expect(app.toast).toHaveText('供应商名称已存在')
  await tap(app.screen, '删除')
  await app.answer('您确认要删除该供应商?', '确认')
  await app.answer('删除成功')
  await app.expectState('eventmenu.supplierList')
  await expect(rowOf(app, '高志强')).toHaveCount(0)

  await tap(app.screen, creditor.supplierName)
  await tap(app.screen, /^期初欠款/)
  await field(app.window, '期初欠款').fill('0')
  await tap(app.window, '保存')
  await expect(app.toast).toHaveText('编辑成功')
  // The balance falls from 200 to 0 with the opening debt. The deletion below is refused even so,
  // because past dealings count and not what is still owed.
  expect(readSupplier(app.shops.web, creditor.id).balance).toBe(0)
  await tap(app.screen, '编辑')
  await tap(app.screen, '删除')
  await app.answer('您确认要删除该供应商?', '确认')
  await app.answer('不能删除已发生业务来往的供应商')
})
