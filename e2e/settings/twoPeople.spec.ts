/*
 * Lets two people edit the same record and checks that neither loses a change unawares. The
 * colleague is a direct write to the database, made after the form has loaded and before it is
 * saved. If the two have changed different fields, the save must keep both; if they have changed
 * the same one, the page must ask, and a cancel must leave the colleague's value. The last tests
 * turn to lost answers, where what has changed in the shop is the user's own earlier save and must
 * not be taken for a colleague's.
 */
import type { DeliverySender } from '@/domain/documents/delivery/types'
import type { DiscountRow } from '@/features/marketing/discounts/types'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import type { SqlValue } from '../../backend/frame/database'
import { readSetting, writeSetting } from '../../backend/frame/settings'
import { ACCOUNTS } from '../../backend/session/accounts'
import type { App } from '../support/app'
import { choose, field, flip, tap } from '../support/controls'
import { expect, test } from '../support/test'

const NEW_NAME = '改过的名称'

/**
 * Describes one case for `rename` and for `renameVersioned`, which share it. The `label` finds the
 * field in the form and the `column` finds the value in the table, so the two can differ, as with
 * suppliers.
 */
interface Rename {
  /**
   * Goes into the SQL text as it is, so it has to be a plain table name.
   */
  table: string
  id?: number
  column?: string
  label?: string
  /** What a colleague changes while the form is open. */
  meanwhile: Record<string, SqlValue>
  /**
   * Text of the dialog to be answered after the save. Left out for forms that show none.
   */
  answer?: string
}

/**
 * Runs one round on a form that is already open: wait for the loaded value, write as the
 * colleague, rename, save, and expect both changes in the row. Without an `id` it works on row 1,
 * so the caller must have opened that record.
 */
async function rename(app: App, { table, id = 1, column = 'name', ...rest }: Rename) {
  const { label = '名称', meanwhile, answer } = rest
  const db = app.shops.web
  // A store is edited in a window above its detail page; the other records have their form on the
  // screen itself.
  const isWindow = table === 'stores'
  if (isWindow) await tap(app.screen, '编辑')
  const form = isWindow ? app.window : app.screen
  // The order matters here. Were the colleague's write made before the form has loaded, the form
  // would simply start with the new values and the test would pass without any merging.
  await expect(field(form, label)).not.toHaveValue('')
  db.update(table, id, meanwhile)
  await field(form, label).fill(NEW_NAME)
  await tap(form, '保存')
  const stored = () => db.get(`SELECT * FROM ${table} WHERE id = ?`, id)
  // Polls because the tap on save returns before the row is written. The match covers the
  // colleague's columns and the new name together, so losing either one fails.
  await expect.poll(stored).toMatchObject({ ...meanwhile, [column]: NEW_NAME })
  if (answer) await app.answer(answer)
  // Its step back must not close what is opened next.
  await expect(field(form, label)).toHaveCount(0)
}

test('who renames a record leaves what a colleague has changed in it meanwhile', async ({
  app,
}) => {
  test.slow()
  const db = app.shops.web
  // Looks the sample records up by name, so that the test does not depend on the order in which
  // they were created.
  const idOf = (table: string, name: string) =>
    db.value<number>(`SELECT id FROM ${table} WHERE name = ?`, name)
  await app.signIn()

  const roleId = db.insert('roles', {
    name: '收银员',
    rights: '["clientMan","clientView","clientEdit"]',
  })
  await app.open('eventmenu.pubroleEdit', { id: roleId })
  // The colleague withdraws clientEdit and adds a remark. The form still has the three rights it
  // loaded, and a save that sent them along would give the withdrawn one back.
  const taken = { rights: '["clientMan","clientView"]', remark: '只看客户' }
  await rename(app, {
    table: 'roles',
    id: roleId,
    label: '角色名称',
    meanwhile: taken,
    answer: '保存成功',
  })

  const { id: userId } = ACCOUNTS.salesperson
  await app.open('eventmenu.userManEdit', { userId })
  await rename(app, {
    table: 'staff',
    id: userId,
    label: '姓名',
    answer: '修改成功',
    meanwhile: { contactImg: '//img/qr.png' },
  })

  const last = { showOrder: 7 }
  // The id is needed twice, to open the form and to rename the row, so the case is put together
  // first and spread into the call.
  const storehouse = { table: 'storehouses', id: idOf('storehouses', '门市仓'), meanwhile: last }
  await app.open('eventmenu.storeHouseEdit', { id: storehouse.id })
  await rename(app, { ...storehouse, answer: '保存成功' })

  const account = { table: 'accounts', id: idOf('accounts', '现金'), meanwhile: last }
  await app.open('eventmenu.accountEdit', { id: account.id })
  await rename(app, { ...account, answer: '保存成功' })

  const item = { table: 'accountItems', id: idOf('accountItems', '包装费') }
  await app.open('eventmenu.accountItemEdit', { id: item.id })
  // No dialog is named for this form; `rename` then relies on the row and on the field having left
  // the page.
  await rename(app, { ...item, meanwhile: { isEnable: 0 } })

  await app.open('eventmenu.comStoreDetailEdit', { id: 2 })
  await rename(app, { table: 'stores', id: 2, meanwhile: { sortValue: 7 } })

  await app.open('eventmenu.deliveryCompanyEdit', { id: 1 })
  // Without an id the case falls back to row 1, the company that was just opened.
  await rename(app, { table: 'deliveryCompanies', meanwhile: { siteUrl: 'kuaidi.example' } })

  await app.open('eventmenu.supplierEdit', { id: 1 })
  // The form calls its field 名称 like the others, while the table keeps the name in a column of its
  // own.
  await rename(app, {
    table: 'suppliers',
    column: 'supplierName',
    meanwhile: { cellphone: '13700000099' },
  })

  await app.open('eventmenu.brdFreightgEdit', { id: 1 })
  await rename(app, {
    table: 'deliveryFeeTemplets',
    column: 'templetName',
    label: '运费类型名称',
    meanwhile: { templateType: 2 },
  })
})

test('who changes what a colleague has just changed is asked first', async ({ app }) => {
  const name = () => app.shops.web.value<string>('SELECT name FROM storehouses WHERE id = 2')
  await app.signIn()
  await app.open('eventmenu.storeHouseEdit', { id: 2 })
  // The form must have loaded the old name first; it is the value against which the colleague's
  // change can be noticed.
  await expect(field(app.screen, '名称')).toHaveValue('门市仓')
  app.shops.web.update('storehouses', 2, { name: '前店仓' })
  await field(app.screen, '名称').fill(NEW_NAME)
  await tap(app.screen, '保存')
  await app.answer('同事刚刚也改过', '取消')
  // Cancelling must store nothing, so the colleague's name stands.
  expect(name()).toBe('前店仓')
  // The form is still open with the user's name in it, and the conflict still exists, so the
  // question has to come again. This time the user's own name wins.
  await tap(app.screen, '保存')
  await app.answer('同事刚刚也改过', '继续保存')
  await app.answer('保存成功')
  expect(name()).toBe(NEW_NAME)
})

test('roles and rights that only the second reading lacks stay ticked', async ({ app, page }) => {
  const { id: userId } = ACCOUNTS.salesperson
  const roles = () => app.shops.web.all('SELECT roleId FROM staffRoles WHERE userId = ?', userId)
  const before = roles()
  const granted = '["clientMan","clientView"]'
  const id = app.shops.web.insert('roles', { name: '收银员', rights: granted })
  await app.signIn()
  await app.open('eventmenu.userManEdit', { userId })
  await expect(field(app.screen, '姓名')).not.toHaveValue('')
  // Installed after the form has loaded, so it affects just the reading that precedes the save. It
  // passes the real reply on without the roles: a property that is undefined is left out when the
  // object is turned into JSON.
  await page.route('**/userEditGet.ac*', async (route) => {
    const { object, ...reply } = await (await route.fetch()).json()
    await route.fulfill({ json: { ...reply, object: { ...object, roleIds: undefined } } })
  })
  await field(app.screen, '姓名').fill(NEW_NAME)
  await tap(app.screen, '保存')
  await app.answer('修改成功')
  // Guards the next comparison: had the member no roles to begin with, two empty lists would be
  // equal and prove nothing.
  expect(before).not.toEqual([])
  expect(roles()).toEqual(before)

  await app.open('eventmenu.pubroleEdit', { id })
  await expect(field(app.screen, '角色名称')).toHaveValue('收银员')
  // The same for a role: what stood beside `role` in the reply is dropped. The rights that were
  // ticked when the form loaded must still be saved.
  await page.route('**/roleGet.ac*', async (route) => {
    const { role } = await (await route.fetch()).json()
    await route.fulfill({ json: { role } })
  })
  await field(app.screen, '角色名称').fill(NEW_NAME)
  await tap(app.screen, '保存')
  await app.answer('保存成功')
  expect(app.shops.web.get('SELECT name, rights FROM roles WHERE id = ?', id)).toEqual({
    name: NEW_NAME,
    rights: granted,
  })
})

test('who renames what has a version leaves what a colleague has changed, too', async ({ app }) => {
  test.slow()
  const db = app.shops.web
  const { goodsSn, spuId, name: goodsName } = GOODS.water
  // From one second ago to 24 hours ahead (86,400,000 ms), so both the flash sale and the discount
  // are running while they are edited.
  const period = { begin: Date.now() - 1000, end: Date.now() + 86_400_000 }
  const saleId = db.insert('flashSales', {
    name: '矿泉水秒杀',
    beginTime: period.begin,
    endTime: period.end,
    spuId,
    goodsSn,
    createTime: period.begin,
    updateTime: period.begin,
    creatorName: '',
    lastEditorName: '',
    goodsRows: JSON.stringify([{ goodsSn, name: goodsName, flashPrice: 1, quantity: 9 }]),
  })
  const discountId = db.insert('activities', {
    activityName: '整箱水八五折',
    validBegin: period.begin,
    validEnd: period.end,
  })
  const unit = { activityId: discountId, spuId, unitId: GOODS.water.box.unitId }
  db.insert('activityGoods', { ...unit, activityDiscount: 85 })
  // The page of the discount is handed a whole row as its parameter, not an id, so the row is read
  // in the form that the list would have.
  const discount = db.get<DiscountRow>('SELECT * FROM activityRows WHERE id = ?', discountId)
  const commodityId = Number(
    db.value('SELECT id FROM shopCommodities WHERE isOnSale AND NOT skuEnable'),
  )
  await app.signIn()

  // Like `rename`, but the colleague's write also sets the lock version, as a real save would, so
  // the form goes on with an outdated one. It neither answers a dialog nor waits for the form to
  // close; that is left to the caller.
  async function renameVersioned({ table, id, column = 'name', label, meanwhile }: Rename) {
    const place = field(app.screen, label ?? '活动名称')
    await expect(place).not.toHaveValue('')
    db.update(table, id ?? 0, { ...meanwhile, optimisticLockVersion: 5 })
    await place.fill(NEW_NAME)
    await tap(app.screen, '保存')
    const stored = () => db.get(`SELECT * FROM ${table} WHERE id = ?`, id ?? 0)
    await expect.poll(stored).toMatchObject({ ...meanwhile, [column]: NEW_NAME })
  }

  await app.open('eventmenu.brdGoodsEdit', { brdGoodsId: commodityId })
  await renameVersioned({
    table: 'commodities',
    id: commodityId,
    label: '商品名称',
    meanwhile: { minimum: 2 },
  })
  await app.answer('保存成功')

  // Carries the id but an empty name and no goods. The wait for a filled field therefore ends when
  // the page has loaded the record itself.
  const item = { id: saleId, name: '', goodsSn, state: 1, flashSaleGoodsList: [] }
  await app.open('eventmenu.flashSaleEdit', { detailInfo: { item } })
  await renameVersioned({
    table: 'flashSales',
    id: saleId,
    meanwhile: { restrictionQuantity: 3 },
  })

  await app.open('eventmenu.promotionEdit', { item: discount })
  // The goods must be in the form before the colleague changes their discount from 85 to 70;
  // otherwise the form could have loaded the 70 from the start.
  await expect(app.screen).toContainText(goodsName)
  db.run('UPDATE activityGoods SET activityDiscount = 70')
  await renameVersioned({
    table: 'activities',
    id: discountId,
    column: 'activityName',
    meanwhile: { synWechatShop: 1 },
  })
  // The discount lives in a table of its own, which the check inside `renameVersioned` does not
  // see. A save that sent the loaded goods back would have restored 85.
  expect(db.value('SELECT activityDiscount FROM activityGoods')).toBe(70)
})

test('who renames a sender keeps the number that a colleague has given him', async ({ app }) => {
  const db = app.shops.web
  const company = db.get<{ id: number; senderId: number }>(
    'SELECT id, deliverySenderId AS senderId FROM deliveryCompanies WHERE deliverySenderId > 0',
  )
  await app.signIn()
  await app.open('eventmenu.deliveryCompanyEdit', { id: company?.id })
  await tap(app.screen, /^发件信息/)
  // Reads the row anew at each call: first for the old name on the button, later for the poll
  // after the save.
  const sender = () =>
    db.get<DeliverySender>('SELECT * FROM deliverySenders WHERE id = ?', company?.senderId)
  await tap(app.window, new RegExp(`^编辑.*${String(sender()?.senderName)}`))
  await choose(app, '编辑')
  await expect(field(app.window, '发件人')).not.toHaveValue('')
  const meanwhile = { senderMobile: '13700000099' }
  // The mobile number is changed together with the lock version, so the window saves from an
  // outdated copy of the sender.
  db.update('deliverySenders', company?.senderId ?? 0, { ...meanwhile, optimisticLockVersion: 5 })
  await field(app.window, '发件人').fill(NEW_NAME)
  await tap(app.window, '保存')
  await expect.poll(sender).toMatchObject({ ...meanwhile, senderName: NEW_NAME })
})

test('two people who change a crowd keep what both have changed', async ({ app }) => {
  const db = app.shops.web
  await app.signIn()
  const crowd = db.get<{ id: number; name: string; rules: string }>(
    "SELECT * FROM clientCrowds WHERE name = '高价值客户'",
  )
  // Stops with a clear message if the sample data has changed, and lets the compiler treat the
  // crowd as present from here on.
  if (!crowd) throw new Error('The sample shop lacks its crowd.')
  const { id, name } = crowd
  // Opens the editor and waits for its data. It is called before both of the colleague's writes,
  // so that the window starts from the rules as they were.
  const editCrowd = async () => {
    await tap(app.screen, '更多')
    await choose(app, '编辑人群')
    await expect(field(app.window, '人群名称')).not.toHaveValue('')
  }
  // Builds the stored text of a rule that reaches from the given amount to 9,999,999. As the rules
  // are compared as text, the order of the keys counts.
  const ruleOf = (least: number) =>
    JSON.stringify([{ field: 'ordersAmount', values: [least, 9_999_999] }])
  await app.open('eventmenu.salePeopleDetail', { id, name })
  await editCrowd()
  db.update('clientCrowds', id, { rules: ruleOf(5000) })
  await field(app.window, '人群名称').fill(NEW_NAME)
  await tap(app.window, '保存')
  await expect(app.screen.getByRole('heading', { name: NEW_NAME })).toBeVisible()
  const stored = () => db.get('SELECT name, rules FROM clientCrowds WHERE id = ?', id)
  // The user changed the name and the colleague the rules, so both stand: the new name beside a
  // lower bound of 5000.
  expect(stored()).toEqual({ name: NEW_NAME, rules: ruleOf(5000) })

  // Opened again, the editor starts from 5000. The colleague then moves to 7000 while the user
  // flips the same rule, so the two changes can no longer be joined and the page asks.
  await editCrowd()
  db.update('clientCrowds', id, { rules: ruleOf(7000) })
  await flip(app.window, '累计消费')
  await tap(app.window, '保存')
  await app.answer('同事刚刚也改过', '取消')
  expect(stored()).toEqual({ name: NEW_NAME, rules: ruleOf(7000) })
})

test('who saves settings is asked about the one that a colleague has changed, too', async ({
  app,
}) => {
  const db = app.shops.web
  await app.signIn()
  await app.open('eventmenu.companyConfig', { pageType: 'config' })
  const top = field(app.screen, '库存预警上限')
  await expect(top).not.toHaveValue('')
  // Settings follow the same rule as records: the colleague's 800 and the user's 900 meet in one
  // setting, so the page has to ask before it overwrites.
  writeSetting(db, 'warnNumberTop', 800)
  await top.fill('900')
  await tap(app.screen, '保存')
  await app.answer('同事刚刚也改过', '取消')
  expect(readSetting(db, 'warnNumberTop')).toBe(800)
  // The cancelled save has not settled the conflict, so a second try brings the question back, and
  // going on stores 900.
  await tap(app.screen, '保存')
  await app.answer('同事刚刚也改过', '继续保存')
  await app.answer('修改成功')
  expect(readSetting(db, 'warnNumberTop')).toBe(900)
})

test('who goes on editing after a lost answer is not told of a colleague', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.storeHouseEdit', { id: 2 })
  await expect(field(app.screen, '名称')).toHaveValue('门市仓')
  await field(app.screen, '名称').fill('前店仓')
  // The first save is stored, but its answer is lost and so is the inquiry about its outcome. The
  // page cannot know that 前店仓 is already in the shop.
  await app.loseNextAnswer('AddorUpdate.ac')
  await app.loseNextRequest('/save/outcome.ac')
  await tap(app.screen, '保存')
  await app.answer('还不能确认是否已成功')
  await field(app.screen, '名称').fill(NEW_NAME)
  await tap(app.screen, '保存')
  // The shop now differs from what the form loaded, but through the user's own first save. The
  // page must offer to submit again, without the question about a colleague.
  await app.answer('不包含之后的改动', '再次提交')
  await app.answer('保存成功')
  expect(app.shops.web.value('SELECT name FROM storehouses WHERE id = 2')).toBe(NEW_NAME)
})

test('who changes an industry setting back after a lost answer gets what was there', async ({
  app,
}) => {
  const prefix = () => readSetting(app.shops.web, 'goodsSngennerator.prefix')
  // Types a prefix in the dialog, carries it into the window and saves. It does not wait for the
  // outcome, which differs between the two calls.
  const savePrefix = async (typed: string) => {
    await tap(app.window, /^货号前缀/)
    await app.dialog.getByRole('textbox').fill(typed)
    await tap(app.dialog, '确认')
    await tap(app.window, '保存')
  }
  writeSetting(app.shops.web, 'goodsSngennerator.prefix', 'HX')
  await app.signIn()
  await app.open('eventmenu.industryFunConfig', { cfgParentName: '商品', cfgModalName: '商品货号' })
  await app.loseNextAnswer('/saveCompanyConfigList.ac')
  await savePrefix('AB')
  await expect(app.toast).toContainText('网络')
  expect(prefix()).toBe('AB')
  // The form was loaded with HX and has not learned that AB was stored. Compared with the loaded
  // value, typing HX again looks like no change; if it were left out of the save, the shop would
  // keep AB.
  await savePrefix('HX')
  await expect(app.toast).toContainText('保存成功')
  expect(prefix()).toBe('HX')
})
