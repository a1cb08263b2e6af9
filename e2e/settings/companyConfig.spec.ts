/*
 * Drives the settings pages of a shop in the browser and then checks what a save has done, in the
 * shop's stored values or on the pages that obey them. A test signs in, opens a page by its state
 * name, works the controls, and takes the dialog after a save with `app.answer` before it reads
 * the database or moves on. Reading `app.shops.web` directly keeps a success message from passing
 * for a stored value. The same handle serves to seed data beforehand and to play a colleague who
 * writes while a form is open. Handlers that lose or watch a request have to be set up before the
 * step that sends it.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { readGeneralRule } from '../../backend/clients/records/creditPeriods'
import { readSetting, writeSetting } from '../../backend/frame/settings'
import { bookPurchase } from '../../backend/purchases/seed/bookPurchase'
import { seedLine } from '../../backend/sales/seed/bookSale'
import { ACCOUNTS } from '../../backend/session/accounts'
import { SUPPLIERS } from '../../backend/suppliers/seed'
import type { App } from '../support/app'
import { button, choose, field, flip, tap } from '../support/controls'
import { choosePictures, scanWithGun } from '../support/devices'
import { save } from '../support/goodsEditor'
import { expectDue, findInPicker, openNewSale } from '../support/sale'
import { expect, test } from '../support/test'

/**
 * Goes to the page by its state name, not through the menus. The `pageType` matters: the company's
 * name and logo are edited under the same state with 'company' instead of 'config'.
 */
async function openParameters(app: App) {
  await app.signIn()
  await app.open('eventmenu.companyConfig', { pageType: 'config' })
}

/**
 * Opens the control whose text starts with the label and takes an option. The match is tied to the
 * start alone because the control's text goes on with the current value. The label enters the
 * pattern unescaped, so one with brackets or a plus sign would need escaping. Pass `place` when
 * the control stands in a window and not on the screen.
 */
async function pick(app: App, label: string, option: string, place = app.screen) {
  await tap(place, new RegExp(`^${label}`))
  await choose(app, option)
}

test('the next order obeys a saved wipe-zero, while a new precision waits', async ({
  app,
  page,
}) => {
  const db = app.shops.web
  // A value that the test does not touch in the form. The save must leave it alone, which the read
  // after the save confirms.
  writeSetting(db, 'orderLimitNum', 77)
  await openParameters(app)
  await flip(app.screen, '销售自动抹零')
  await pick(app, '精确度', '元')
  await pick(app, '价格小数位', '3位')
  await field(app.screen, '库存预警上限').fill('10')
  // This save has to fail: an upper limit of 10 does not exceed the lower limit, while 900 does.
  // The other changes must survive the refusal, as they are not entered again.
  await tap(app.screen, '保存')
  await expect(app.toast).toContainText('库存预警上限必须大于下限！')
  await field(app.screen, '库存预警上限').fill('900')
  await tap(app.screen, '保存')
  await app.answer('修改成功')
  expect(readSetting(db, 'orderLimitNum')).toBe(77)

  await app.pressBack()
  await openNewSale(app)
  await scanWithGun(page, GOODS.chips.barCode, GOODS.tissue.barCode)
  // The total shows both halves of the title: the amount is wiped to whole yuan at once, yet it
  // still has two decimals although three were saved.
  await expectDue(app, '25.00')
  // An absence is true of a page that has not been drawn yet, so this check comes after the one
  // that waits for the total.
  await expect(app.screen).not.toContainText('25.000')
})

test('an account item that is made on the way is chosen, and stored', async ({ app }) => {
  await openParameters(app)
  await tap(app.screen, /^账目类型/)
  // The way leads out of an unsaved form: picker, list of items, editor, and back. `choose`
  // follows without another tap on the control, so the picker has to be open again after the step
  // back.
  await tap(app.window, '管理')
  await tap(app.screen, '新增账目类型')
  await field(app.screen, '名称').fill('网上付款')
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.accountItemList')
  await app.pressBack()
  await choose(app, '网上付款')
  await expect(button(app.screen, /^账目类型/)).toContainText('网上付款')
  await tap(app.screen, '保存')
  await app.answer('修改成功')
  const db = app.shops.web
  const id = db.value<number>(`SELECT id FROM accountItems WHERE name = '网上付款'`)
  // The setting refers to the item by id, not by name. `Number` lets the comparison hold if the id
  // was stored as text.
  expect(Number(readSetting(db, 'onlineReceiptDefaultAccountItem'))).toBe(id)
})

test('purchase prices show where the saved switches say', async ({ app }) => {
  // The purchase at 13.7 supplies the last purchase price, which the sale must later show as
  // $13.70. The ordinary purchase price is compared with `GOODS.tissue.cost` instead.
  const lines = [seedLine({ ...GOODS.tissue, price: 13.7 }, 1)]
  bookPurchase(
    app.shops.web,
    { supplierId: SUPPLIERS.regular.id, lines },
    { id: ACCOUNTS.owner.id },
  )
  await app.signIn()
  await app.open('eventmenu.storeTab')
  // Proves that the price stands in the list before the switch is flipped; without this, its
  // absence at the end would show nothing.
  await expect(app.screen).toContainText('采购 ¥')
  await app.open('eventmenu.companyConfig', { pageType: 'config' })
  await pick(app, '货币符号', '$ 美元')
  // A flip toggles, so the outcome depends on the starting position: the list must lose its
  // purchase price, while the sale must show both of its own.
  for (const label of ['商品列表显示采购价', '销售开单显示商品采购价', '销售开单显示最近采购价'])
    await flip(app.screen, label)
  await tap(app.screen, '保存')
  await app.answer('修改成功')
  await app.pressBack()
  await expect(app.screen).toContainText('$')
  await expect(app.screen).not.toContainText(/采购 |¥/)

  await app.open('eventmenu.saleEdit')
  await tap(app.screen, '添加商品')
  await (await findInPicker(app, GOODS.tissue.name)).getByText(GOODS.tissue.name).click()
  await tap(app.window, '选择销售价')
  // Tied to the start, since the bare words also occur inside 最近采购价 and would match both buttons.
  await expect(button(app.window, /^采购价/)).toContainText(`$${GOODS.tissue.cost.toFixed(2)}`)
  await expect(button(app.window, /^最近采购价/)).toContainText('$13.70')
})

test('a repeated barcode is refused once the company forbids it', async ({ app }) => {
  await openParameters(app)
  await flip(app.screen, '商品条码允许重复')
  await tap(app.screen, '保存')
  await app.answer('修改成功')
  await app.pressBack()
  await app.open('eventmenu.goodEdit', { id: GOODS.tissue.id })
  await field(app.screen, '条码').fill(GOODS.chips.barCode)
  await tap(app.screen, '保存')
  await app.answer(`条码重复：${GOODS.chips.barCode}`)
  // Going back to the goods' own code must pass, although that code is already stored: a record
  // does not count as a repeat of itself.
  await field(app.screen, '条码').fill(GOODS.tissue.barCode)
  await save(app)
})

test('a start picture is stored, and removed without undoing a colleague', async ({
  app,
  page,
}) => {
  // Saves the page and returns the picture that is then stored. Waiting for the success dialog
  // puts the read after the write. It runs twice, once for the chosen picture and once for its
  // removal, which must leave an empty string.
  async function saved() {
    await tap(app.screen, '保存')
    await app.answer('修改成功')
    return readSetting(app.shops.web, 'startPageImg')
  }
  await openParameters(app)
  await tap(app.screen, /^自定义启动页/)
  await choosePictures(page, () => tap(app.window, '从相册选择'))
  await expect(button(app.screen, '查看启动页')).toBeVisible()
  // These two writes play the colleague. The form was loaded earlier and still holds the old phone
  // and the old setting, so a save that sent everything back as loaded would undo both.
  app.shops.web.run('UPDATE company SET phone = ?', '0571-8800')
  writeSetting(app.shops.web, 'saleNegativeStore', 2)
  expect(await saved()).toContain('/startPage/')
  expect(readSetting(app.shops.web, 'saleNegativeStore')).toBe(2)
  // The open form has to take over the colleague's setting as well, or a later save from the same
  // page could bring the old one back.
  await expect(app.screen.getByRole('switch', { name: '负库存销售' })).not.toBeChecked()
  await tap(app.screen, '移除启动页')
  // Starts listening before the save, because the request would be gone by the time `saved`
  // returns.
  const sending = page.waitForRequest(/saveCompanyConfig\.ac/)
  expect(await saved()).toBe('')
  const sent = new URLSearchParams((await sending).postData() ?? '').get('company')
  // The body is form-encoded with the company as JSON in one field. The second save must carry the
  // colleague's phone, which the user has not seen being changed. Should the field be missing,
  // parsing the empty string throws and the test fails.
  expect(JSON.parse(sent ?? '')).toMatchObject({ phone: '0571-8800' })
})

test('the registrant uploads the picture of the sale pages', async ({ app, page }) => {
  await openParameters(app)
  await tap(app.screen, /^自定义图片/)
  await tap(app.window, '上传图片')
  await choosePictures(page, () => tap(app.window, '从相册中选择'))
  await expect(button(app.window, '更换图片')).toBeVisible()
  // Nothing has tapped 保存 on the page, so the upload itself must store the address. The button
  // 更换图片 is the sign that the upload has finished.
  expect(readSetting(app.shops.web, 'saleShowCustomPictureUrl')).toContain('/saleCustomPicture/')
})

test('store-in and store-out exclude batches, and begin with the next sign-in', async ({ app }) => {
  await openParameters(app)
  await flip(app.screen, '出入库功能')
  await app.answer('暂不支持出入库功能和批次管理功能同时开启')
  // The refused flip must leave the switch off. Were it on, the second flip below would turn the
  // function off instead of on.
  await expect(app.screen.getByRole('switch', { name: '出入库功能' })).not.toBeChecked()
  await flip(app.screen, '批次管理')
  await app.answer('停用批次后', '确认')
  await flip(app.screen, '出入库功能')
  await app.answer('都会经过出库、入库')
  await tap(app.screen, '保存')
  await app.answer('需重新登录方才生效', '立刻退出登录')
  await app.expectState('signin')
  // The choice is saved but not yet in force: the setting still reads 0 after the forced sign-out
  // and becomes 1 with the sign-in below.
  expect(readSetting(app.shops.web, 'woutOrWinStore')).toBe(0)

  // Signs in through the form, without `app.signIn`, to go on from the very page the sign-out led
  // to. Just the password is typed, so the login name must still be there.
  await app.screen.locator('input[type=password]').fill(ACCOUNTS.owner.password)
  await app.screen.getByRole('checkbox').click()
  await tap(app.screen, '登录')
  await app.expectState('eventmenu.main')
  expect(readSetting(app.shops.web, 'woutOrWinStore')).toBe(1)
})

test('a monthly credit rule is stored, and one that failed to load is not saved over', async ({
  app,
}) => {
  await app.signIn()
  // Set up after the sign-in and before the page opens, so that the request for the rule is the
  // one that gets lost.
  await app.loseNextRequest('/admin/inner/client/creditPeriod/getGeneralRule.ac')
  await app.open('eventmenu.companyConfig', { pageType: 'config' })
  await expect(app.toast).toContainText('获取通用账期失败')
  await tap(app.screen, '保存')
  await app.answer('修改成功')
  // The page saves its other settings although it has no rule to show. The 90 days in the shop
  // must stay, not be replaced by an empty or default rule.
  expect(readGeneralRule(app.shops.web)).toMatchObject({ creditPeriodDays: 90 })

  await tap(app.screen, /^通用账期/)
  await choose(app, '月结')
  // The month is picked inside the window of the credit rule, hence the explicit place.
  await pick(app, '结算月份', '次月', app.window)
  await tap(app.window, '确定')
  await expect(app.screen).toContainText('每月1日开始，账期1个月，账期结束后次月1日为结算日')
  await tap(app.screen, '保存')
  await app.answer('修改成功')
  expect(readGeneralRule(app.shops.web)).toMatchObject({
    creditPeriodMode: 3,
    creditSettlementMonthType: 1,
  })
})

test('a watermark set from the goods editor shows on the pictures', async ({ app, page }) => {
  await app.signIn()
  await app.open('eventmenu.goodEdit')
  await tap(app.screen, /^图片水印/)
  await tap(app.window, '右下')
  await tap(app.window, '确定')
  await expect(app.toast).toContainText('请填写文字内容！')
  // The typed text has 27 characters and the field keeps the first 25, so the last two, 同号, are
  // cut off. The space counts as one.
  await field(app.window, '文字内容').fill('批发热线0755-12345678转8001 微信同号')
  await expect(field(app.window, '文字内容')).toHaveValue('批发热线0755-12345678转8001 微信')
  // The angle brackets are there for the check of the drawing below: unescaped, they would be read
  // as markup and not as part of the name.
  await field(app.window, '文字内容').fill('国华<百货>')
  await flip(app.window, '商品名称')
  await tap(app.window, '确定')
  await flip(app.window, '查看、保存商品图片')
  await tap(app.window, '保存')
  await app.expectState('eventmenu.goodEdit')
  await expect(button(app.screen, /^图片水印/)).toContainText('已启用')

  // Listens before the goods page opens, as the marked picture is requested while that page loads.
  const marked = page.waitForResponse(/x-oss-process=image\/watermark/)
  await app.open('eventmenu.goodScanMain', { code: GOODS.chips.id })
  const drawing = await (await marked).text()
  expect(drawing).toContain('国华&#60;百货&#62;')
  expect(drawing).toContain(GOODS.chips.name)
  // A browser reports a natural width of 0 for a picture it cannot decode, so 800 shows that the
  // marked picture was really drawn.
  await expect(button(app.screen, '查看图片').locator('img').first()).toHaveJSProperty(
    'naturalWidth',
    800,
  )
})

test("the company's name, logo and trade are changed", async ({ app, page }) => {
  await app.signIn()
  await app.open('eventmenu.companyConfig', { pageType: 'company' })
  // An ampersand separates the fields of a form-encoded body. The comparison with the stored name
  // at the end shows that the name was not cut there.
  await field(app.screen, '公司名称').fill('国华 & 儿子')
  await tap(app.screen, /^Logo/)
  await choosePictures(page, () => tap(app.window, '从相册中选择'))
  await expect(button(app.screen, /^Logo/).locator('img')).toHaveAttribute('src', /companyLogo/)
  await tap(app.screen, /^行业属性/)
  // The free trade is a detour that tests its own dialog: empty is refused, a typed one is taken
  // over. The choice of 服装鞋帽 afterwards must replace it.
  await tap(app.screen, '其他')
  await tap(app.dialog, '保存')
  await expect(app.dialog).toContainText('行业不能为空！')
  await app.dialog.getByRole('textbox').fill('宠物用品')
  await tap(app.dialog, '保存')
  await expect(field(app.screen, '行业名称')).toHaveValue('宠物用品')
  await tap(app.screen, '服装鞋帽')
  await tap(app.screen, '保存')
  await app.answer('Tavrel进销存', '直接保存')
  await expect(app.screen).toContainText('批发-服装鞋帽')
  // A second save is needed: the one before it confirmed the trade, and this one stores the
  // company itself.
  await tap(app.screen, '保存')
  await app.answer('修改成功')
  await app.expectState('eventmenu.main')
  expect(app.shops.web.value('SELECT comName FROM company')).toBe('国华 & 儿子')
  expect(app.shops.web.value('SELECT logo FROM company')).toContain('/companyLogo/')
})

test('a shop turns retail behind its password, and back', async ({ app }) => {
  // Switches the shop to the given attribute, trying the wrong passwords before the right one, and
  // ends by opening a sale from the main page. The caller then checks which sale editor has come
  // up.
  async function turn(attribute: string, typos: string[]) {
    await app.open('eventmenu.industryFunConfig')
    await expect(app.screen).toContainText('日用百货+')
    await tap(app.screen, /^选择行业/)
    await tap(app.window, attribute)
    await tap(app.window, '保存')
    // The right password comes last because it completes the change. With ['wrong'] the loop runs
    // twice and expects a refusal, then success; with an empty list it runs once.
    for (const password of [...typos, ACCOUNTS.owner.password]) {
      await app.window.getByLabel('密码', { exact: true }).fill(password)
      await tap(app.window, '确认')
      await expect(app.toast).toContainText(typos.includes(password) ? '密码输入错误' : '已保存')
    }
    await expect(app.screen).toContainText(`日用百货+${attribute}`)
    await app.pressBack()
    await tap(app.screen, /销售单/)
  }

  await app.signIn()
  await turn('零售', ['wrong'])
  await app.expectState('eventmenu.saleEditForRetail')
  await app.pressBack()
  await turn('批发', [])
  await app.expectState('eventmenu.saleEdit')
})

test('a group of industry settings is checked, and then stored', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.industryFunConfig', { cfgParentName: '商品', cfgModalName: '商品货号' })
  // Confirming the dialog merely carries the prefix into the window behind it. Storing it takes
  // the window's own 保存, which stays disabled while the prefix is not valid.
  async function typePrefix(prefix: string) {
    await tap(app.window, /^货号前缀/)
    await app.dialog.getByRole('textbox').fill(prefix)
    await tap(app.dialog, '确认')
  }
  await typePrefix('H-X')
  await expect(app.window).toContainText('货号前缀必须为字母或数字')
  await expect(button(app.window, '保存')).toBeDisabled()
  await typePrefix('HX')
  await tap(app.window, '保存')
  await expect(app.toast).toContainText('保存成功')
  expect(readSetting(app.shops.web, 'goodsSngennerator.prefix')).toBe('HX')

  await tap(app.screen, '定制开单')
  await flip(app.window, '定制开单')
  // The refusal comes with the flip itself, before anything is saved, because the shop is in
  // another trade.
  await expect(app.toast).toContainText('当前行业非"家居家纺"')
})

test('industry settings that failed to load are not offered for editing', async ({ app, page }) => {
  await app.signIn()
  // This abort stays in force for the whole test, whereas the loss on the next line hits a single
  // request. The last step depends on that difference.
  await page.route('**/getCertificateJSON.ac*', (route) => route.abort())
  await app.loseNextRequest('/getCompanyConfigList.ac')
  await app.open('eventmenu.industryFunConfig')
  await expect(app.screen).toContainText('获取公司配置失败')
  await expect(button(app.screen, /^选择行业/)).toBeHidden()
  // Reads the state at this moment without waiting: the page shows the failure in its own place,
  // so no toast should repeat it.
  expect(await app.toast.isVisible()).toBe(false)

  const refusal = { json: { statusCode: 0, content: '系统繁忙' } }
  // An answer that arrives but reports a failure; its text must reach the user as it stands.
  // Limited to one use, so that the next retry gets the real settings.
  await page.route('**/getCompanyConfigList.ac*', (route) => route.fulfill(refusal), { times: 1 })
  await tap(app.screen, '重试')
  await expect(app.screen).toContainText('系统繁忙')

  await tap(app.screen, '重试')
  // The settings have loaded this time, and the request aborted since the start of the test now
  // shows as a failure of its own.
  await expect(app.toast).toContainText('获取行业数据失败')
})
