/*
 * Walks through the ways into the app for people who cannot simply sign in: registering with a
 * text, a voice call or the SIM card, and replacing a forgotten password. Each test types into the
 * real screens, while the codes, tokens and outcomes are taken from or checked in the databases
 * behind app.shops. A new company gets a database of its own, company2001 being the first, next to
 * the existing shop in web. Lost requests and answers are mixed in, to show that the same button
 * can be pressed again.
 */
import { installFakePhone } from '@/foundation/plugins/phone/fakePhone'
import { ACCOUNTS } from '../../backend/session/accounts'
import { issueLoginToken } from '../../backend/session/entry/registration'
import type { App } from '../support/app'
import { button, field, tap } from '../support/controls'
import { fillInDetails, nameShop, passCaptcha, typeNumber, typeSentCode } from '../support/entry'
import { typePictureCode } from '../support/pictureCode'
import { addByTap, chooseClient, expectDue } from '../support/sale'
import { expect, test } from '../support/test'

const PHONE = '13612345678'
const PASSWORD = 'Shop#2024a'

/** Whatever the cloud calls a new company, its owner is asked for the name. */
const nameAsTheCloudDoes = ({ shops }: App) =>
  shops.company2001?.run(`UPDATE company SET comName = '新商户'`)

test('a stranger registers and makes her first sale, and the old shop is untouched', async ({
  app,
  page,
}) => {
  // Triples the time limit, as registration, set-up and a first sale all happen in this one test.
  test.slow()
  // One row with three counts, so the same query can be compared as a whole for the old shop and
  // the new one.
  const counts = `SELECT (SELECT count(*) FROM spus) AS goods, (SELECT count(*) FROM clients) AS clients,
    (SELECT count(*) FROM documents WHERE kind = 'sale') AS sales`
  const oldShop = app.shops.web.get(counts)
  await app.startAsKnown()
  await typeNumber(app, PHONE)
  await tap(app.screen, '获取验证码')
  await passCaptcha(app)
  // A wrong code comes first. The refusal must leave the form usable, and as consent is given by
  // then, the second tap on 注册 brings no question.
  await app.screen.getByPlaceholder('请输入短信验证码').fill('1')
  await tap(app.screen, '注册')
  await app.answer('注册前，请阅读并同意', '同意')
  await expect(app.toast).toHaveText('验证码错误')
  await typeSentCode(app)
  await tap(app.screen, '注册')

  await fillInDetails(app, '批发', PASSWORD)
  // Whoever goes on with the registration keeps what she filled in: the next tap finishes without
  // typing the details again.
  await app.pressBack()
  await app.answer('确定要退出注册并重新开始？', '继续注册')
  // The page never hears the answer to this registration, so the user sees a network failure and
  // taps again. The repeat must lead on to the shop and not open a second company, which is why
  // company2002 is expected to be undefined at the end.
  await app.loseNextAnswer('/registerByMobile.ac')
  await tap(app.screen, '完成注册')
  await expect(app.toast).toContainText('网络连接失败')
  // Does nothing while company2001 is undefined, so it has to follow the first attempt. It comes
  // before the second tap so that the app meets the placeholder name when it goes on.
  nameAsTheCloudDoes(app)
  await tap(app.screen, '完成注册')

  await app.expectState('eventmenu.industryInformation')
  await expect(button(app.screen, '食品酒水')).toHaveAttribute('aria-pressed', 'true')
  // Back does not leave this step. It is answered with a notice, and the save after it works with
  // the industry that was already chosen.
  await app.pressBack()
  await app.answer('请您填写真实的行业和属性')
  await tap(app.screen, '保存')
  await nameShop(app, '小满杂货', '李小满')

  await app.open('eventmenu.goodEdit')
  await field(app.screen, '商品名称').fill('桂花糕')
  await field(app.screen, '销售价').fill('25')
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.main')
  await app.open('eventmenu.clientEdit')
  await field(app.screen, '名称').fill('王阿姨')
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.main')
  await app.open('eventmenu.saleEdit')
  await chooseClient(app, '王阿姨')
  await addByTap(app, '桂花糕')
  await expectDue(app, '25.00')
  await tap(app.screen, '出售')
  // The good was created a moment ago and nothing of it was bought in, so the sale has to be
  // confirmed against the stock warning.
  await app.answer('商品库存不足', '继续出售')

  // The sale is booked some time after the tap, hence the poll. One of each also shows that
  // neither the good nor the client was saved twice.
  await expect
    .poll(() => app.shops.company2001?.get(counts))
    .toEqual({ goods: 1, clients: 1, sales: 1 })
  expect(app.shops.company2002).toBeUndefined()
  expect(app.shops.web.get(counts)).toEqual(oldShop)
  // Leaving for a blank page and starting anew drops all that the page held in memory. The shop's
  // name must come up without another sign-in.
  await page.goto('about:blank')
  await app.start()
  await expect(app.screen).toContainText('小满杂货')
})

test('from the demonstration shop, a voice code opens a retail shop on the real server', async ({
  app,
  page,
}) => {
  // The clock is replaced before the app starts its timers, so that the countdown further down can
  // be skipped.
  await page.clock.install()
  await app.signIn('demo')
  await tap(app.screen, /免费注册/)
  await app.answer('注册前，请阅读并同意', '同意')
  // A number that already has an account is led to the sign-in; the same form then takes a new
  // number.
  await typeNumber(app, ACCOUNTS.retailer.userName)
  await tap(app.screen, '获取验证码')
  await passCaptcha(app)
  await expect(button(app.screen, '已注册？直接登录')).toBeVisible()

  await typeNumber(app, PHONE)
  await tap(app.screen, '获取验证码')
  await passCaptcha(app)
  await expect(button(app.screen, /秒后重新获取/)).toBeDisabled()
  // Moves the installed clock on by 62 seconds, which ends the countdown at once. A voice code can
  // then be asked for instead of a text.
  await page.clock.fastForward(62_000)
  await tap(app.screen, /改用语音验证码/)
  await tap(app.screen, '获取语音验证码')
  await app.answer(PHONE, '好')
  await passCaptcha(app)
  await expect(button(app.screen, /秒后重新获取/)).toBeVisible()
  // The newest message sorts first, so this reads the one that was just sent and not the earlier
  // text.
  expect(app.shops.web.value('SELECT text FROM smsOutbox ORDER BY id DESC')).toContain('语音来电')
  await typeSentCode(app)
  await tap(app.screen, '注册')
  await fillInDetails(app, '零售', PASSWORD)
  await tap(app.screen, '完成注册')

  await app.expectState('eventmenu.industryInformation')
  await app.settle()
  nameAsTheCloudDoes(app)
  // Reloading halfway through the set-up must lead back to the same step and not to home.
  await page.reload()
  await tap(app.window, '我知道了')
  await app.expectState('eventmenu.industryInformation')
  await tap(app.screen, '保存')
  await tap(app.window, '关闭')
  await tap(app.screen, /开销售单/)
  // The choice of 零售 during registration shows here: the sale button opens the retail editor, not
  // eventmenu.saleEdit.
  await app.expectState('eventmenu.saleEditForRetail')
})

test('one tap registers the number of the SIM card, or hands a known one to the sign-in', async ({
  app,
  page,
}) => {
  // The plugin hands over its answer as JSON text inside an object: result({ code: 8000 }) gives {
  // result: '{"code":8000}' }.
  const result = (answer: unknown) => ({ result: JSON.stringify(answer) })
  const answers = {
    'OneClickLogin.init': result({ code: 8000 }),
    'OneClickLogin.isInitSuccess': result(true),
    'OneClickLogin.preLogin': result({ code: 7000 }),
    'OneClickLogin.loginAuth': result({ code: 2016 }),
  }
  // Lets the back end issue a token for the number and puts it into the fake phone before the tap,
  // as loginAuth is answered from there. The change lives in the page, so a reload would bring
  // back the first set of answers.
  async function tapWithCard(phone: string) {
    const answer = result({ code: 6000, content: issueLoginToken(app.shops.web, phone) })
    await page.evaluate(
      (sent) => (window.fakePhone.answers['OneClickLogin.loginAuth'] = sent),
      answer,
    )
    await tap(app.screen, '本机号码一键注册')
  }
  // Init scripts run before the page's own, so the app finds the plugin from its first line on.
  await page.addInitScript(installFakePhone, { services: ['OneClickLogin'], answers })
  await app.startAsKnown()
  await app.goToSignIn()
  await app.screen.getByRole('checkbox').click()
  // A length of 0 counts as false, so this waits until preLogin has been called at least once.
  await page.waitForFunction(() => window.fakePhone.callsOf('OneClickLogin.preLogin').length)
  await tap(app.screen, '未注册？立即注册')
  await tap(app.screen, '本机号码一键注册')
  // The first answer of loginAuth carries code 2016, which has to end in this hint and leave the
  // button usable.
  await expect(app.toast).toHaveText('请开启移动数据')

  await tapWithCard(ACCOUNTS.retailer.userName)
  await expect(app.screen.getByPlaceholder('手机号或帐号')).toHaveValue(ACCOUNTS.retailer.userName)

  await tap(app.screen, '未注册？立即注册')
  await tapWithCard(PHONE)
  await fillInDetails(app, '批发', PASSWORD)
  await tap(app.screen, '完成注册')
  await app.expectState('eventmenu.industryInformation')
})

test('a forgotten password is replaced, and an unknown number is led to registration', async ({
  app,
  page,
}) => {
  async function askForCode(phone: string) {
    await app.goToSignIn()
    await tap(app.screen, '忘记密码')
    await typeNumber(app, phone)
    await typePictureCode(page)
    await tap(app.screen, '获取短信验证码')
  }
  await page.clock.install()
  await app.startAsKnown()
  await askForCode(PHONE)
  await app.answer('该手机号尚未注册过，请先注册')
  await app.expectState('register')
  await expect(app.screen.getByPlaceholder('请填写手机号')).toHaveValue(PHONE)

  await askForCode(ACCOUNTS.retailer.userName)
  await expect(button(app.screen, /秒后重新获取/)).toBeVisible()
  await page.clock.fastForward(62_000)
  await expect(button(app.screen, '获取短信验证码')).toBeVisible()
  // The picture code is emptied by the end of the wait, so an old one is not left standing in the
  // form.
  await expect(field(app.screen, '图片验证码')).toHaveValue('')
  await typeSentCode(app)
  // The wait is set up before the tap, or the request could pass unseen. The pattern below needs a
  // character after the equals sign, so an empty verifyCode fails.
  const checked = page.waitForRequest('**/rePassValiSmsCode.ac')
  await tap(app.screen, '下一步')
  expect((await checked).postData()).toMatch(/verifyCode=\w/)
  // Has small letters, a digit and a sign but no capital, and is refused. PASSWORD has all four
  // kinds.
  await field(app.screen, '新密码').fill('lowercase1!')
  await tap(app.screen, '保存')
  await expect(app.toast).toContainText('密码格式不正确')
  await field(app.screen, '新密码').fill(PASSWORD)
  // Saving also signs the user in, and the lost request belongs to that part. The second save must
  // reach the shop even if the new password is already in force.
  await app.loseNextRequest('/userAccResource.ac')
  await tap(app.screen, '保存')
  await expect(app.toast).toContainText('网络连接失败')
  await tap(app.screen, '保存')
  await expect(app.screen).toContainText('晓芸便利店')

  await page.reload()
  await app.expectState('eventmenu.main')
})

test('after a start without a network, asking for a code reloads the app first', async ({
  app,
  page,
}) => {
  await page.route('**/dms/prod/*', (route) => route.abort(), { times: 1 })
  // Both run together, as the failure may come while the app is still starting and would be missed
  // by a later wait.
  await Promise.all([page.waitForEvent('requestfailed'), app.startAsKnown()])
  await tap(app.screen, '获取验证码')
  // The reload follows the answer to the dialog at once, so the wait for it has to begin
  // beforehand.
  await Promise.all([page.waitForEvent('load'), app.answer('检测到网络环境异常')])
})
