/*
 * Follows one withdrawal from the proxy account to its failure: both codes are checked, the money
 * leaves and the account locks, then the refund arrives. The steps build on one another, and a
 * second page supplies the text message and later declares the withdrawal failed. The balance read
 * at the start is the measure for the figures that follow.
 */
import { readAccount } from '../../backend/finance/proxyAccount'
import { button, field, tap } from '../support/controls'
import { expectFigure } from '../support/money'
import { typePictureCode } from '../support/pictureCode'
import { expect, test } from '../support/test'

/**
 * Groups thousands and always shows two decimals: 1200 becomes ¥1,200.00.
 */
const yuan = (amount: number) =>
  `¥${amount.toLocaleString('en', { minimumFractionDigits: 2, maximumFractionDigits: 2 })}`

test('a withdrawal takes both codes, locks the account, and comes back when it fails', async ({
  app,
  page,
}) => {
  await app.signIn()
  await app.open('eventmenu.accountList')
  await tap(app.screen, '代收账户')
  await app.expectState('eventmenu.proxyCollection')
  const { balance } = readAccount(app.shops.web)
  await expectFigure(app, '余额', yuan(balance))
  await tap(app.screen, '提现')
  await expect(app.window).toContainText('138****0001')
  await field(app.window, '收款账号').fill('6222020000001111')
  await field(app.window, '收款人姓名').fill('陈国华')
  await field(app.window, '提现金额').fill('1200')
  await field(app.window, '图片验证码').fill('0000')
  await tap(app.window, '获取短信验证码')
  await expect(app.toast).toHaveText('图片验证码不正确')
  await app.settle()
  await typePictureCode(page)
  await tap(app.window, '获取短信验证码')
  await expect(button(app.window, /秒后重新获取$/)).toBeDisabled()

  const smsCode = field(app.window, '短信验证码')
  await smsCode.fill('99999')
  await tap(app.window, '确认提现')
  await expect(app.toast).toHaveText('短信验证码不正确')
  // A wrong text code empties its own field only; the picture code stays.
  await expect(smsCode).toHaveValue('')
  await expect(field(app.window, '图片验证码')).not.toHaveValue('')

  const outside = await page.context().newPage()
  await outside.goto(new URL('/outside', app.address).href)
  const message = await outside.getByText('提现验证码').innerText()
  await app.pressBack()
  await expect(app.window).toHaveCount(0)
  await tap(app.screen, '提现')
  // The reopened window shows no picture code, yet the request below must still carry a verifyCode
  // that is not empty.
  await expect(field(app.window, '图片验证码')).toHaveValue('')
  await smsCode.fill(/验证码是 (\d+)/.exec(message)?.[1] ?? '')
  await app.loseNextAnswer('/applyCashWithSmsCode.ac')
  // Waiting begins before the tap, or the request could slip by.
  const applied = page.waitForRequest('**/applyCashWithSmsCode.ac*')
  await tap(app.window, '确认提现')
  expect((await applied).postDataJSON()).toHaveProperty('verifyCode', expect.stringMatching(/./))
  await app.answer('提现申请提交成功,请耐心等待审核!')
  await expect(app.screen.locator('.list-row').first()).toContainText('待审核')
  // Taken once, although the answer to the application was lost.
  await expectFigure(app, '余额', yuan(balance - 1200))
  await tap(app.screen, '提现')
  await expect(app.toast).toHaveText('账户已锁定，提现处理完成后才能再次提现！')

  await outside.reload()
  await outside.getByRole('button', { name: '提现失败' }).click()
  await expect(outside.getByText('金额已退回')).toBeVisible()
  await app.pressBack()
  await tap(app.screen, '代收账户')
  await app.screen.getByRole('tab', { name: '账户流水' }).click()
  await expect(app.screen.locator('.list-row').first()).toContainText('提现失败退款')
  await expectFigure(app, '余额', yuan(balance))
})
