/*
 * Drives the home screen in a browser through the app fixture: shortcuts, layout choice and what
 * remains after signing out. A test that needs other shortcuts writes them into the staff row
 * first and signs in afterwards, so that the page starts from them. The outcome is read from the
 * screen or from the name of the state reached.
 */
import { PAY_CODES } from '../../backend/documents/trades'
import { ACCOUNTS } from '../../backend/session/accounts'
import type { App } from '../support/app'
import { button as buttonIn, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { expect, test } from '../support/test'

/**
 * The name must open the label and end at a space or the label's end, so a button may carry more
 * text after its name, but a longer word that begins the same does not match.
 */
const button = (app: App, name: string) => buttonIn(app.screen, new RegExp(`^${name}( |$)`))
const shortcutNames = (app: App) =>
  app.screen.getByRole('region', { name: '常用功能' }).locator('.shortcut__name')

function storeShortcuts(app: App, account: keyof typeof ACCOUNTS, mobileHomeCfg: string | null) {
  app.shops.web.update('staff', ACCOUNTS[account].id, { mobileHomeCfg })
}

test('a stored shortcut is shown without its right, and refused when tapped', async ({ app }) => {
  await app.signIn('salesperson')
  await button(app, '结算账户').click()
  await app.answer('权限不足，请联系贵公司负责人授权')
  await app.expectState('eventmenu.main')
})

test('the sale editor is loaded while the user looks at home', async ({ app, page }) => {
  // The wait starts before signing in, because the file may arrive while signIn is still running.
  const editorLoads = page.waitForResponse(/SaleEdit-[^/]+\.js/)
  await app.signIn()
  await editorLoads
  await app.expectState('eventmenu.main')
})

test('shortcuts lead to one page of a screen, or out of the app', async ({ app }) => {
  // The stored order is the shown order: 48 is 直播卖货 and 32 is 客户关怀, with 全部功能 following the stored
  // ones.
  storeShortcuts(app, 'owner', '48,32')
  await app.signIn()
  await expect(shortcutNames(app)).toHaveText(['直播卖货', '客户关怀', '全部功能'])
  await button(app, '直播卖货').click()
  await app.answer('直播卖货需要前往微信小程序后台设置直播', '取消')
  await button(app, '客户关怀').click()
  await app.expectState('eventmenu.aiAssistant')
})

test('default shortcuts follow the certificate and the rights', async ({ app }) => {
  storeShortcuts(app, 'salesperson', null)
  await app.signIn('salesperson')
  await expect(shortcutNames(app)).toHaveText(['客户管理', '全部功能'])
})

test('the chosen layout comes back after a reload', async ({ app, page }) => {
  await app.signIn()
  const saved = page.waitForResponse(/saveOrUpdateUserConfigNew/)
  await button(app, '切换旧版').click()
  // Reloading before the reply could cut the save off, and the old layout would come back.
  await saved
  await page.reload()
  await expect(button(app, '切换新版')).toBeVisible()
})

test('after signing out, nothing of the owner shows in the demonstration', async ({
  app,
  page,
}) => {
  await app.signIn()
  // She leaves while a client has yet to confirm his payment.
  await app.open('eventmenu.cash')
  await tap(app.screen, '8')
  await scanWithGun(page, PAY_CODES.waitsForEver)
  await expect(app.screen).toContainText('等待用户付款')
  await app.pressBack()
  await button(app, '菜单').click()
  await app.window.getByRole('button', { name: '退出登录' }).click()
  await app.answer('确定要退出当前帐号吗？', '退出登录')
  await app.expectState('signin')

  await app.screen.getByRole('button', { name: '体验' }).click()
  await expect(app.screen).toContainText('Corvio体验店')
  await expect(page.locator('body')).not.toContainText('国华')
  await app.open('eventmenu.cash')
  // The 8 typed before leaving must not carry over into the demonstration's till.
  await expect(app.screen.getByRole('status')).toContainText('¥0.00')

  await page.reload()
  await app.goToSignIn()
  // The sign-in form still offers the owner's name after the visit to the demonstration.
  await expect(app.screen.getByRole('textbox').first()).toHaveValue(ACCOUNTS.owner.userName)
})
