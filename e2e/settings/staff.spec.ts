/*
 * Takes staff, roles, stores and the user's own account through their forms, then looks from the
 * other side: a new sign-in, a sale, or the database. The tests start signed in, and those that
 * need another person go on with `signInByHand`. Several steps lose a request or an answer on
 * purpose, to see that a save is neither doubled nor wrongly reported as failed. Where a result is
 * stored after the tap that causes it, the test waits for a dialog, polls, or settles before it
 * reads.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { ACCOUNTS } from '../../backend/session/accounts'
import { hasSession, openSession } from '../../backend/session/sessions'
import type { App } from '../support/app'
import { button, choose, field, flip, tap } from '../support/controls'
import { choosePictures, scanWithGun } from '../support/devices'
import { signInByHand } from '../support/entry'
import { typePictureCode } from '../support/pictureCode'
import { lineOf, openNewSale } from '../support/sale'
import { expect, test } from '../support/test'

/**
 * Given to members in the staff forms and then used to sign in as them, which proves that the form
 * stored it.
 */
const PASSWORD = 'Till#2024a'
const { salesperson } = ACCOUNTS

/**
 * Requests a code and fills in the one that the shop has stored for this phone. The number is not
 * typed here; the window must already have it. Waiting for the countdown button makes sure that
 * the request has gone through before the table is read. Without a row the field is filled with an
 * empty string.
 */
async function typeSmsCode(app: App, phone: string) {
  await tap(app.window, '获取短信验证码')
  await expect(button(app.window, /秒后重新获取/)).toBeDisabled()
  const code = app.shops.web.value<string>('SELECT code FROM smsCodes WHERE phone = ?', phone)
  await field(app.window, '短信验证码').fill(code ?? '')
}

test.beforeEach(({ app }) => app.signIn())

test('a cashier with a copied role sells in a new store, and is refused the rest', async ({
  app,
}) => {
  // Triples the time limit, as role, store, member and sale are all made in one run.
  test.slow()
  await tap(app.screen, /员工管理/)
  await expect(app.screen).toContainText('共 3 名员工')
  await tap(app.screen, '角色权限')
  await tap(app.screen, /^销售员/)
  await expect(app.screen).toContainText('系统默认角色无法更改')
  // A default role cannot be changed, so the way to a role with fewer rights leads through a copy.
  await tap(app.screen, '复制')
  await app.page.getByText('复制为新角色').click()
  await expect(field(app.screen, '角色名称')).toHaveValue('销售员_复制')
  await field(app.screen, '角色名称').fill('收银员')
  await tap(app.screen, '客户')
  // Takes this right away from the copy, which is why the list of clients is refused to the
  // cashier later on.
  await app.screen.getByRole('checkbox', { name: '客户管理' }).click()
  // The shop stores the role but the page gets no answer. It must still report success, and the
  // count of one below shows that no second role was made on the way. The store and the member are
  // put through the same loss.
  await app.loseNextAnswer('/roleSaveOrUpdate.ac')
  await tap(app.screen, '保存')
  await app.answer('保存成功')
  await expect(button(app.screen, /^收银员/)).toHaveCount(1)
  await app.pressBack()

  await tap(app.screen, '新增员工')
  await field(app.screen, '姓名').fill('王小红')
  await tap(app.screen, /^所属门店/)
  await tap(app.window, '新增')
  await expect(app.window).toContainText('新增门店')
  await field(app.window, '名称').fill('城北分店')
  await app.loseNextAnswer('/comStoreSaveOrUpdate.ac')
  await tap(app.window, '保存')
  await app.expectState('eventmenu.comStoreDetailEdit')
  // A warehouse has come with the store, though none was entered. The sale at the end draws on it.
  await expect(app.screen).toContainText('城北分店仓库')
  await app.pressBack()
  // The new store must be chosen in the form that was left half filled, without being picked from
  // the list.
  await expect(button(app.screen, /^所属门店/)).toContainText('城北分店')
  await field(app.screen, '登录帐号').fill('xiaohong')
  await app.screen.getByLabel('登录密码').fill(PASSWORD)
  await app.screen.getByLabel('确认密码').fill(PASSWORD)
  await tap(app.screen, /^角色/)
  await choose(app, '收银员')
  await tap(app.window, '确定')
  await app.loseNextAnswer('/userSaveOrUpdate.ac')
  await tap(app.screen, '保存')
  await app.answer('新增成功')
  // One more than the 3 at the start: the lost answer has not led to a second member.
  await expect(app.screen).toContainText('共 4 名员工')

  await signInByHand(app, 'xiaohong', PASSWORD)
  await app.expectState('eventmenu.main')
  await tap(app.window, '我知道了')
  // `as const` keeps the state names as literal types; a plain array would widen them to `string`.
  for (const state of ['eventmenu.userManList', 'eventmenu.clientList'] as const) {
    await app.open(state)
    await app.answer('权限')
    await app.expectState('eventmenu.main')
  }
  await openNewSale(app)
  await scanWithGun(app.page, GOODS.water.barCode)
  await expect(lineOf(app, GOODS.water.name)).toBeVisible()
  await tap(app.screen, '出售')
  // The new store's warehouse is still empty.
  await app.answer('商品库存不足，是否继续?', '继续出售')
  // Finds the store through the document and its handler, so the result shows that the sale was
  // booked under the cashier's store. Until the sale has been stored the query finds nothing,
  // hence the poll.
  const sql = `SELECT stores.name FROM documents JOIN stores ON stores.id = storeId
    JOIN staff ON staff.id = handlerId WHERE userName = 'xiaohong' AND state = 2`
  await expect.poll(() => app.shops.web.value(sql)).toBe('城北分店')
})

test('the user is called by her new name, and finds the QR code that she has set', async ({
  app,
}) => {
  await app.open('eventmenu.userManEdit', { userId: ACCOUNTS.owner.id })
  await field(app.screen, '姓名').fill('陈大华')
  await tap(app.screen, /^个人二维码/)
  await choosePictures(app.page, () => tap(app.window, '从相册选择'))
  await expect(button(app.screen, /^个人二维码/)).toContainText('已设置')
  await tap(app.screen, '保存')
  await app.answer('修改成功')
  await app.expectState('eventmenu.main')
  await expect(app.screen).toContainText('陈大华')

  // Another device has to ask for it.
  for (const isFresh of [false, true]) {
    // The first round stays in the session that set the code, where the page may still know it.
    // The second one begins with a new sign-in.
    if (isFresh) await app.signIn()
    await tap(app.screen, '我的')
    await tap(app.screen, /我的二维码/)
    await expect(app.screen.getByRole('img', { name: '我的二维码' })).toBeVisible()
  }
})

test('her own new name stands in her next sale, and among the staff', async ({ app }) => {
  await openNewSale(app)
  await expect(app.screen).toContainText(`销售员 ${ACCOUNTS.owner.name}`)
  await app.pressBack()
  await app.open('eventmenu.accountDetail')
  await field(app.screen, '姓名').fill('陈大华')
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.main')
  await openNewSale(app)
  await tap(app.screen, /销售员 陈大华/)
  await expect(app.window).toContainText('陈大华')
  // The old name must be gone from the list of staff as well, not just from the line of the sale.
  await expect(app.window).not.toContainText(ACCOUNTS.owner.name)
})

test('a change that was given up is not saved once a slow line answers', async ({ app, page }) => {
  await app.open('eventmenu.userManEdit', { userId: salesperson.id })
  await field(app.screen, '姓名').fill('王小红')
  // A promise runs its executor at once, so `answer` is already the real resolver when the route
  // or the test uses it. The route holds the request back until then.
  let answer = () => {}
  const isTime = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/userEditGet.ac*', async (route) => {
    await isTime
    await route.continue()
  })
  // Saving first reads the record again, and that reading now hangs. The user leaves in the
  // meantime and gives up the change.
  await tap(app.screen, '保存')
  await app.pressBack()
  await app.answer('修改的内容还未保存', '放弃修改')
  await app.expectState('eventmenu.main')
  // Begins to wait before the request is released, since the reply could otherwise slip through
  // unnoticed.
  const reply = page.waitForResponse(/userEditGet/)
  answer()
  await reply
  // The name proves something only after the page has had time to act on the late reply; read
  // sooner, it would be unchanged in either case.
  await app.settle()
  const name = app.shops.web.value('SELECT name FROM staff WHERE id = ?', salesperson.id)
  expect(name).toBe(salesperson.name)
})

test('a member who is in use stays, and a page tells why', async ({ app }) => {
  await app.open('eventmenu.userManEdit', { userId: salesperson.id })
  await expect(button(app.screen, /^所属门店/)).toContainText('总店')
  await tap(app.screen, '删除')
  await app.answer('您确认要删除该员工?', '确认')
  // Two dialogs follow each other: the question before the deletion, and then the refusal, whose
  // button opens the explanation in a frame.
  await app.answer('不能删除已被使用的用户', '了解更多')
  await expect(app.page.frameLocator('iframe').getByText('已经用在单据里')).toBeVisible()
})

test('a password is reset, a number changed, and an account disabled', async ({ app }) => {
  test.slow()
  const db = app.shops.web
  const number = '13912345678'
  await app.open('eventmenu.userManEdit', { userId: salesperson.id })
  await tap(app.screen, /重置密码/)
  await app.dialog.getByPlaceholder('请输入新密码').fill(PASSWORD)
  await tap(app.dialog, '确认')
  await expect(app.toast).toContainText('密码重置成功')

  await tap(app.screen, /^手机号/)
  // The first code goes to the number in use, which is also the login name here. The second, after
  // the picture code, goes to the new number.
  await typeSmsCode(app, salesperson.userName)
  await tap(app.window, '下一步')
  await field(app.window, '新手机号').fill(number)
  await typePictureCode(app.page)
  await typeSmsCode(app, number)
  // Both losses together leave the page in doubt: the change was stored without an answer, and the
  // record cannot be read again to find out.
  await app.loseNextAnswer('/updateCellPhone.ac')
  await app.loseNextRequest('/userEditGet.ac')
  await tap(app.window, '保存')
  await expect(app.toast).toBeVisible()
  // The second try is refused, as the first has changed the number.
  await tap(app.window, '保存')
  await app.answer('修改成功')
  await expect(app.screen).toContainText(number)

  // The editor has kept up with both new lock versions.
  const session = openSession(db, salesperson.id)
  // The session opened above stands for the member being signed in elsewhere. Disabling the
  // account must end it, not just prevent new ones.
  await flip(app.screen, '员工是否启用')
  await tap(app.screen, '保存')
  await app.answer('修改成功')
  expect(hasSession(db, session)).toBe(false)

  // Only the right password learns why.
  await signInByHand(app, number, PASSWORD)
  // Signing in with the new number and the new password also shows that both changes were stored
  // before the account was disabled.
  await expect(app.page.getByText('该帐号已被停用')).toBeVisible()
})
