/*
 * Checks a conversation from the shop's side and from the customer's. The app writes and reads in
 * the page while actOutside plays the customer, and list counts and SQL on the web shop tell
 * whether a message arrived once. Each test waits for expectListening before anything comes in
 * from outside or is lost, and sets loseNextRequest before the step whose request it should hit.
 */
import { MEMBERS } from '../../backend/clients/members'
import { field, tap } from '../support/controls'
import { actOutside, expectListening } from '../support/outside'
import { expect, test } from '../support/test'

const { wang, neighbour } = MEMBERS

test('a customer is answered, and a message that was not sent goes out again', async ({ app }) => {
  await app.signIn()
  await expectListening(app)
  await app.open('eventmenu.timMessageList')
  const row = (name: string) => app.screen.locator('.list-row', { hasText: name })
  await expect(row(wang.nickName)).toContainText('对了，能开发票吗？')
  await row(wang.nickName).click()

  const messages = app.screen.getByRole('list', { name: '聊天记录' }).getByRole('listitem')
  await expect(messages).toHaveCount(15)
  await expect(messages.last()).toBeInViewport()

  await app.loseNextRequest('/deviceFeed/send')
  await field(app.screen, '消息').fill('可以开[微笑]')
  await tap(app.screen, '发送')
  await expect(messages.last()).toContainText('可以开')
  await tap(messages.last(), '重新发送')
  await expect(messages.last().getByRole('button', { name: '重新发送' })).toHaveCount(0)
  const answer = "SELECT content FROM chatMessages WHERE content LIKE '可以开%'"
  // Polled, because the page can show the message before the shop has stored it.
  await expect.poll(() => app.shops.web.value(answer)).toBe('可以开[微笑]')

  // What another customer writes shows in the list alone.
  await actOutside(app, 'chat/send', { memberId: String(neighbour.id), content: '在吗' })
  await actOutside(app, 'chat/show', { memberId: String(wang.id), way: 'goods' })
  await expect(messages.last()).toContainText('￥')
  // 15 at the start, the answer and the goods make 17; the neighbour's message would make it 18 if
  // it landed here.
  await expect(messages).toHaveCount(17)
  await messages.last().locator('.goods').click()
  await app.expectState('eventmenu.brdGoodsEdit')
  // What she writes meanwhile is there on return, with its picture in full, and has been read.
  await actOutside(app, 'chat/send', { memberId: String(wang.id), content: '就这款' })
  await actOutside(app, 'chat/show', { memberId: String(wang.id), way: 'picture' })
  await app.pressBack()
  await expect(messages).toHaveCount(19)
  // A ratio of 1 wants the whole picture in view, so the list must scroll by the picture's full
  // height.
  await expect(messages.last().locator('.picture img')).toBeInViewport({ ratio: 1 })
  await app.pressBack()
  await expect(row(neighbour.nickName)).toContainText('在吗')
  await expect(row(wang.nickName).locator('.unread')).toHaveCount(0)
})

test('what a lost connection kept away is asked for again', async ({ app }) => {
  await app.signIn()
  await expectListening(app)
  await app.loseNextRequest('/getCurrentTim.ac')
  await app.open('eventmenu.timMessageList')
  await tap(app.screen, '重试')
  await app.loseNextRequest('/deviceFeed/history')
  await app.screen.locator('.list-row', { hasText: wang.nickName }).click()

  const messages = app.screen.getByRole('list', { name: '聊天记录' }).getByRole('listitem')
  await field(app.screen, '消息').fill('稍等')
  await tap(app.screen, '发送')
  // The history is lost, so the reply stands alone: sending must not depend on having loaded what
  // came before.
  await expect(messages).toHaveCount(1)
  await expect(messages.getByRole('button', { name: '重新发送' })).toHaveCount(0)
  const answer = "SELECT count(*) FROM chatMessages WHERE content = '稍等'"
  await expect.poll(() => app.shops.web.value(answer)).toBe(1)
  await tap(app.screen, '重试')
  // The 15 already include the reply, so the history has to be merged with what is on the page,
  // without showing the reply twice.
  await expect(messages).toHaveCount(15)
  await expect(messages.filter({ hasText: '稍等' })).toHaveCount(1)
})
