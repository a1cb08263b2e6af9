/*
 * Builds groups of clients by rules and uses them for visits, exports and messages. A saved crowd
 * opens its own list, and the tests judge a rule by who appears in that list. Some steps hold back
 * a request or break the browser's copying, to see that the screen neither blocks nor records
 * something that did not happen.
 */
import { CLIENTS } from '../../backend/books/seed/fixed'
import { CLIENT_TAGS } from '../../backend/clients/seed'
import { button, choose, field, flip, tap } from '../support/controls'
import { expect, test } from '../support/test'

const { debtor, member } = CLIENTS

test('a crowd is made of a tag, narrowed, visited and exported', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.marketingCenter')
  await tap(app.screen, '新增人群')
  await field(app.window, '人群名称').fill('送货老客')
  // A condition that is switched on but left empty stops the save. It is switched off again below,
  // so the tag alone decides who belongs.
  await flip(app.window, '累计消费')
  await tap(app.window, '保存')
  await expect(app.toast).toContainText('请填写完整已开启的条件')
  await flip(app.window, '累计消费')
  await flip(app.window, '客户标签')
  await tap(app.window, /^选择标签/)
  await choose(app, CLIENT_TAGS.regular.name)
  await tap(app.window, /^确定/)
  await tap(app.window, '保存')
  await app.expectState('eventmenu.salePeopleDetail')
  await expect(app.screen.getByRole('heading', { name: '送货老客' })).toBeVisible()

  await app.screen.getByRole('searchbox').fill(debtor.clientName)
  const card = app.screen.getByRole('article')
  await expect(card).toHaveCount(1)
  // The client counts as unread until a visit is written down, after which the mark goes away.
  await expect(card.getByRole('img', { name: '未读' })).toBeVisible()
  await expect(card).toContainText('最近回访')
  await tap(card, '写回访')
  await field(app.window, '回访内容').fill('下周补货')
  await tap(app.window, '保存')
  await expect(card).toContainText('下周补货')
  await expect(card.getByRole('img', { name: '未读' })).toBeHidden()

  // The file follows the search also while its list is on its way.
  await app.screen.getByRole('searchbox').fill('查无此人')
  await expect(app.screen).toContainText('没有符合条件的客户')
  const path = '**/getClientCrowdRulesClientList.ac*'
  let answerLate = () => {}
  const held = new Promise<void>((resolve) => (answerLate = resolve))
  // Only one request is held. Any further one for the same list, such as the export might make,
  // passes freely.
  await app.page.route(path, (route) => held.then(() => route.continue()), { times: 1 })
  const asked = app.page.waitForRequest(path)
  await app.screen.getByRole('searchbox').fill('')
  // The export starts once the list for the cleared search is known to be on its way. The screen
  // still has no answer for it.
  await asked
  // The wait for the download comes before the tap that causes it, so the event cannot slip by.
  const download = app.page.waitForEvent('download')
  await tap(app.screen, '更多')
  await choose(app, '导出名单')
  expect((await download).suggestedFilename()).toMatch(/^送货老客_[\d_-]+\.xlsx$/)
  await app.dialog.getByRole('button', { name: '前往分享' }).click()
  await expect(app.page.getByText(/送货老客_.*xlsx/).first()).toBeVisible()
  // The held answer is released only after the file has arrived, which proves the export did not
  // wait for it.
  answerLate()
})

test('home counts the crowds, which keep a changed rule until it is reset', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.marketingCenter')
  await app.screen.getByText('高价值客户').click()
  await tap(app.screen, '更多')
  await choose(app, '编辑人群')
  // The same locator is used before and after the change, as the window is closed and opened in
  // between.
  const least = app.window.getByRole('group', { name: '累计消费范围' }).getByPlaceholder('最小值')
  await expect(least).toHaveValue('1000')
  // The limit is set so high that no client reaches it, which makes the empty list a sign that the
  // new rule is in force.
  await least.fill('9999999')
  await tap(app.window, '保存')
  await expect(app.screen).toContainText('没有符合条件的客户')
  await tap(app.screen, '更多')
  await choose(app, '编辑人群')
  await tap(app.window, '重置')
  await app.answer('确定重置条件，回复到初始值设置？', '重置')
  // Resetting brings back the crowd's first value of 1000, not the 9999999 saved a moment ago.
  await expect(least).toHaveValue('1000')
  await app.pressBack()
  await expect(button(app.screen, '推广').first()).toBeVisible()
})

test('a whole crowd gets a text message, and one of it a note of her points', async ({ app }) => {
  await app.signIn()
  await app.open('eventmenu.marketingCenter')
  await app.screen.getByText('生日客户').click()
  const cards = app.screen.getByRole('article')
  await expect(cards).toHaveCount(2)
  const card = cards.filter({ hasText: member.clientName })
  // Where the browser refuses to copy, she reads so, and no reminder is noted.
  await app.page.evaluate(() => {
    // Both ways of copying have to fail, or the app could fall back from one to the other.
    document.execCommand = () => false
    navigator.clipboard.writeText = () => Promise.reject(new Error())
  })
  await tap(card, '推广')
  await choose(app, '积分提醒')
  await expect(app.toast).toContainText('分享文案复制到粘贴板失败！')
  await app.settle()
  // The page is given time to settle first, because a check for missing text would pass at once,
  // before a wrong note could appear.
  await expect(card).not.toContainText('【系统记录】积分提醒')
  // Only the older way of copying works again, and `writeText` still refuses. That is enough for
  // the reminder to go ahead.
  await app.page.evaluate(() => {
    document.execCommand = () => true
  })

  await tap(card, '推广')
  await choose(app, '积分提醒')
  // In a browser, the page stands for WeChat.
  await tap(app.page.getByRole('dialog'), '完成')
  await expect(card).toContainText('【系统记录】积分提醒')
  await tap(app.screen, '群发短信')
  await app.expectState('eventmenu.smsSetting')
  // The two clients shown as cards are handed on to the message screen.
  await expect(app.screen).toContainText('已选 2 位')
})
