/*
 * Covers signing in, staying signed in, and losing the session, together with what the user must
 * not lose on the way. submit fills in the form and presses Enter; signInByHand also answers the
 * question for consent, so it fits where the box is not ticked yet. To reach the form with an
 * account already remembered, several tests sign in, lose the next request and reload, so that the
 * sign-in at the start fails. Sessions and passwords are changed directly in the database to play
 * the back end or another phone.
 */
import { DMS_FILES } from '@/foundation/core/commonDataInterface/dmsFiles'
import { passwordDigest, standInPasswordForm } from '@/foundation/core/password'
import { ACCOUNTS } from '../../backend/session/accounts'
import { hashPassword } from '../../backend/session/passwords'
import type { App } from '../support/app'
import { field, tap } from '../support/controls'
import { expect, test } from '../support/test'

const { owner, salesperson } = ACCOUNTS

/**
 * The name is matched exactly, as 登录 would otherwise also find longer names that contain it.
 */
const button = ({ screen }: App, name: string) => screen.getByRole('button', { name, exact: true })
const passwordField = ({ screen }: App) => screen.getByPlaceholder('请输入密码')
const consentBox = ({ screen }: App) => screen.getByRole('checkbox')
/**
 * Reads the key as a property, which gives undefined where getItem would give null. The check that
 * a draft is gone relies on that.
 */
const stored = ({ page }: App, key: string) => page.evaluate((name) => localStorage[name], key)

async function submit(app: App, { userName, password }: { userName: string; password: string }) {
  await app.screen.getByPlaceholder('手机号或帐号').fill(userName)
  await passwordField(app).fill(password)
  await passwordField(app).press('Enter')
}

async function signInByHand(app: App, account: { userName: string; password: string }) {
  await submit(app, account)
  await app.answer('登录前，请阅读并同意', '同意')
}

test('a new user reads the terms, sees the guide once, and stays signed in', async ({
  app,
  page,
}) => {
  await app.start()
  await app.dialog.getByText('《Tavrel隐私保护协议》').click()
  await expect(page.frameLocator('iframe').getByText('二、手机权限')).toBeVisible()
  await app.pressBack()
  await app.answer('欢迎使用TavrelCorvio', '同意')

  // Four taps lead from the first page of the guide to the one with the start button.
  for (let turn = 0; turn < 4; turn++) await button(app, '下一页').click()
  await button(app, '开始使用').click()
  await expect(consentBox(app)).not.toBeChecked()

  // The guide has been finished, so after this reload the way to the sign-in is open without it.
  await page.reload()
  await app.goToSignIn()
  await consentBox(app).locator('.van-icon').click()
  // The box is ticked by now, so plain submit is enough and no question for consent comes up.
  await submit(app, owner)
  await app.expectState('eventmenu.main')
  // Turns both stores into one text, keys and values alike, so the password is found wherever it
  // might have been kept as typed.
  expect(await page.evaluate(() => JSON.stringify([localStorage, sessionStorage]))).not.toContain(
    owner.password,
  )

  await page.reload()
  await app.expectState('eventmenu.main')
})

test('without consent nothing is sent, and agreeing continues the sign-in', async ({ app }) => {
  await app.start()
  await app.answer('欢迎使用TavrelCorvio', '不同意')
  await button(app, '跳过').click()
  await app.goToSignIn()

  await submit(app, owner)
  await app.answer('登录前，请阅读并同意', '不同意')
  await expect(consentBox(app)).not.toBeChecked()
  // The session table is still empty after the refusal, so no sign-in has got through.
  expect(app.shops.web.value('SELECT count(*) FROM session')).toBe(0)

  await signInByHand(app, owner)
  await app.expectState('eventmenu.main')
})

test('a wrong password is told, emptied and not tried again by itself', async ({ app, page }) => {
  await app.signIn()
  // The app signs in by itself after a reload. Losing that request brings up the form while the
  // account is still remembered.
  await app.loseNextRequest('/login.ac')
  await page.reload()
  await app.goToSignIn()

  await signInByHand(app, { ...owner, password: 'mistyped' })
  await app.answer(/登录失败.*帐号或密码错误/)
  await expect(passwordField(app)).toHaveValue('')

  // Had the mistyped password been kept and tried again, another failure would show here. The user
  // name stays, as it was typed correctly once.
  await page.reload()
  await app.goToSignIn()
  await expect(app.screen.getByPlaceholder('手机号或帐号')).toHaveValue(owner.userName)
})

for (const path of ['/login.ac', '/userAccResource.ac']) {
  test(`losing ${path} ends in a message and a button that works again`, async ({ app, page }) => {
    await app.signIn()
    // The first loss hits the sign-in at the start and leads to the form; the second, below, hits
    // the one made by hand.
    await app.loseNextRequest(path)
    await page.reload()
    await app.goToSignIn()

    await app.loseNextRequest(path)
    await signInByHand(app, owner)
    await expect(app.toast).toContainText('网络连接失败')
    // The fields are still filled and consent was given with the first attempt, so the button
    // alone is enough.
    await button(app, '登录').click()
    await app.expectState('eventmenu.main')
  })
}

test('unsaved orders stay until another user has signed in', async ({ app, page }) => {
  const draft = 'backUpGoodsData_1001_1'
  await app.signIn()
  // Puts a draft on the device in the owner's name. Her own reload must leave it there.
  await page.evaluate((key) => localStorage.setItem(key, 'order'), draft)
  await page.reload()
  await app.expectState('eventmenu.main')

  await app.loseNextRequest('/login.ac')
  await page.reload()
  await app.goToSignIn()
  // A failed attempt by somebody else is no change of user yet, so the draft has to survive it.
  await signInByHand(app, { ...salesperson, password: 'mistyped' })
  await app.answer('帐号或密码错误')
  expect(await stored(app, draft)).toBe('order')

  await submit(app, salesperson)
  await app.expectState('eventmenu.main')
  // Home may show before the draft is removed, hence the poll.
  await expect.poll(() => stored(app, draft)).toBeUndefined()
})

test('a session that the back end has ended leads to signing in', async ({ app }) => {
  await app.signIn()
  await app.settle()
  // Ends all sessions in the database while the page still believes that it is signed in.
  app.shops.web.run('DELETE FROM session')
  // Home may ask for something by itself first, and is gone then.
  await button(app, '切换旧版').evaluateAll(([toggle]: HTMLElement[]) => toggle?.click())
  await app.expectState('signin')
  await expect(app.toast).toContainText('登录已失效')
})

test('what was typed outlasts the session in which it was begun', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.goodEdit')
  await field(app.screen, '商品名称').fill('桂花乌龙')
  // Requests still under way would meet the ended session first, and the notice would then not
  // come from the save.
  await app.settle()
  app.shops.web.run('DELETE FROM session')
  await button(app, '保存').click()
  await app.answer('登录已失效', '重新登录')
  await expect(app.toast).toContainText('已重新登录')
  // Signing in again does not repeat the save; the user taps once more. A count of 1 shows that
  // the refused attempt booked nothing.
  await button(app, '保存').click()
  await app.expectState('eventmenu.main')
  expect(app.shops.web.value("SELECT count(*) FROM goods WHERE name LIKE '桂花乌龙%'")).toBe(1)
})

test('what was typed outlasts a password that was changed on another phone', async ({
  app,
  page,
}) => {
  const db = app.shops.web
  await app.signIn()
  await app.open('eventmenu.goodEdit')
  await field(app.screen, '商品名称').fill('桂花乌龙')
  await app.settle()
  // Prepares the new password with the app's own functions before hashing it like the back end, so
  // that typing it later matches the stored hash.
  const newHash = hashPassword(standInPasswordForm(passwordDigest('Corvio#456')))
  db.run('UPDATE staff SET passwordHash = ? WHERE id = ?', newHash, owner.id)
  db.run('DELETE FROM session')
  await button(app, '保存').click()
  await app.answer('登录已失效', '重新登录')
  // The app first tries the password it remembers, which is the old one by now. The refusal leads
  // to a field in a window above the editor, so the typed name stays.
  await expect(app.window).toContainText('帐号或密码错误')
  const password = field(app.window, '密码')
  // The old password typed by hand is refused as well, and the window must stay open for another
  // try.
  await password.fill(owner.password)
  await tap(app.window, '登录')
  await expect(app.toast).toContainText('帐号或密码错误')
  await password.fill('Corvio#456')
  await tap(app.window, '登录')
  await expect(app.toast).toContainText('已重新登录')
  await button(app, '保存').click()
  await app.expectState('eventmenu.main')
  expect(db.value("SELECT count(*) FROM goods WHERE name LIKE '桂花乌龙%'")).toBe(1)
  // Coming back to home shows that the new password took the place of the remembered one.
  await page.reload()
  await app.expectState('eventmenu.main')
})

test('neither a service that refuses her nor a lost layout keeps her out', async ({
  app,
  page,
}) => {
  await page.route('**/cloud/**', (route) => route.fulfill({ status: 401, json: {} }))
  // The wait is created before the start, so that a refusal during loading is not missed.
  const isRefused = page.waitForResponse(/\/cloud\//)
  await app.loseNextRequest('/getUserConfig.ac')
  await app.startAsKnown('owner')
  await isRefused
  await app.settle()
  // With the layout lost, home still opens, in the form that offers 切换新版. In the test of the ended
  // session it offers 切换旧版.
  await expect(button(app, '切换新版')).toBeVisible()
})

test("no screen opens on default settings when the company's were lost", async ({ app, page }) => {
  // No limit is given, so each attempt fails until unrouteAll. A lock screen opened on default
  // settings would not reflect what the company has set.
  await page.route('**/getCompanyConfigJson.ac', (route) => route.abort())
  await app.startAsKnown('owner')
  await expect(app.open('gestureLock', { type: 'set' })).rejects.toThrow('网络连接失败')

  await page.unrouteAll()
  await button(app, '数据没有加载出来，点击重试').click()
  await expect(app.screen).toContainText('国华百货批发部')
  await app.open('gestureLock', { type: 'set' })
  await app.expectState('gestureLock')
})

test('settings that were lost are asked for again, and a retail shop sells at its checkout', async ({
  app,
  page,
}) => {
  // loseTree(1) blocks one request and lets the next through; without a number the block stays
  // until unrouteAll.
  const loseTree = (times?: number) =>
    page.route(`**/${DMS_FILES.industryTree[0]}.json*`, (route) => route.abort(), { times })
  async function sell() {
    await app.expectState('eventmenu.main')
    await button(app, '开销售单').click()
    await app.expectState('eventmenu.saleEditForRetail')
  }
  await loseTree(1)
  await app.loseNextRequest('/getBarpayConfig.ac')
  // The lost request gets no response, so what is awaited here can only come from asking again.
  const isScanPayKnown = page.waitForResponse(/getBarpayConfig\.ac/)
  await app.startAsKnown('retailer')
  await sell()
  await isScanPayKnown

  // The tree does not arrive at all this time, and the retail editor must open nevertheless.
  await loseTree()
  await page.reload()
  await sell()

  await page.unrouteAll()
  // The list is answered here, but with a refusal, which takes another path than a request that
  // fails.
  const refusal = { json: { statusCode: 0, content: '系统繁忙' } }
  await page.route('**/getCompanyConfigList.ac*', (route) => route.fulfill(refusal))
  await page.reload()
  await sell()
})

test('a link waits for the sign-in, opens once, and runs no script', async ({ app, page }) => {
  const openLink = (link: string) => page.evaluate((url) => window.handleOpenURL(url), link)
  await app.startAsKnown()
  await app.goToSignIn()
  // Nobody is signed in yet, so the link has to be kept until she is.
  await openLink(`corvio://iniframe/${app.address}/site/help/terms.html`)
  await signInByHand(app, owner)
  await expect(page.frameLocator('iframe').getByText('一、服务内容')).toBeVisible()

  await page.reload()
  // Home and not the help page comes up after the reload, so the link was used up when it opened.
  await app.expectState('eventmenu.main')
  // The address after the prefix is a script. It must end in the notice, with home still in place.
  await openLink('corvio://inappbrowser/javascript:alert(1)')
  await expect(app.toast).toContainText('无法打开这个链接')
  await app.expectState('eventmenu.main')
})

test('the back button on home asks before leaving', async ({ app, page }) => {
  await app.signIn()
  await app.pressBack()
  await app.answer('您确定要退出TavrelCorvio吗？', '取消')
  await app.expectState('eventmenu.main')

  await app.pressBack()
  await app.answer('您确定要退出TavrelCorvio吗？', '退出')
  // Leaving the app ends on a blank page in the browser.
  await expect(page).toHaveURL('about:blank')
})
