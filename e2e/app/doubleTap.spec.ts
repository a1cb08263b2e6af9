/*
 * Checks that the second half of a double tap does not act on whatever the first half has brought
 * under the finger. Each test taps a control with `finger`, waits until the result shows, taps
 * again at the same place and lets a frame pass before most of its checks. The shorter and longer
 * values given to `tapAgain` show where a second tap must count after all: on a keypad key, and
 * once enough time has gone by.
 */
import type { Page } from '@playwright/test'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { CLIENTS } from '../../backend/books/seed/fixed'
import { button, choose, tap } from '../support/controls'
import { fingerOn } from '../support/finger'
import { addByTap, signInAndOpenSale } from '../support/sale'
import { expect, test } from '../support/test'

/** What a tap does at once has been done and drawn. */
const nextFrame = (page: Page) => page.evaluate(() => new Promise(requestAnimationFrame))

test('the second half of a double tap acts on nothing that the first has brought up', async ({
  app,
  page,
}) => {
  await app.signIn()
  const finger = await fingerOn(page)
  await app.open('eventmenu.smsSetting')
  await tap(app.screen, /^按模板群发/)
  await tap(app.screen, /^短信模板/)
  await choose(app, '到货通知')
  await tap(app.screen, /^客户/)
  const debtor = app.window.getByRole('checkbox', { name: CLIENTS.debtor.clientName })
  await finger.tap(debtor)
  await expect(debtor).toBeChecked()
  await finger.tapAgain(200)
  // Without this wait the check could pass on the old picture, before a wrongly accepted tap had
  // been drawn.
  await nextFrame(page)
  await expect(debtor).toBeChecked()
  await tap(app.window, '确定')
  await tap(app.screen, '发送')
  await expect(app.dialog).toContainText('对已选择的客户发送短信')
  await finger.tap(button(app.dialog, '确认'))
  await expect(app.dialog).toContainText('短信已发送')
  await finger.tapAgain(200)
  await nextFrame(page)
  // The notice has replaced the question in the same dialog. A second tap that counted would have
  // closed it unread.
  await expect(app.dialog).toContainText('短信已发送')
  await app.answer('短信已发送')
  await expect(app.dialog).toBeHidden()

  // Two screens lie below, each with its arrow at the same place.
  await finger.tap(button(app.screen, '返回'))
  await app.expectState('eventmenu.smsSetting')
  await finger.tapAgain(200)
  await nextFrame(page)
  await app.expectState('eventmenu.smsSetting')
  // The same place is tapped once more, this time after a long pause. Now it must count and lead
  // one screen further back.
  await finger.tapAgain(5000)
  await app.expectState('eventmenu.main')
})

test('a double tap on a keypad books no charge, and one on a row takes no choice unseen', async ({
  app,
  page,
}) => {
  // Counts in the shop's own records, so a charge booked by a stray tap is found even if the
  // screen shows nothing of it.
  const countCharges = () =>
    app.shops.web.value('SELECT count(*) FROM documents WHERE kind = ?', 'charge')
  const before = countCharges()
  await app.signIn()
  const finger = await fingerOn(page)
  await app.open('eventmenu.accountFinanceRecord', {})
  await tap(app.screen, '记账')
  await tap(app.window, '8')
  await finger.tap(button(app.window, '确定'))
  await expect(button(app.window, '保存')).toBeVisible()
  await finger.tapAgain(200)
  await nextFrame(page)

  const account = button(app.window, /^结算账户/)
  await finger.tap(account)
  await expect(app.window.getByRole('radio', { name: '余额支付' })).toBeVisible()
  await finger.tapAgain(200)
  await nextFrame(page)
  // The list must still be open and usable here. Had the second tap chosen a row, this radio
  // button might be gone.
  await app.window.getByRole('radio', { name: '微信收款' }).click()
  await expect(account).toContainText('微信收款')
  expect(countCharges()).toBe(before)
})

test('a double tap removes one of several goods, and a key that is tapped quickly counts twice', async ({
  app,
  page,
}) => {
  await signInAndOpenSale(app)
  await addByTap(app, GOODS.chips.name, GOODS.water.name, GOODS.tissue.name)
  const finger = await fingerOn(page)
  await tap(app.screen, '添加商品')
  await tap(app.window, '已选商品')
  const rows = app.window.getByRole('listitem')
  // With the first row gone, the next one moves up beneath the finger, and its delete button with
  // it. Three goods must become two, not one.
  await finger.tap(button(rows.first(), '删除商品'))
  await expect(rows).toHaveCount(2)
  await finger.tapAgain(200)
  await nextFrame(page)
  await expect(rows).toHaveCount(2)

  await button(rows.first(), '数量').first().click()
  await finger.tap(button(app.window, '5'))
  // A key stays where it is, so both taps are meant: 5 and 5 give 55. Ignoring the second would
  // lose digits from people who type fast.
  await finger.tapAgain(80)
  await expect(app.window.locator('output')).toHaveText('55')
})
