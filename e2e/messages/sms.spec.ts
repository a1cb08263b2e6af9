/*
 * Exercises text messages from signature and templates to campaigns sent now, later or in batches,
 * and the tips at the till. Except at the till, the tests enter by openCentre, which relies on a
 * starting balance of 100. Balances and texts are read from smsAccount and smsOutbox, while
 * actOutside stands for what happens elsewhere, such as paying for a top-up or a plan falling due.
 */
import { CLIENTS } from '../../backend/books/seed/fixed'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import type { App } from '../support/app'
import { button, choose, field, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { actOutside } from '../support/outside'
import { chooseClient, expectDue, expectSold } from '../support/sale'
import { expect, test } from '../support/test'

const balanceOf = ({ shops }: App) => shops.web.value<number>('SELECT remainTimes FROM smsAccount')
const latestSms = ({ shops }: App) =>
  shops.web.value<string>('SELECT text FROM smsOutbox ORDER BY id DESC')

const openTab = (app: App, name: string) => app.screen.getByRole('tab', { name }).click()

/**
 * Waiting for the 100 also makes sure that the balance has loaded; a seed with another balance
 * would stop the tests that start here.
 */
async function openCentre(app: App) {
  await app.signIn()
  await app.open('eventmenu.smsSetting')
  await expect(app.screen).toContainText('100 条')
}

/**
 * Each name must narrow the search to one row before its box is ticked. Ticks have to survive the
 * next search, as the final label counts all the names given.
 */
async function chooseClients(app: App, ...names: string[]) {
  await tap(app.screen, /^选择客户/)
  for (const name of names) {
    await app.window.getByRole('searchbox').fill(name)
    await expect(app.window.getByRole('listitem')).toHaveCount(1)
    await app.window.getByRole('checkbox', { name }).click()
  }
  await tap(app.window, '确定')
  await expect(button(app.screen, /^选择客户/)).toContainText(`已选 ${names.length} 位`)
}

test('a signature and a template are made, and a campaign with them is sent', async ({ app }) => {
  await openCentre(app)
  await tap(app.screen, /^签名/)
  // Four characters fit the length of 3 to 8, so the hyphen alone breaks the rule.
  await app.dialog.getByRole('textbox').fill('好店-1')
  await app.answer('设置短信签名')
  await app.dialog.getByRole('textbox').fill('好邻居店')
  await app.answer('签名请输入中文、字母、数字，长度为3到8个字')
  await expect(button(app.screen, /^签名/)).toContainText('【好邻居店】')
  await field(app.screen, '预警条数').fill('55')

  await openTab(app, '活动营销')
  await tap(app.screen, '更换模板')
  await tap(app.window, '新增模板')
  await field(app.window, '模板名称').fill('上新')
  await field(app.window, '短信内容').fill('大衣到店😀')
  await tap(app.window, '客户名称')
  // Four characters, two UTF-16 units for the emoji and six for 客户名称 with its brackets make 12.
  await expect(app.window).toContainText('已输入 12 字，共 1 条短信')
  await tap(app.window, '保存')
  await expect(app.screen).toContainText('大衣到店😀<客户名称>')

  await chooseClients(app, CLIENTS.debtor.clientName, CLIENTS.member.clientName)
  await tap(app.screen, '发送')
  await app.answer('将给 2 位客户发送短信，共扣除 2 条', '发送')
  await expect(app.toast).toContainText('发送成功')
  expect(latestSms(app)).toMatch(/^【好邻居店】大衣到店😀.+回复TD退$/)
  await openTab(app, '短信账户')
  await expect(field(app.screen, '预警条数')).toHaveValue('55')

  await tap(app.screen, '记录')
  // What is lost of the figures comes with the list.
  await app.loseNextRequest('getSmsSendBillCount.ac')
  // The listener is in place before the records open, and is awaited only after the filter has
  // been typed.
  const counted = app.page.waitForResponse(/getSmsSendBillCount/)
  await choose(app, '发送记录')
  await app.window.getByPlaceholder('模板名称').fill('上新')
  await counted
  await app.window.getByText('上新').click()
  await app.expectState('eventmenu.smsDetail')
  await expect(app.screen).toContainText(CLIENTS.debtor.clientName)
})

test('a planned campaign is cancelled, and another goes out when it is due', async ({ app }) => {
  await openCentre(app)
  await openTab(app, '活动营销')
  await tap(app.screen, /^发送方式/)
  await choose(app, '定时发送')
  // She thinks better of what to send, and means the same time.
  await tap(app.screen, '节日活动')
  await expect(app.screen).toContainText('节日问候')
  // 定时发送 is chosen once and must hold for both rounds. Only the clients are emptied after sending,
  // and waiting for 请选择 keeps the second choice from mixing with the first.
  for (const client of [CLIENTS.debtor, CLIENTS.member]) {
    await chooseClients(app, client.clientName)
    await tap(app.screen, '发送')
    await app.answer('将给 1 位客户发送短信', '发送')
    await expect(button(app.screen, /^选择客户/)).toContainText('请选择')
  }

  await tap(app.screen, '记录')
  await choose(app, '定时发送')
  await expect(app.window.getByRole('listitem')).toHaveCount(2)
  await app.window.getByText('节日问候').first().click()
  await tap(app.window.getByRole('listitem').first(), '取消')
  await app.answer('确定取消发送“节日问候”', '取消发送')
  await expect(app.window.getByRole('listitem')).toHaveCount(1)
  // One plan is cancelled and one still waits, and neither has cost anything; the balance falls to
  // 99 only when the plan is sent.
  expect(balanceOf(app)).toBe(100)

  await actOutside(app, 'sms/sendPlans')
  expect(balanceOf(app)).toBe(99)
  // The newest plan stands first in the list, so the cancelled one was the member's and the
  // debtor's goes out.
  expect(latestSms(app)).toContain(CLIENTS.debtor.clientName)
})

test('a message to 301 clients goes out in two batches, and breaks off once', async ({ app }) => {
  const db = app.shops.web
  // 100 to 399 gives 300 clients with numbers of eleven digits; client 1, whose number is kept
  // below, makes 301.
  for (let number = 100; number < 400; number++) {
    const cellphone = `13712345${number}`
    db.insert('clients', { clientName: `群发客户${number}`, cellphone, createTime: 1 })
  }
  // Has a number but is stopped, so 全选 must leave this client out.
  db.insert('clients', {
    clientName: '群发客户甲',
    cellphone: '13712345400',
    createTime: 1,
    status: 0,
  })
  // The other clients lose their numbers, or the count of 301 would depend on the seed.
  db.run(`UPDATE clients SET cellphone = '' WHERE clientName NOT LIKE '群发客户%' AND id != 1`)
  await openCentre(app)
  await tap(app.screen, /剩余短信/)
  await app.expectState('eventmenu.commonIFrame')
  await actOutside(app, 'sms/topUp', { count: '500' })
  await app.pressBack()
  await expect(app.screen).toContainText('600 条')
  await tap(app.screen, /^按模板群发/)
  await expect(app.screen).toContainText('600 条')
  await tap(app.screen, '申请模板')
  await field(app.window, '模板名称').fill('盘点通知')
  await field(app.window, '短信模板').fill('本店明日盘点，暂停发货')
  // Here the answer is lost and not the request, so the application may be stored already when it
  // is repeated; the count of one below rules out a duplicate.
  await app.loseNextAnswer('applyForSmTemplate.ac')
  await tap(app.window, '提交申请')
  await app.answer('确认申请短信模板？', '确认')
  await expect(app.toast).toHaveText('操作成功')
  await tap(app.screen, /^短信模板/)
  await expect(app.window.getByRole('radio', { name: /^盘点通知/ })).toHaveCount(1)
  await choose(app, '到货通知')
  // The pattern allows a single signature in front: a second pair of 【】 before 您好 would not match.
  await expect(
    app.screen.getByText(/^\s*【[^【]+】您好，您关注的.+选购！回复TD退\s*$/),
  ).toBeVisible()
  await tap(app.screen, /^客户/)
  await expect(app.window.getByRole('listitem').first()).toBeVisible()
  await app.window.getByRole('checkbox', { name: '全选' }).click()
  await expect(app.window).toContainText('已选 301')
  await tap(app.window, '确定')

  let batches = 0
  // Only the second batch is refused. The retry is the third request and passes, and it must carry
  // just the client left over.
  await app.page.route('**/sendSmBatch.ac*', (route) => {
    const isRefused = ++batches === 2
    return isRefused
      ? route.fulfill({ json: { statusCode: 0, content: '通道繁忙' } })
      : route.continue()
  })
  await tap(app.screen, '发送')
  await app.answer('对已选择的客户发送短信，扣除相应的短信条数', '确认')
  await app.answer('通道繁忙。已发送 300 位客户，还有 1 位未发送')
  await tap(app.screen, '发送')
  await app.answer('对已选择的客户', '确认')
  await app.answer('短信已发送：成功1条')
  // 600 less 301: the refused batch has cost nothing, and no client was charged twice.
  expect(balanceOf(app)).toBe(299)
})

test('each tip at the till is remedied, and the client hears of her sale', async ({ app }) => {
  const db = app.shops.web
  const { plain } = CLIENTS
  // Two obstacles are set up at once, no number and no balance. The page names the second only
  // after the first is remedied, so the steps below keep that order.
  db.update('clients', plain.id, { cellphone: '' })
  db.run('UPDATE smsAccount SET remainTimes = 0')
  await actOutside(app, 'sms/invite')
  await app.signIn()
  await tap(app.screen, '开销售单')
  await expect(app.window).toContainText('使用期间完全免费')
  await tap(app.window, '立即使用')
  await expect(app.toast).toContainText('智能短信已开启')

  await chooseClient(app, plain.clientName)
  await expect(app.screen).toContainText('客户没有手机号，收不到短信')
  await tap(app.screen, /完善手机号/)
  await app.expectState('eventmenu.clientEdit')
  await field(app.screen, '手机').fill('13812345678')
  await tap(app.screen, '保存')

  await expect(app.screen).toContainText('短信余额不足，客户收不到短信')
  await tap(app.screen, /去充值/)
  await app.expectState('eventmenu.commonIFrame')
  await actOutside(app, 'sms/topUp', { count: '5' })
  await app.pressBack()
  await expect(app.screen).not.toContainText('短信余额不足')

  // The range is narrowed between two visits to the till, so the sale page has to notice it when
  // opened again.
  db.run(`UPDATE smsCategories SET sendCondition = '{"clientItems":[1]}' WHERE categoryId = 18`)
  await app.pressBack()
  await tap(app.screen, '开销售单')
  await chooseClient(app, plain.clientName)
  await tap(app.screen, /客户不在短信发送范围内/)
  await app.expectState('eventmenu.smsSetting')
  await expect(app.screen.getByRole('switch')).toBeChecked()
  await tap(app.screen, /^接收客户/)
  await choose(app, '全部客户')
  await expect(button(app.screen, /^接收客户/)).toContainText('全部客户')
  await app.pressBack()
  await expect(app.screen).not.toContainText('客户不在短信发送范围内')

  await scanWithGun(app.page, GOODS.water.barCode)
  await expectDue(app, '2.00')
  await tap(app.screen, '出售')
  await expectSold(app)
  await app.page.goto(`${app.address}/outside`)
  await expect(app.page.getByRole('region', { name: '短信' })).toContainText(
    `尊敬的${plain.clientName}，您在`,
  )
})

test('the reminders of each type are switched one for another', async ({ app }) => {
  await openCentre(app)
  await tap(app.screen, /^短信提醒/)
  // Both texts belong to one type, so turning on the second must turn off the first without a tap
  // on it.
  const [first, second] = [/^尊敬的xx，您的商品已由xx发出/, /^xx您好，xx单号xx已发货/]
  await app.screen.getByRole('switch', { name: first }).click()
  await expect(app.screen.getByRole('switch', { name: first })).toBeChecked()
  await app.screen.getByRole('switch', { name: second }).click()
  await expect(app.screen.getByRole('switch', { name: second })).toBeChecked()
  await expect(app.screen.getByRole('switch', { name: first })).not.toBeChecked()
  await tap(app.screen, /^签名/)
})
