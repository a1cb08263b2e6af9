import { CLIENTS } from '../../backend/books/seed/fixed'
import { button, choose, tap } from '../support/controls'
import { fingerOn } from '../support/finger'
import { expect, test } from '../support/test'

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
  await app.window.getByRole('checkbox', { name: CLIENTS.debtor.clientName }).click()
  await tap(app.window, '确定')
  await tap(app.screen, '发送')
  await expect(app.dialog).toContainText('对已选择的客户发送短信')
  await finger.tap(button(app.dialog, '确认'))
  await expect(app.dialog).toContainText('短信已发送')
  await finger.tapAgain(200)
  await page.evaluate(() => new Promise(requestAnimationFrame))
  await expect(app.dialog).toContainText('短信已发送')
  await app.answer('短信已发送')
  await expect(app.dialog).toBeHidden()

  // Two screens lie below, each with its arrow at the same place.
  await finger.tap(button(app.screen, '返回'))
  await app.expectState('eventmenu.smsSetting')
  await finger.tapAgain(200)
  await page.evaluate(() => new Promise(requestAnimationFrame))
  await app.expectState('eventmenu.smsSetting')
  await finger.tapAgain(5000)
  await app.expectState('eventmenu.main')
})
