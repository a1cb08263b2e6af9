/*
 * Takes a user through registration and sign-in by typing and tapping in the shown screen or its
 * topmost window. The steps share nothing but the app, so each relies on the one before having led
 * to its fields; only `signInByHand` starts the app afresh.
 */
import { expect } from '@playwright/test'
import type { App } from './app'
import { field, tap } from './controls'
import { typePictureCode } from './pictureCode'

export const typeNumber = (app: App, phone: string) =>
  app.screen.getByPlaceholder('请填写手机号').fill(phone)

export async function passCaptcha(app: App) {
  await typePictureCode(app.page)
  await tap(app.window, '确定')
}

/** Types the code of the latest message, as `/outside` shows it. */
export async function typeSentCode(app: App) {
  const codeField = app.screen.getByPlaceholder('请输入短信验证码')
  await expect(codeField).toBeVisible()
  const outside = await (await app.page.request.get(`${app.address}/outside`)).text()
  // From "验证码是 4821" this takes 4821. Without a match the field is filled with nothing, and no
  // error is raised here.
  await codeField.fill(/验证码是 (\d+)/.exec(outside)?.[1] ?? '')
}

export async function fillInDetails(app: App, shopType: string, password: string) {
  await app.expectState('registerInfo')
  await field(app.screen, '密码').fill(password)
  await tap(app.screen, shopType)
  await tap(app.screen, '食品酒水')
}

/** Answers what home asks a new owner, and closes the guide. */
export async function nameShop(app: App, shop: string, owner: string) {
  await field(app.window, '店铺名称').fill(shop)
  await field(app.window, '联系人').fill(owner)
  await tap(app.window, '保存')
  await tap(app.window, '我知道了')
}

/** On a phone that knows nobody yet. */
export async function signInByHand(app: App, userName: string, password: string) {
  // Storage belongs to the app's origin, so it must be cleared before the page leaves for
  // `about:blank`.
  await app.page.evaluate(() => [localStorage, sessionStorage].forEach((kept) => kept.clear()))
  await app.page.goto('about:blank')
  // Without an account, an empty user name is planted.
  await app.startAsKnown()
  await app.goToSignIn()
  await app.screen.getByPlaceholder('手机号或帐号').fill(userName)
  await app.screen.locator('[type=password]').fill(password)
  await app.screen.locator('[type=password]').press('Enter')
  await app.answer('登录前，请阅读并同意', '同意')
}
