/*
 * Plays a shop's member card from setup to use in a real browser page, along with the top-up
 * offers, the work notice and the activity card beside it. Each test signs in first, acts through
 * the app's screens, and then checks either what is shown or what the shop's database holds. That
 * database, `app.shops.web`, also plays the other parties: rows written straight into it stand for
 * a colleague's work or an earlier state. Several steps save an incomplete form on purpose, so the
 * refusal is seen before the missing value is filled in.
 */
import { readClient } from '../../backend/books/clients'
import { CLIENTS, SETTLEMENT_ACCOUNTS } from '../../backend/books/seed/fixed'
import type { App } from '../support/app'
import { scanPicture } from '../support/codes'
import { button, choose, field, flip, tap } from '../support/controls'
import { choosePictures } from '../support/devices'
import { actOutside } from '../support/outside'
import { shopDay } from '../support/days'
import { moneyField } from '../support/money'
import { expect, test } from '../support/test'

const { debtor, plain } = CLIENTS

/** Taps a button, and answers the question where the picture comes from. */
const upload = (app: App, name: string, tapIt = () => tap(app.screen, name)) =>
  choosePictures(app.page, async () => {
    // The tap runs inside `choosePictures`, because the picture source is asked for only in answer
    // to it. A caller with several buttons of the same name passes its own `tapIt`.
    await tapIt()
    await choose(app, '从相册中选择')
  })

/**
 * Fills in and saves the card, going through one refused save on the way. It expects the logo
 * button to change its name first, so the form is not saved while the upload is still running.
 */
async function openCard(app: App) {
  await app.open('eventmenu.memberCard')
  await upload(app, '上传logo')
  await expect(button(app.screen, '更换logo')).toBeVisible()
  await flip(app.screen, '开启会员卡')
  await field(app.screen, '会员卡名称').fill('国华会员卡')
  // The usage reminder is still empty here, so this save must end in the dialog that asks for
  // complete details. The second save, with the reminder filled in, goes through.
  await tap(app.screen, '保存')
  await expect(app.dialog).toContainText('请完善卡片信息')
  await tap(app.dialog, '确定')
  await field(app.screen, '使用提醒').fill('结账时请出示')
  await tap(app.screen, '保存')
}

test('the member card is opened, handed out as a poster and taken by a client', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.clientDetail', { id: plain.id })
  await tap(app.screen, /^发会员卡/)
  await tap(app.dialog, '去开启')
  await app.expectState('eventmenu.memberCard')
  await openCard(app)

  const poster = app.window.getByRole('img', { name: '海报' })
  await expect(poster).toBeVisible()
  // The poster is read as a picture, so the test checks the code a client would scan and not a
  // link held by the page. A missing `src` becomes an empty string and fails in the scan or in the
  // match below.
  const code = await scanPicture(app.page, (await poster.getAttribute('src')) ?? '')
  expect(code.text).toMatch(/^pages\/start\/index\?goPage=receiveCard&cid=\d+&salerId=\d+$/)
  await app.pressBack()
  await expect(button(app.screen, '发会员卡')).toBeVisible()

  // The client takes the card outside the shop's app, so her number is read from the database
  // afterwards and not from the screen.
  await actOutside(app, 'claims/takeCard', { clientId: String(plain.id) })
  const number = readClient(app.shops.web, plain.id).serialCardNumber
  expect(number).toMatch(/^\d{12}$/)

  // Her card moves to another client, who is asked for by its number.
  await app.open('eventmenu.clientDetail', { id: debtor.id })
  await tap(app.screen, /^会员卡号/)
  await app.dialog.getByRole('textbox').fill(number)
  await tap(app.dialog, '确认')
  await expect(app.dialog).toContainText(plain.clientName)
  // The first confirmation names the present holder, and this second one agrees to take the card
  // from her.
  await tap(app.dialog, '确认')
  await expect(button(app.screen, /^会员卡号/)).toContainText(number)
  // The number has moved and was not copied: two clients must not hold the same card.
  expect(readClient(app.shops.web, plain.id).serialCardNumber).toBe('')
})

test('WeChat reviews the shop and its card, which is then sent from there', async ({ app }) => {
  // The shop's own card is put straight into the database, since this test begins where the first
  // one ends.
  app.shops.web.insert('memberCard', {
    shopName: '国华',
    cardName: '国华会员卡',
    useTip: '请出示',
    status: 1,
    cardPic: '/cdn/res/business/brd/memberCard/1.png',
    optimisticLockVersion: 1,
    shopLog: '/cdn/img/tavrel/app/common/default_logo.png',
  })
  await app.signIn()
  await app.open('eventmenu.weChatMemberCard')
  await tap(app.screen, '提交资料')
  await expect(app.toast).toContainText('请选择经营类目')
  await tap(app.screen, /^经营类目/)
  await choose(app, '零售')
  // Choosing the main category also fills in the second one, which the test does not pick itself.
  await expect(button(app.screen, /^二级类目/)).toContainText('超市便利店')
  await tap(app.screen, /^授权有效期/)
  // The year is counted from the shop's day, so the choice stays in the future: in 2030 it would
  // be 2032年.
  await tap(app.window, `${shopDay().year() + 2}年`)
  await tap(app.window, '确认')
  // Three pictures are wanted, and each finished upload takes one button away, leaving 2, 1 and 0.
  // Waiting for that count keeps the next `first()` from hitting a button whose upload is still
  // running.
  for (const left of [3, 2, 1]) {
    await upload(app, '上传', () => button(app.screen, '上传').first().click())
    await expect(button(app.screen, '上传')).toHaveCount(left - 1)
  }
  // The locator is looked up afresh at each check. The first tag belongs to the shop's details,
  // the second to the card.
  const states = app.screen.locator('.status-tag')
  await tap(app.screen, '提交资料')
  await expect(states).toHaveText(['审核中', '未提交'])
  // The card exists, also when the screen cannot be read again.
  await app.loseNextRequest('/getapplyprotocol.ac')
  await tap(app.screen, '提交会员卡信息审核')
  await app.settle()
  // The second tap must change the card that the first one created. The toast speaks of a change,
  // which shows that the screen did not try to create another.
  await tap(app.screen, '提交会员卡信息审核')
  await expect(app.toast).toHaveText('信息同步修改成功')
  await expect(states).toHaveText(['已通过', '审核中'])
  await tap(app.screen, '发送会员卡')
  // The shop is approved but the card is still under review, so sending is refused until both have
  // passed.
  await expect(app.dialog).toContainText('都通过微信审核后')
  await tap(app.dialog, '确定')

  await flip(app.screen, '微信会员卡')
  await expect(app.screen.getByRole('switch', { name: '微信会员卡' })).toBeChecked()
  // Leaving and opening the screen again makes it read the states anew, and by then both are
  // approved.
  await app.pressBack()
  await app.open('eventmenu.weChatMemberCard')
  await expect(states).toHaveText(['已通过', '已通过'])
  await tap(app.screen, '发送会员卡')
  await app.expectState('eventmenu.memberCard')
  await choose(app, '分享小程序')
  await expect(app.window).toContainText('pages/start/index?goPage=receiveCard&cid=')
})

test('top-up offers and a work notice are kept as they were set', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.brdRecharge')
  await tap(app.screen, '保存')
  await expect(app.toast).toContainText('请选择收款账户')
  await tap(app.screen, /^收款账户/)
  await choose(app, SETTLEMENT_ACCOUNTS.southCash.name)
  await field(app.screen, '充值金额').fill('100')
  await field(app.screen, '赠送金额').fill('10')
  await tap(app.screen, '保存')
  await expect(app.toast).toContainText('保存成功')
  await app.pressBack()
  await app.open('eventmenu.brdRecharge')
  // The value comes back in money format after the screen was reopened, so it was read from what
  // was stored and is not the text typed before.
  await expect(field(app.screen, '赠送金额')).toHaveValue('¥10.00')
  await expect(button(app.screen, /^收款账户/)).toContainText(SETTLEMENT_ACCOUNTS.southCash.name)
  const { web } = app.shops
  const accountId = SETTLEMENT_ACCOUNTS.southCash.id
  // What a colleague adds stays. Each save gives new ids.
  web.run('UPDATE chargeRules SET id = id + 5')
  // With the ids moved by 5 and a second rule added, the open screen holds outdated ids and an
  // incomplete list. Saving 12 must still change the rule for 100 and keep the one for 500.
  web.insert('chargeRules', { rechargeAmount: 500, giftAmount: 80, accountId })
  const gifts = field(app.screen, '赠送金额')
  await gifts.fill('12')
  await tap(app.screen, '保存')
  await expect(gifts).toHaveCount(2)
  await expect(gifts.first()).toHaveValue('¥12.00')
  await expect(gifts.last()).toHaveValue('¥80.00')
  // Now the colleague changes the very rule being edited: the screen knows 12, the database says
  // 20. Such a clash must be put to the user before 15 replaces it.
  web.run('UPDATE chargeRules SET giftAmount = 20 WHERE rechargeAmount = 100')
  await gifts.first().fill('15')
  await tap(app.screen, '保存')
  await app.answer('同事刚刚也改过', '继续保存')
  await expect(app.toast).toContainText('保存成功')
  await app.settle()

  // What she gives up while the rules are read once more is not stored.
  let letThrough = () => {}
  // The promise runs its function at once, so `letThrough` is the real release before any request
  // can be held.
  const held = new Promise<void>((resolve) => (letThrough = resolve))
  // The wait is set up before the tap on save, as a request sent earlier than the wait would be
  // missed.
  const isAsked = app.page.waitForRequest(/getMemberCardChargeConfigList/)
  await app.page.route(/getMemberCardChargeConfigList/, (route) =>
    held.then(() => route.continue()),
  )
  await gifts.first().fill('90')
  await tap(app.screen, '保存')
  // Going back is tried only once the save is under way and its reading is held. Pressed earlier,
  // it would test nothing but an ordinary unsaved form.
  await isAsked
  await app.pressBack()
  await app.answer('修改的内容还未保存', '放弃修改')
  await app.expectState('eventmenu.main')
  letThrough()
  await app.settle()
  // The 90 was given up in time, so the gift is still 15 from the save before it.
  expect(web.all('SELECT giftAmount FROM chargeRules')).toEqual([
    { giftAmount: 15 },
    { giftAmount: 80 },
  ])

  await app.open('eventmenu.noticeSettingList')
  await tap(app.screen, /^临期商品通知/)
  await flip(app.screen, '开启通知')
  await tap(app.screen, '保存')
  // A notice that is switched on needs at least one way to reach people, so this save is refused.
  await expect(app.toast).toContainText('请选择通知方式')
  await app.screen.getByRole('checkbox', { name: 'App推送' }).click()
  await app.screen.getByRole('radio', { name: '指定员工' }).click()
  await tap(app.window, /^确定/)
  await tap(app.screen, '保存')
  await expect(button(app.screen, /^临期商品通知/)).toContainText('已开启')
})

test('after a sale the activity card waits while its client is looked up', async ({ app }) => {
  const { web } = app.shops
  web.run(`INSERT OR REPLACE INTO companyConfig VALUES ('activityAssistant', '1')`)
  const sql = `SELECT ordersSn FROM documents WHERE kind = 'sale' AND state = 2 AND clientId = ?`
  // The sale belongs to the client who owes money, which the debt shown further down depends on.
  const ordersSn = web.value<string>(sql, debtor.id) ?? ''
  await app.signIn()
  await app.open('eventmenu.saleDetail', { ordersSn })
  await tap(app.screen, /^活动助手/)
  await expect(app.window).toContainText('未领会员卡')
  await tap(app.window, '客户详情')
  await app.expectState('eventmenu.clientDetail')
  await app.pressBack()
  // Back from the client's page, the activity card is still open on the same sale.
  await expect(app.window).toContainText(debtor.clientName)

  await expect(app.screen).toContainText('总欠款')
  await tap(app.window, '充值')
  await moneyField(app, '充值金额').fill('9000')
  await tap(app.window, '确认充值')
  await expect(app.window).toContainText('当前余额')
  // The sale behind the window must follow the top-up too: it showed the total debt before and
  // shows a balance now, without being reopened.
  await expect(app.screen).toContainText('当前余额')
})
