/*
 * Pays resellers their commissions and sets the rules by which they earn them. Payments are
 * checked in the account flow as well as on the screen, because a commission paid twice would show
 * there as an extra entry. Replies of the statistics are altered on their way to the page, to show
 * it figures that are missing or out of date. The last test covers the settings, including a
 * change that gets no answer.
 */
import type { DistributorRow } from '@/features/marketing/resellers/types'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { CLIENTS } from '../../backend/books/seed/fixed'
import type { App } from '../support/app'
import { button, choose, field, flip, tap } from '../support/controls'
import { expect, test } from '../support/test'

const { debtor, member } = CLIENTS

const tab = (app: App, name: string) => app.screen.getByRole('tab', { name }).click()

/** What left the accounts for commissions. */
const expenses = (app: App) =>
  app.shops.web
    .all<{ amount: number }>(`SELECT amount FROM accountFlow WHERE accountItemId = 7`)
    .map(({ amount }) => amount)

test('an order pays its two resellers once each, also when an answer is lost', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.brdDistribution')
  const order = app.screen.getByRole('article').filter({ hasText: '¥9.45' })
  await tap(order, '转账')
  // This click takes the member out of the payment, which leaves the debtor's 9.45 to be paid.
  await app.window.getByRole('checkbox', { name: member.clientName }).click()
  // The transfer is carried out but its answer is lost. The app must find out that it succeeded
  // and not pay again.
  await app.loseNextAnswer('mobile/transferAccount.ac')
  await tap(app.window, '转账 ¥9.45')
  await expect(app.toast).toContainText('确认转账成功！')
  // The other level stays open.
  await expect(app.window.getByRole('checkbox', { name: debtor.clientName })).toBeHidden()
  // One entry of -9.45 shows a single payment. Money that leaves an account is negative.
  expect(expenses(app)).toEqual([-9.45])
  await app.pressBack()

  await order.click()
  await app.expectState('eventmenu.brdDistributionDetail')
  await tap(app.screen, '佣金转账')
  // Only the second reseller is still owed, so she is chosen from the start with her 3.78.
  await expect(app.window.getByRole('checkbox', { name: member.clientName })).toBeChecked()
  await tap(app.window, '转账 ¥3.78')
  await expect(app.window).toBeHidden()
  // With both levels paid, the order offers no further transfer.
  await expect(button(app.screen, '佣金转账')).toBeHidden()
  expect(expenses(app)).toEqual([-9.45, -3.78])
  await app.pressBack()

  // The cloud may name the resellers without their figures.
  await app.page.route(
    /getStatisticsByDistributor/,
    async (route) => {
      // The real reply is fetched and cut down to ids and names, so the rows still belong to
      // existing resellers.
      const { rows } = await (await route.fetch()).json()
      const bare = (row: DistributorRow) => ({ memberId: row.memberId, clientName: row.clientName })
      await route.fulfill({ json: { rows: rows.map(bare) } })
    },
    { times: 1 },
  )
  await tab(app, '分销统计')
  const reseller = app.screen.getByRole('listitem').filter({ hasText: member.clientName })
  // Unknown figures must be left out, not shown as a dash or as a commission.
  await expect(reseller).not.toContainText(/佣金|—/)
  await tap(reseller, `转账给${member.clientName}`)
  await tap(app.window, '确认转账')
  // The first attempt is refused because no account has been chosen to pay from.
  await app.answer('请选择结算账户', '我知道了')
  await tap(app.window, /^结算账户/)
  await choose(app, '现金')
  await expect(app.window).toContainText('账户余额')
  await tap(app.window, '确认转账')
  await expect(app.toast).toHaveText('转账成功')
  await expect(button(app.screen, `转账给${member.clientName}`)).toBeHidden()
  // Two payments came from the order and one from the statistics.
  expect(expenses(app)).toHaveLength(3)
})

test('a distributor is paid what the window shows, and nothing that has changed since', async ({
  app,
}) => {
  await app.signIn()
  await app.open('eventmenu.brdDistribution')
  // What the list shows was true before a colleague paid a part of it.
  await app.page.route(
    /getStatisticsByDistributor/,
    async (route) => {
      const reply = await (await route.fetch()).json()
      // Only the open amount is falsified, to 99. As the route works once, the next reading gives
      // the true amount.
      const rows = reply.rows.map((row: DistributorRow) => ({ ...row, untransferredAmount: 99 }))
      await route.fulfill({ json: { ...reply, rows } })
    },
    { times: 1 },
  )
  await tab(app, '分销统计')
  await tap(app.screen, `转账给${member.clientName}`)
  await expect(app.window).toContainText('¥99.00')
  await tap(app.window, /^结算账户/)
  await choose(app, '现金')
  await tap(app.window, '确认转账')
  // The amount is compared again before paying. The difference stops the transfer, and the window
  // takes on the new amount.
  await app.answer('待转佣金刚刚变为¥')
  await expect(app.window).not.toContainText('¥99.00')
  // Nothing may have been paid at this point, neither the 99 nor the corrected amount.
  expect(expenses(app)).toEqual([])
  // The second confirmation agrees to the amount now shown, and makes the one payment.
  await tap(app.window, '确认转账')
  await expect(app.toast).toHaveText('转账成功')
  expect(expenses(app)).toHaveLength(1)
})

test('rates, goods and clients of the scheme are set', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.brdDistribution')
  await tab(app, '分销设置')
  const rate = field(app.screen, '一级佣金率 %')
  // Three decimals are one too many, so this save is refused.
  await rate.fill('5.555')
  await tap(app.screen, '保存')
  await expect(app.toast).toContainText('请检查佣金率格式(两位小数)')
  await rate.fill('8')
  await app.pressBack()
  // Choosing to go on editing must keep the form open with the 8 just entered, which is saved
  // below.
  await app.answer('修改的内容还未保存', '继续编辑')
  await flip(app.screen, '统一比例')
  await tap(app.screen, '保存')
  await expect(app.toast).toContainText('保存成功')

  await tap(app.screen, /^自定义分佣比例/)
  await app.window.getByRole('checkbox', { name: GOODS.chips.name }).click()
  await tap(app.window, `设置${GOODS.chips.name}`)
  await field(app.window, '一级分佣比例').fill('10')
  await tap(app.window, '确认')
  await expect(app.window).toContainText('一级 10%')
  // The goods item was ticked before it was saved.
  await tap(app.window, '批量设置')
  await button(app.window, '设置二级分佣').first().click()
  await tap(app.window, '确认')
  await expect(app.window).toContainText('请输入二级分佣比例')
  await field(app.window, '二级分佣比例').fill('2')
  await tap(app.window, '确认')
  // Setting the second level for several goods at once must leave the first level at its 10%.
  await expect(app.window).toContainText('一级 10%，二级 2%')
  await tap(app.window, '批量设置')
  await button(app.window, '设置二级分佣').last().click()
  // A rate that already exists is replaced: 2% becomes 3%, and the first level again stays as it
  // was.
  await field(app.window, '二级分佣比例').fill('3')
  await tap(app.window, '确认')
  await expect(app.toast).toContainText('商品分佣比例设置成功')
  await expect(app.window).toContainText('一级 10%，二级 3%')
  await app.pressBack()

  const binding = button(app.screen, /^上下级绑定/)
  await binding.click()
  await choose(app, '永久绑定')
  const clients = button(app.screen, /^适用客户/)
  // The label is remembered so that its change can be seen after the window closes, whatever the
  // seeded text is.
  const before = await clients.textContent()
  await clients.click()
  // The first switch never gets an answer.
  await app.page.route(/updateDistributionMemberItem/, () => {}, { times: 1 })
  const switches = app.window.getByRole('switch')
  // The handler for the first switch does nothing, so its request stays open. The second must be
  // stored all the same, without queueing behind it.
  await switches.first().click()
  await switches.last().click()
  await expect
    .poll(() => app.shops.web.value('SELECT count(*) FROM resellerClientItems WHERE enable = 0'))
    .toBe(1)
  await app.window.getByRole('tab', { name: '分销资格' }).click()
  await flip(app.window, member.clientName)
  await expect(app.window.getByRole('switch', { name: member.clientName })).not.toBeChecked()
  await app.pressBack()
  await expect(clients).not.toHaveText(before ?? '')
  // The binding chosen before the window was opened must not be lost when the summary of clients
  // is refreshed.
  await expect(binding).toContainText('永久绑定')
})
