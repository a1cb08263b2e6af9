/*
 * Checks how clients are picked, added, changed, deleted, tagged and imported, and how points
 * rules act on them. The screens are driven as a user would, and the outcome is then often read
 * from the shop's database, where duplicates and overwritten fields can be seen. Many tests put a
 * failure or a colleague's change between opening a form and saving it, to prove that typed input
 * survives and newer data is not overwritten. Others leave an order, a quotation or a shift open
 * beneath the client form and check that it follows what happens to the client.
 */
import type { Locator } from '@playwright/test'
import { readClient } from '../../backend/books/clients'
import { CLIENTS, STOREHOUSES } from '../../backend/books/seed/fixed'
import { tagsOf } from '../../backend/clients/records/read'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import type { App } from '../support/app'
import { field, flip, tap } from '../support/controls'
import { choosePictures, scanWithGun } from '../support/devices'
import { signInAndOpenSale } from '../support/sale'
import { expect, test } from '../support/test'

const choose = (app: App, name: string | RegExp) => app.window.getByRole('radio', { name }).click()
const tick = (place: Locator, name: string) => place.getByRole('checkbox', { name }).click()
/**
 * Gives back every row with that name rather than the first, so a client stored twice shows as
 * two.
 */
const idOf = (app: App, name: string) =>
  app.shops.web.all<{ id: number }>('SELECT id FROM clients WHERE clientName = ?', name)

/**
 * Answers the next request to that path with a refusal and lets later ones through to the backend.
 * It has to be called before the tap that sends the request.
 */
async function refuseNext(app: App, path: string, content: string) {
  const json = { statusCode: 0, content }
  await app.page.route(`**/${path}*`, (route) => route.fulfill({ json }), { times: 1 })
}

test('the picker finds a client by initials, category and member card', async ({ app }) => {
  await signInAndOpenSale(app)
  const orderClient = app.screen.getByLabel('客户名称')
  await tap(app.screen, '选择客户')
  await expect(app.window.getByRole('searchbox')).toBeFocused()
  // The initials of 好邻居 in pinyin: hao, lin, ju.
  await app.window.getByRole('searchbox').fill('hlj')
  await expect(app.window.getByRole('radio')).toHaveText([/好邻居便利店.*送货上门.*¥800\.00/])
  await tap(app.window, '分类')
  await app.window.getByText('贵宾客户').click()
  // Category and search text narrow the list together, so a match for hlj outside this category is
  // gone until the text is cleared.
  await expect(app.window).toContainText('没有找到“hlj”')
  await tap(app.window, '清除')
  await choose(app, CLIENTS.vip.clientName)
  await expect(orderClient).toHaveValue(CLIENTS.vip.clientName)

  await tap(app.screen, '选择客户')
  // The unknown card comes first: after it the picker must still be open for the second scan. The
  // known card then chooses the client without another tap.
  for (const [code, toast] of [
    ['13900000001', '无该会员卡号'],
    [CLIENTS.member.serialCardNumber, '查询成功'],
  ] as const) {
    await tap(app.window, '扫会员卡')
    // The scanner opens above the picker, so the last dialog is the one to type into. Enter ends
    // the code.
    await app.page.getByRole('dialog').last().getByRole('textbox').fill(code)
    await app.page.keyboard.press('Enter')
    await expect(app.toast).toHaveText(toast)
  }
  await expect(orderClient).toHaveValue(CLIENTS.member.clientName)
})

test('a client added from an order is stored once and becomes its client', async ({
  app,
  page,
}) => {
  // The test writes an address to the clipboard and the app reads it back, and the browser allows
  // neither without being asked.
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await signInAndOpenSale(app)
  await tap(app.screen, '选择客户')
  await app.window.getByRole('searchbox').fill('南山小馆')
  await tap(app.window, '新增客户')
  // The text searched for in vain becomes the name of the new client.
  await expect(field(app.screen, '名称')).toHaveValue('南山小馆')

  // The second number belongs to another client and is written with +86 and a space. It has to be
  // recognised as the same number all the same.
  for (const [number, problem] of [
    ['123', '请输入正确的手机号'],
    [`+86 ${CLIENTS.plain.cellphone}`, '该手机号已被其他客户使用'],
  ] as const) {
    await field(app.screen, '手机').fill(number)
    await tap(app.screen, '保存')
    await expect(page.getByText(problem)).toBeVisible()
  }

  await page.evaluate(() =>
    navigator.clipboard.writeText('13812345678 广东省深圳市南山区科技园路1号'),
  )
  // One pasted line fills two fields: the leading digits replace the refused cellphone and the
  // rest becomes the address, as the stored record below shows.
  await tap(app.screen, '粘贴地址，智能识别')
  await tap(app.window, '确定使用')
  await tap(app.screen, /^客户分类/)
  await choose(app, '贵宾客户')
  await tap(app.screen, /^积分折扣/)
  await app.answer('使用了积分折扣，不可编辑')
  await tap(app.screen, /^标签/)
  await tick(app.window, '月结')
  await tap(app.window, '确定')
  await tap(app.screen, /^账期/)
  // One above the upper limit of 365. The window stays open after the refusal, so 30 can be typed
  // in the same field.
  await field(app.window, '账期天数').fill('366')
  await tap(app.window, '确定')
  await expect(app.toast).toHaveText('仅可输入1-365之间的整数')
  await field(app.window, '账期天数').fill('30')
  await tap(app.window, '确定')
  await tap(app.screen, /^归属销售员/)
  await choose(app, '林小梅')

  await app.loseNextAnswer('clientBaseInfoSave.ac')
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.saleEdit')
  await expect(app.screen.getByLabel('客户名称')).toHaveValue('南山小馆')
  const db = app.shops.web
  // The expected list has one entry, so a second client stored because of the lost answer would
  // fail, as would a missing tag.
  expect(idOf(app, '南山小馆').map(({ id }) => [readClient(db, id), tagsOf(db, id)])).toMatchObject(
    [
      [
        {
          cellphone: '13812345678',
          addressDetail: '广东省深圳市南山区科技园路1号',
          clientItemName: '贵宾客户',
          creditPeriodDays: 30,
          userId: 2,
        },
        [{ name: '月结' }],
      ],
    ],
  )
})

test('a change keeps what was typed through a failure, and the points earned meanwhile', async ({
  app,
}) => {
  const { id } = CLIENTS.member
  const db = app.shops.web
  // Months count from 0 here, so 3 is April: 12 April 1985.
  const birthday = Date.UTC(1985, 3, 12)
  db.update('clients', id, { birthday })
  // The messages keep a birthday of their own. It starts out equal to the client's, and clearing
  // the client's must clear this one too.
  db.run('INSERT OR REPLACE INTO smsTargets VALUES (?, ?, ?)', id, '王姐', birthday)
  await app.signIn()
  await app.open('eventmenu.clientEdit', { id })
  await tap(app.screen, '清除生日')
  await tap(app.screen, /^国家和地区代码/)
  await choose(app, '中国香港')
  await field(app.screen, '手机').fill('91234567')
  await tap(app.screen, /^性别/)
  await choose(app, '女')
  await tap(app.screen, '选择头像')
  await choosePictures(app.page, () => app.page.getByText('从相册选择').click())
  await expect(app.screen.getByRole('button', { name: '移除' })).toBeVisible()
  // A colleague changes two other fields while the form is open. Saving must not write the older
  // values of the form over them.
  db.update('clients', id, { baseScore: 4000, email: 'colleague@example.com' })

  // The request is lost before the save itself, at the check that the number is unique. What was
  // typed must still be there when the save is tapped again.
  await app.loseNextRequest('clientPhoneIsUnique.ac')
  await tap(app.screen, '保存')
  await expect(app.page.getByText(/网络连接失败/)).toBeVisible()
  await app.pressBack()
  await app.answer('还未保存', '继续编辑')
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.main')
  // The region and the number are stored as one: 00852 followed by 91234567. Score and email are
  // the colleague's, and the birthday is gone.
  expect(readClient(db, id)).toMatchObject({
    cellphone: '0085291234567',
    score: 4000,
    email: 'colleague@example.com',
    birthday: null,
  })
  expect(db.all('SELECT birthday FROM smsTargets WHERE clientId = ?', id)).toEqual([
    { birthday: null },
  ])

  await app.open('eventmenu.clientEdit', { id })
  // The form takes the stored number apart again and shows it without the region's code.
  await expect(field(app.screen, '手机')).toHaveValue('91234567')
  await expect(field(app.screen, '短信称谓')).toHaveValue('王秀英女士')
  // Removing the picture takes effect at once: nothing is saved afterwards, the step back raises
  // no question, and the stored headImg is empty.
  await tap(app.screen, '移除')
  await expect(app.toast).toHaveText('删除成功！')
  await app.pressBack()
  await app.expectState('eventmenu.main')
  expect(readClient(db, id).headImg).toBe('')

  // The messages' own birthday is not the client's, and stays when something else is changed.
  db.update('clients', id, { birthday })
  db.run('UPDATE smsTargets SET birthday = 7 WHERE clientId = ?', id)
  await app.open('eventmenu.clientEdit', { id })
  await field(app.screen, '备注').fill('爱喝茶')
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.main')
  expect(db.value('SELECT birthday FROM smsTargets WHERE clientId = ?', id)).toBe(7)
})

test('only a client without business is deleted, and the open order drops her', async ({ app }) => {
  await signInAndOpenSale(app)
  await tap(app.screen, '选择客户')
  await app.window.getByRole('searchbox').fill(CLIENTS.plain.cellphone)
  await choose(app, CLIENTS.plain.clientName)
  // The sale stays open with her on it while the edit screens below are opened over it.
  await expect(app.screen.getByLabel('客户名称')).toHaveValue(CLIENTS.plain.clientName)

  await app.open('eventmenu.clientEdit', { id: CLIENTS.debtor.id })
  await tap(app.screen, '删除')
  await app.answer('您确认要删除该客户?', '确认')
  await app.answer('不能删除已发生业务来往的客户')
  await app.pressBack()
  // After the refusal the way back leads to the open sale, not to the main screen.
  await app.expectState('eventmenu.saleEdit')

  await app.open('eventmenu.clientEdit', { id: CLIENTS.plain.id })
  await tap(app.screen, '删除')
  await app.answer('您确认要删除该客户?', '确认')
  await app.answer('删除成功')
  // Her deletion has to reach the sale underneath and empty its client field.
  await expect(app.screen.getByLabel('客户名称')).toHaveValue('')
})

test('a quotation and a shift drop a deleted client too, and are saved without her', async ({
  app,
  page,
}) => {
  // Works on the quotation and the shift alike, since both have a button beginning with 客户.
  // Searching by number leaves her to be chosen by name.
  async function chooseHer() {
    await tap(app.screen, /^客户/)
    await app.window.getByRole('searchbox').fill(CLIENTS.plain.cellphone)
    await choose(app, CLIENTS.plain.clientName)
  }
  await app.signIn()
  await app.open('eventmenu.orderQuotationEdit', {})
  await scanWithGun(page, GOODS.water.barCode)
  await expect(app.screen).toContainText('1个单品')
  await chooseHer()
  // Goods are already on the quotation when the client is set, so the app asks what to do with
  // them; this keeps them as they are.
  await app.answer('您已更换客户', '保留当前')
  await expect(app.screen).toContainText(CLIENTS.plain.clientName)
  // The shift is opened over the unsaved quotation, so both hold her when she is deleted.
  await app.open('eventmenu.changeShifts')
  await tap(app.screen, '接班')
  await tap(app.screen, /^仓库/)
  await choose(app, STOREHOUSES.main.name)
  await chooseHer()
  await expect(app.screen).toContainText(CLIENTS.plain.clientName)

  await app.open('eventmenu.clientEdit', { id: CLIENTS.plain.id })
  await tap(app.screen, '删除')
  await app.answer('您确认要删除该客户?', '确认')
  await app.answer('删除成功')
  await app.expectState('eventmenu.changeShifts')
  await tap(app.screen, '确定接班')
  await expect(app.screen).toContainText('已接班')
  // Back on the quotation, which must no longer refer to her, or saving it could not lead to the
  // list.
  await app.pressBack()
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.orderQuotation')
})

test('whoever is not told to be stopped can be sold to from her detail', async ({ app }) => {
  await app.signIn()
  await app.page.route('**/clientGet.ac*', async (route) => {
    const { objClient, ...reply } = await (await route.fetch()).json()
    // A value of undefined is left out when the reply is turned into JSON, so the app receives a
    // client without a status and must not take her for stopped.
    await route.fulfill({ json: { ...reply, objClient: { ...objClient, status: undefined } } })
  })
  await app.open('eventmenu.clientDetail', { id: CLIENTS.plain.id })
  await tap(app.screen, '销售开单')
  await expect(app.screen.getByLabel('客户名称')).toHaveValue(CLIENTS.plain.clientName)
})

test('tags are added, renamed and deleted, and a client holds twenty at most', async ({ app }) => {
  const { id } = CLIENTS.member
  const db = app.shops.web
  await app.signIn()
  await app.open('eventmenu.clientLabel')
  await tap(app.screen, '新建标签')
  // The dialog stays open after the two refusals; the third name is free and is accepted.
  for (const [name, toast] of [
    ['大户😀', '标签名称不能包含特殊字符'],
    ['月结', '该标签已存在'],
    ['大户', '新建成功'],
  ] as const) {
    await app.dialog.getByRole('textbox').fill(name)
    await app.answer('新建标签', '确认')
    await expect(app.toast).toHaveText(toast)
  }
  await app.screen.getByText('大户').click()
  await field(app.window, '名称').fill('重点客户')
  // Looks at the clients before the new name is saved. On the way back the typed name must still
  // be there, since saving it is what puts 重点客户 in the list.
  await tap(app.window, /^查看客户/)
  await expect(app.screen).toContainText('没有找到客户')
  await app.pressBack()
  await tap(app.window, '保存')
  await expect(app.screen).toContainText('重点客户')
  await app.screen.getByText('老客户').click()
  await tap(app.window, '删除')
  await app.answer('删除后对应客户将取消标记该客户标签', '确认删除')
  await expect(app.screen).not.toContainText('老客户')
  // She holds no tag from here on, so the count below starts from nothing.
  expect(tagsOf(db, id)).toEqual([])

  // Nineteen tags are given to her directly. In the window 重点客户 makes twenty, and 月结 would be the
  // twenty-first and is refused.
  for (let count = 1; count <= 19; count++) {
    const tagId = db.insert('clientTags', { name: `第${count}组` })
    db.insert('clientTagRelations', { clientId: id, tagId })
  }
  await app.open('eventmenu.clientEdit', { id })
  await tap(app.screen, /^标签/)
  for (const name of ['重点客户', '月结']) {
    await app.window.getByRole('searchbox').fill(name)
    await tick(app.window, name)
  }
  await app.answer('单个客户最多支持20个标签')
  await tap(app.window, '确定')
  await expect(app.toast).toHaveText('修改成功')
  // The refused tag does not spoil the rest: the twenty that fit are saved.
  expect(tagsOf(db, id)).toHaveLength(20)
})

test('contacts are imported, but not those who are clients already', async ({ app }) => {
  // Gives an existing client the number of the contact 高志强, so that importing him meets a client
  // who is already there.
  app.shops.web.update('clients', CLIENTS.plain.id, { cellphone: '13700137003' })
  await app.signIn()
  await app.open('eventmenu.pickFromContact')
  await tick(app.screen, '高志强')
  await tap(app.screen, /^导入/)
  await app.answer('导入 1 个联系人', '确认导入')
  await app.answer('已存在', '确认')

  // The first attempt must have cleared his tick. Otherwise this click would take it away and the
  // question below would speak of 2 contacts.
  await tick(app.screen, '高志强')
  await tick(app.screen, '物业前台')
  // The search hides the two contacts already ticked, but they still count: 2 hidden and 1 shown
  // make the 3 in the question.
  await app.screen.getByRole('searchbox').fill('139')
  await expect(app.screen.getByRole('checkbox')).toHaveCount(1)
  await tick(app.screen, '丁晓燕')
  await tap(app.screen, /^导入/)
  await app.answer('导入 3 个联系人', '确认导入')
  // Three are sent and one exists already, which leaves two. A contact that is refused does not
  // hold up the others.
  await app.answer('成功导入 2 名联系人', '确认')
  expect(idOf(app, '物业前台')).toHaveLength(1)
})

test('a refusal keeps a points rule and what was typed', async ({ app }) => {
  const db = app.shops.web
  // Puts each category under rule 2, so that what the rule covers at the end depends on which
  // boxes are unticked here.
  db.run('UPDATE clientItems SET pointRuleId = 2')
  // A mark that the save below must leave as it is; it is read again after the rule has been
  // stored.
  db.run('UPDATE pointRules SET defaultDiscountState = 1')
  await app.signIn()
  await app.open('eventmenu.clientPointList')
  await app.screen.getByText('全部客户').click()
  // The others stay ticked.
  await flip(app.screen, '全部客户')
  // With wholesale and retail unticked, 会员客户 and 贵宾客户 are left, the pair expected in the list
  // later.
  await tick(app.screen, '批发客户')
  await tick(app.screen, '零售客户')
  await tap(app.screen, /^积分折扣/)
  await tap(app.window, '添加等级')
  // The added level stands last in the window, and the fields of earlier levels have the same
  // labels.
  await field(app.window, '积分').last().fill('3000')
  await field(app.window, '折扣').last().fill('96')
  await app.window
    .getByRole('button', { name: /^客户分类改为/ })
    .last()
    .click()
  await choose(app, '贵宾客户')
  await tap(app.window, '确定')

  // One refusal for the deletion and one for the save. The form has to stay open with its values
  // after each of them.
  await refuseNext(app, 'deletePointRules.ac', '不允许删除')
  await tap(app.screen, '删除')
  await app.answer('确定要删除该客户积分吗？', '删除')
  await expect(app.toast).toHaveText('不允许删除')
  await refuseNext(app, 'saveOrUpdatePointRules.ac', '不允许保存')
  await tap(app.screen, '保存')
  await expect(app.toast).toHaveText('不允许保存')
  // Nothing is typed again before this second save, so the 3000 points and 96% in the list come
  // from what the form has kept.
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.clientPointList')
  await expect(app.screen).toContainText(/会员客户、贵宾客户.*满 3000 分 96%/)
  // Nobody was asked about the clients' own discounts.
  expect(db.value('SELECT defaultDiscountState FROM pointRules WHERE id = 2')).toBe(1)

  await tap(app.screen, '更多')
  await app.window.getByText('刷新分类和折扣').click()
  await app.answer('确定要根据客户的积分刷新')
  await expect(app.toast).toContainText('已按积分刷新')
  // Her score reaches the level of 3000 points, so the refresh gives her its discount and moves
  // her into the category it names.
  expect(readClient(app.shops.web, CLIENTS.member.id)).toMatchObject({
    discount: 96,
    clientItemName: '贵宾客户',
  })
  await tap(app.screen, '更多')
  await app.window.getByText('初始化客户积分').click()
  await app.answer('初始化积分吗')
  await expect(app.toast).toContainText('初始化积分')
  expect(readClient(app.shops.web, CLIENTS.member.id).score).toBe(0)

  // Deleting this rule leaves a single one, which the app then refuses to delete.
  await app.screen.getByText('未指定客户分类').click()
  await tap(app.screen, '删除')
  await app.answer('确定要删除该客户积分吗？', '删除')
  await expect(app.screen).not.toContainText('未指定客户分类')
  await app.settle()
  await app.screen.getByText('会员客户、贵宾客户').click()
  await tap(app.screen, '删除')
  await app.answer('至少存在一条客户积分规则！')
})

test('a first points rule chooses its goods, and is gone when left unsaved', async ({ app }) => {
  const db = app.shops.web
  db.run('DELETE FROM pointRules')
  // Lists the goods that earn no points, so a product that takes part is absent here. It counts on
  // the new rule being given id 3 although the table has been emptied.
  const leftOut = () => db.all('SELECT goodsId FROM goodsWithoutPoints WHERE pointRuleId = 3')
  await app.signIn()
  await app.open('eventmenu.clientPointList')
  await tap(app.screen, '新增积分规则')
  await tap(app.screen, /^积分商品/)
  const drinks = app.window.getByRole('listitem').filter({ hasText: '酒水饮料' })
  // Takes the whole category out first; putting water back in then raises the number shown from 0
  // to 1.
  await tap(drinks, '全部取消')
  await expect(drinks).toContainText('，0 种参与积分')
  await drinks.getByText('酒水饮料').click()
  await app.window.getByText(GOODS.water.goodsSn).click()
  await tap(app.window, '保存')
  await expect(drinks).toContainText('，1 种参与积分')
  // The choice of goods is already stored at this point, while the rule itself has not been saved.
  expect(leftOut()).toContainEqual({ goodsId: GOODS.milk.id })
  expect(leftOut()).not.toContainEqual({ goodsId: GOODS.water.id })

  await tap(app.window, '关闭')
  await app.pressBack()
  // Leaving without saving must take the rule away again, so the list is as empty as at the start.
  await app.answer('你还未保存客户积分', '确认')
  await app.expectState('eventmenu.clientPointList')
  await expect(app.screen).toContainText('还没有积分规则')
})

test('a salesperson cannot set a discount, and reads why her client was refused', async ({
  app,
}) => {
  await app.signIn('salesperson')
  // Opened with a name and no id, the form is for a new client, and the name already belongs to
  // another one.
  await app.open('eventmenu.clientEdit', { name: CLIENTS.plain.clientName })
  await tap(app.screen, /^默认折扣/)
  await expect(app.toast).toHaveText('权限不足，请联系贵公司负责人授权!')
  await tap(app.screen, '保存')
  // The reason is shown to her and the form stays open, so the name can be changed.
  await app.answer('客户名称已存在')
  await app.expectState('eventmenu.clientEdit')
})
