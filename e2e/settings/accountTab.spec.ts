/*
 * Walks through what is reached from the account tab: bulletins, complaints, storage, system
 * reset, account deletion, sign-in data and personal settings. The tests work through the screens
 * and compare the outcome with the shop's tables, and where the maker's service has to act, a
 * second page of the same browser plays that part. Several tests lose a request or its answer on
 * purpose, to check that trying again neither doubles nor drops anything.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { ACCOUNTS } from '../../backend/session/accounts'
import type { App } from '../support/app'
import { button, choose, field, flip, tap } from '../support/controls'
import { choosePictures, scanWithGun } from '../support/devices'
import { lineOf, openNewSale } from '../support/sale'
import { expect, test } from '../support/test'

async function openFromTab(app: App, ...entries: string[]) {
  await tap(app.screen, '我的')
  // Each entry is used as a regular expression and tapped in the given order, so a caller can
  // anchor one with ^ to tell similar labels apart.
  for (const entry of entries) await tap(app.screen, new RegExp(entry))
}

async function addPicture(app: App) {
  await tap(app.screen, '上传图片')
  await choosePictures(app.page, () => tap(app.window, '从相册选择'))
}

/** Fills in one form of the maker's service, and gives its section. */
async function asService(app: App, label: string, text: string, action: string) {
  const page = await app.page.context().newPage()
  await page.goto(new URL('/outside', app.address).href)
  const desk = page.getByRole('region', { name: 'Tavrel客服' })
  // Counted before the action, while the case still stands on the desk. The number is what the
  // function returns, so a caller can check how many pictures came through.
  const pictures = await desk.getByRole('img').count()
  await desk.getByLabel(label).fill(text)
  await tap(desk, action)
  await expect(desk.getByRole('status')).toBeVisible()
  await page.close()
  return pictures
}

/**
 * The text goes into the statement as it is, so a caller may add a WHERE clause after the table
 * name.
 */
const count = (app: App, table: string) => app.shops.web.value(`SELECT count(*) FROM ${table}`)

async function typeSmsCode(app: App) {
  // The countdown shows that a code has been requested; only then is it read from the shop's
  // table.
  await expect(app.screen).toContainText('秒后重新获取')
  await field(app.screen, '验证码').fill(app.shops.web.value('SELECT code FROM smsCodes') ?? '')
}

test('a bulletin is published once, and a colleague reads it, cleaned', async ({ app }) => {
  await app.signIn()
  await openFromTab(app, '设置与帮助', '公司公告', '新增')
  await field(app.screen, '标题').fill('春节营业时间')
  await field(app.screen, '内容').fill('初一至初三 <休息>')
  await addPicture(app)
  await expect(button(app.screen, '查看图片')).toBeVisible()
  // The bulletin is published but the app does not learn of it. The list must still show it
  // exactly once.
  await app.loseNextAnswer('/publishBulletin.ac')
  await tap(app.screen, '发布')
  await app.answer('您确认要发布该公告？', '确认')
  await expect(button(app.screen, '发布')).toBeHidden()
  await app.pressBack()
  await expect(app.screen.getByText('已发布')).toHaveCount(1)

  // This markup is added to the stored messages behind the editor's back. The reader must lose the
  // form field and the onerror attribute, but keep the typed angle brackets as text and the
  // uploaded picture.
  const harmful = '<form><input></form><img src="data:," onerror="document.body.remove()">'
  app.shops.web.run('UPDATE messages SET content = content || ?', harmful)
  await app.signIn('salesperson')
  await openFromTab(app, '1条未读', '公司公告', '春节营业时间')
  await expect(app.window).toContainText('初一至初三 <休息>')
  await expect(app.window.locator('img[src*="/bulletin/"]')).toHaveCount(1)
  await expect(app.window.locator('input, [onerror]')).toHaveCount(0)
  await expect
    .poll(() => count(app, `messages WHERE isRead = 0 AND userId = ${ACCOUNTS.salesperson.id}`))
    .toBe(0)
})

test('a complaint needs its picture, and is answered', async ({ app }) => {
  await app.signIn()
  await openFromTab(app, '沈佳', '评价或投诉')
  await field(app.screen, '内容').fill('三天没有回复我的消息，电话也不接')
  await addPicture(app)
  // Removing the only picture must bring the requirement back, so the first submission is refused.
  await tap(app.screen, '删除图片')
  await tap(app.screen, '提交')
  await expect(app.toast).toHaveText('请上传图片')
  await addPicture(app)
  await expect(button(app.screen, '查看图片')).toBeVisible()
  await tap(app.screen, '提交')
  await app.expectState('eventmenu.feedbackList')

  // One picture reaches the service: the second upload, without the one that was removed before.
  expect(await asService(app, '回复内容', '已为您更换顾问', '回复')).toBe(1)
  await app.pressBack()
  await tap(app.screen, '我的反馈')
  await expect(app.screen).toContainText(/顾问投诉.*客服回复：已为您更换顾问/)
})

test('an upload beyond the quota stops, and is not told as a failure', async ({ app }) => {
  await app.signIn()
  // 0.001 MB is about a thousand bytes, too little for the picture uploaded below.
  await asService(app, '总空间（MB）', '0.001', '设置空间')
  const before = count(app, 'pictures')
  await app.open('eventmenu.feedback')
  await addPicture(app)
  await app.answer('存储空间不足', '查看空间')
  await app.expectState('eventmenu.storageSpace')
  // The question about space is all she is told; no failure message may follow, and no picture may
  // be stored.
  await expect(app.toast).toBeHidden()
  expect(count(app, 'pictures')).toBe(before)
})

test('a picture goes up though the space is not told, and is taken again from the history', async ({
  app,
}) => {
  await app.signIn()
  await app.open('eventmenu.bulletinEdit')
  await field(app.screen, '标题').fill('盘点通知')
  // Without an answer about the free space the app cannot check it beforehand, and the upload has
  // to go ahead all the same.
  await app.loseNextRequest('/getStorageSpace.ac')
  await addPicture(app)
  await expect(button(app.screen, '查看图片')).toBeVisible()
  await tap(app.screen, '保存')
  await tap(app.screen, '新增')
  await expect(field(app.screen, '标题')).toHaveValue('')
  await field(app.screen, '标题').fill('盘点改期')
  await tap(app.screen, '保存')
  // The delete button marks the second bulletin as stored. From then on the highest id is its own.
  await expect(button(app.screen, '删除')).toBeVisible()

  // A colleague adds a picture, and removes it again, while the bulletin is open here.
  const db = app.shops.web
  const bulletinId = db.value<number>('SELECT MAX(id) FROM bulletins') ?? 0
  // Only the first bulletin has a picture so far, so this copies exactly one row to the second.
  db.run(
    'INSERT INTO bulletinPictures (bulletinId, imgId) SELECT ?, imgId FROM bulletinPictures',
    bulletinId,
  )
  await tap(app.screen, '保存')
  await expect(button(app.screen, '查看图片')).toBeVisible()
  db.run('DELETE FROM bulletinPictures WHERE bulletinId = ?', bulletinId)
  await tap(app.screen, '保存')
  await expect(button(app.screen, '查看图片')).toBeHidden()
  // What remains is the picture of the first bulletin. The save must not have put back the one the
  // colleague removed.
  expect(count(app, 'bulletinPictures')).toBe(1)

  await tap(app.screen, /公告历史图库/)
  await app.window.getByText('图片 1').click()
  // One of five places is taken, which leaves four. Removing the picture below makes it five
  // again.
  await expect(app.window).toContainText('还可选择 4 张')
  expect(count(app, 'bulletinPictures')).toBe(2)
  await tap(app.window, '删除图片')
  await app.answer('是否确认删除？', '确认删除')
  await expect(app.window).toContainText('还可选择 5 张')
})

test('a reset asks four times, clears what was ticked and signs out', async ({ app }) => {
  // The clock must be in place before the app sets its timers, so that the waiting time of the
  // reset can be run through at once.
  await app.page.clock.install()
  await app.signIn()
  await openFromTab(app, '设置与帮助', '系统重置')
  await flip(app.screen, '客户资料')
  // The first text has a trailing space and must be refused, which shows that the words are
  // compared exactly. The tick has to be set anew for the second try.
  for (const typed of ['确认清除 ', '确认清除']) {
    await flip(app.screen, '我已知晓')
    await app.dialog.getByRole('textbox').fill(typed)
    await app.answer('无法恢复', '确认')
    if (typed.endsWith(' ')) await app.answer('输入错误，请重新选择！')
  }
  await tap(app.screen, '重置系统')
  await expect(button(app.window, /确认\d+秒/)).toBeDisabled()
  // Ten seconds pass on the installed clock, and the countdown on the button gives way to a plain
  // confirmation.
  await app.page.clock.runFor(10_000)
  await tap(app.window, '确认')
  await app.answer('138****0001', '好')
  await typeSmsCode(app)
  await tap(app.screen, '确认重置')
  await app.answer('草稿单', '确认')
  await app.answer('确认是否清除？', '确认')
  await app.answer('系统重置中')
  await app.expectState('signin')
  // Ticking the client data empties the documents along with the clients, while the goods, which
  // were not ticked, stay.
  expect([count(app, 'documents'), count(app, 'clients')]).toEqual([0, 0])
  expect(count(app, 'skus')).toBeGreaterThan(0)
})

test('a deletion is asked for and withdrawn', async ({ app }) => {
  await app.signIn()
  await openFromTab(app, ACCOUNTS.owner.name, '注销账号')
  const reason = field(app.screen, '请填写注销原因：')
  // The & and # have a meaning in web addresses and forms, so they show whether the reason is sent
  // and returned unharmed.
  await reason.fill('转行 & 关店 #1')
  await tap(app.screen, '获取验证码')
  await typeSmsCode(app)
  await tap(app.screen, '确认注销')
  await app.answer('是否注销账号？', '确认')
  await expect(app.screen).toContainText('已提交注销')
  await expect(reason).toHaveValue('转行 & 关店 #1')

  // A withdrawal whose answer is lost holds. She asks for the deletion again, elsewhere.
  await app.loseNextAnswer('/cancelLogout.ac')
  await tap(app.screen, '撤回账号注销')
  await app.answer('是否撤回注销？', '确认')
  await expect(button(app.screen, '确认注销')).toBeEnabled()
  await expect(reason).toHaveValue('')
  // The exact match leaves out the field's label, which ends in a colon, and looks only for the
  // complaint about an empty reason. A cleared form must not greet her with it.
  await expect(app.screen.getByText('请填写注销原因', { exact: true })).toHaveCount(0)
  await app.pressBack()
  // Puts the request back in force directly in the books, as if it had been made on another
  // device.
  app.shops.web.run('UPDATE accountDeletion SET state = 1')
  await tap(app.screen, /^注销账号/)

  await tap(app.screen, '撤回账号注销')
  await app.answer('是否撤回注销？', '确认')
  // The phone number cannot be fetched this time. The form must still open ready for use, without
  // the earlier reason.
  await app.loseNextRequest('/myInfoJson.ac')
  await tap(app.screen, /^注销账号/)
  await expect(app.toast).toContainText('获取注册人手机号失败!')
  await expect(button(app.screen, '确认注销')).toBeEnabled()
  await expect(reason).toHaveValue('')

  await reason.fill('还是要关店')
  await field(app.screen, '验证码').fill('1')
  await tap(app.screen, '确认注销')
  await app.answer('是否注销账号？', '确认')
  await expect(app.toast).toContainText('验证码')
  // Leaves time for a late refresh, which would wipe the reason if the refused request were
  // treated like a successful one.
  await app.settle()
  await expect(reason).toHaveValue('还是要关店')
})

test('the remembered sign-in outlives a new account name and password', async ({ app }) => {
  await app.signIn()
  await openFromTab(app, ACCOUNTS.owner.name, '^帐号')
  await field(app.screen, '帐号').fill('guohua')
  await tap(app.screen, '保存')
  await tap(app.screen, /修改登录密码/)
  await app.screen.getByLabel('当前密码').fill(ACCOUNTS.owner.password)
  await app.screen.getByLabel('新密码').fill('Guohua#2027')
  await tap(app.screen, '保存')
  await expect(app.toast).toHaveText('密码修改成功')
  await expect(app.screen).toContainText('guohua')
  // Leaving the page and starting again drops all that was in memory. Reaching the main screen
  // without signing in rests on what the browser has stored.
  await app.page.goto('about:blank')
  await app.start()
  await app.expectState('eventmenu.main')
})

test('a personal setting holds for the next sale, and keeps the others', async ({ app }) => {
  await app.signIn()
  await openFromTab(app, '设置与帮助', '个人设置')
  await flip(app.screen, '扫码开单时先设置')
  await tap(app.screen, /小程序类型/)
  await choose(app, '自有小程序')
  await flip(app.screen, '相册动态报表推送')
  // One part of the save fails, so the screen stays open and must keep the choices for the second
  // attempt.
  await app.loseNextRequest('/savePushConfig.ac')
  await tap(app.screen, '保存')
  await expect(app.screen).toContainText(/分享销售单（电子小票）\s*自有小程序/)
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.accountMain')
  const sql = `SELECT configValue FROM userConfig WHERE userId = 1 AND configKey = 'businessConfig'`
  const stored = JSON.parse(app.shops.web.value(sql) ?? '')
  // The one choice on screen is stored under two keys. The last price setting was not touched and
  // must survive beside them.
  const program = { shareElectronicTicket: 'deposit', wxaType: 'deposit' }
  expect(stored).toMatchObject({ defaultLastPrice: 1, ...program })

  await app.pressBack()
  await tap(app.screen, '首页')
  await openNewSale(app)
  await scanWithGun(app.page, GOODS.water.barCode)
  // The setting switched on above takes effect here: the scanned item opens a window first and
  // joins the order only once that is confirmed.
  await expect(app.window).toContainText(GOODS.water.name)
  await tap(app.window, '确定')
  await expect(lineOf(app, GOODS.water.name)).toBeVisible()
})
