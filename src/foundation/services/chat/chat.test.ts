/*
 * Tests how chat messages show emojis, and how long the chat stays signed in and when it alerts.
 * The sign-in tests share signInToChat, which simulates the phone and the account request and then
 * signs in for a short visit. Each test then moves the faked timers or emits messages and counts
 * the calls that reached the phone.
 */
import { existsSync } from 'node:fs'
import { afterEach, expect, it, vi } from 'vitest'
import { startOnPhone } from '@/foundation/plugins/phone/startOnPhone'
import { parseEmojiText } from './emojiText'

// Faked timers and the replaced fetch would otherwise carry over into the next test.
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

// Unknown or unclosed codes stay text, and markup in a message is escaped. The name
// "[constructor]" must not be mistaken for an entry of the map.
it.each([
  ['你好[呲牙]', '你好😁'],
  ['a[b]c', 'a[b]c'],
  ['[[呲牙]', '[😁'],
  ['[呲牙', '[呲牙'],
  ['<b>[constructor]', '&#60;b&#62;[constructor]'],
])('shows the message %s as %s', (text, shown) => {
  const file = { emojiUrl: 'e/', emojiMap: { '[呲牙]': 'teeth.svg' }, emojiName: [] }
  const picture = /<span class="lb-tim-emoji"><img src="e\/teeth.svg"[^>]*><\/span>/
  expect(parseEmojiText(text, file).replace(picture, '😁')).toBe(shown)
})

it('ships a picture for every emoji that it offers', async () => {
  const { emojiAllMap } = (await import('./emoji')).TIMemojiMap
  // The map is imported asynchronously and the list starts empty; without the wait, the check
  // below would pass on no emojis at all.
  await vi.waitFor(() => expect(emojiAllMap).not.toEqual([]))
  expect(emojiAllMap.filter(({ emojiUrl }) => !existsSync(`public/${emojiUrl}`))).toEqual([])
})

async function signInToChat(unreadTotal: number) {
  const { phone } = await startOnPhone({
    services: ['Chat', 'Alerts'],
    answers: { 'Chat.getTotalUnreadMsgCount': { result: { data: unreadTotal } } },
  })
  const account = { statusCode: 1, object: { imUserId: 'me', userSig: 'sig' } }
  vi.stubGlobal('fetch', async () => Response.json(account))
  const { AppContext, endSession } = await import('@/foundation/core/appContext')
  AppContext.mainUserInfo = { id: 1, cid: 1, userName: '', realName: '陈', cellphone: '' }
  const [chat, { unread }] = await Promise.all([import('./openIM'), import('./unread')])
  // Faked before the sign-in, so that the timer for signing out runs on the test's clock. Other
  // time functions stay real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await chat.loginOpenIM({ action: 'inAndOut' })
  return { phone, chat, unread, AppContext, endSession }
}

it('signs in for the unread total, and out again five seconds later', async () => {
  const { phone, unread } = await signInToChat(150)
  expect(unread.timUnreadMsgCount).toBe('99+')
  // 4900 ms is just short of the five seconds, and 200 more make 5100, just past them.
  await vi.advanceTimersByTimeAsync(4900)
  expect(phone.callsOf('Chat.logout')).toHaveLength(0)
  await vi.advanceTimersByTimeAsync(200)
  expect(phone.callsOf('Chat.logout')).toHaveLength(1)
})

it('stays after a full sign-in, and alerts only of others’ messages to this user', async () => {
  const { phone, chat, AppContext, endSession } = await signInToChat(1)
  // The short visit has already scheduled a sign-out, and the full sign-in must cancel it: none
  // may have happened after 6000 ms.
  await chat.loginOpenIM()
  chat.isSetUpTimConfig.voice = true
  const user = AppContext.mainUserInfo
  // Her name may change while she is signed in.
  AppContext.mainUserInfo = user && { ...user, realName: '陈国华' }
  const write = (sendID: string) =>
    phone.emit('Chat.newMessage', { data: `{"sendID":"${sendID}"}` })
  // This is the user's own chat id from the account reply, so the message must not beep.
  write('me')
  write('customer')
  await vi.advanceTimersByTimeAsync(6000)
  expect(phone.callsOf('Chat.logout')).toHaveLength(0)
  endSession()
  expect(chat.isSetUpTimConfig.voice).toBeUndefined()
  // Switched on again after the session's end has cleared it, so the silence that follows cannot
  // be put down to the setting.
  chat.isSetUpTimConfig.voice = true
  write('customer')
  await vi.advanceTimersByTimeAsync(6000)
  // Of three messages only the customer's first one beeps: one was the user's own, and the last
  // came after the session.
  expect(phone.callsOf('Alerts.beep')).toHaveLength(1)
  expect(phone.callsOf('Chat.logout')).toHaveLength(1)
})
