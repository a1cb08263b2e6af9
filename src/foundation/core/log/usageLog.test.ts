/*
 * Checks what the log functions really put on the wire, by reading the address or body given to a
 * stubbed fetch. That fetch always fails, so each test also shows that a lost record does not
 * disturb the caller.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { AppContext, endSession } from '../appContext'
import { ServerConfig } from '../serverConfig'
import { connectAnalytics, publicBurialMethod } from './analytics'
import { setDingTalkLog } from './errorReport'
import { addFuncLog, setAliLog, setLog } from './usageLog'

// Only the two addresses are replaced; everything else in the module stays real.
vi.mock('../domains', async (original) => ({
  ...(await original()),
  logServer: 'https://log.example',
  errorWebhook: 'https://robot.example',
}))

const fetch = vi.fn<typeof globalThis.fetch>()
const lastRecord = () => new URL(String(fetch.mock.lastCall?.[0])).searchParams

beforeEach(() => {
  // The session is shared state, so a user set by one test would show up in the next.
  endSession()
  vi.stubGlobal('fetch', fetch.mockRejectedValue(new TypeError('offline')))
})

it('names the user only once she is known, and never her session', () => {
  setAliLog('signin')
  expect(lastRecord().has('userid')).toBe(false)

  AppContext.mainUserConfig = { userId: 7, cid: 3 }
  ServerConfig.headerConfig = { ZELSessionSID: 'secret' }
  setAliLog('editor', 'saved', { stepCount: 3 })
  // Each entry is a name and value pair, which join turns into "name,value". The log text comes
  // last.
  expect([...lastRecord()].slice(-4).join(' ')).toBe('stepCount,3 userid,7 cid,3 log,saved')
  expect(JSON.stringify(fetch.mock.lastCall)).not.toContain('secret')
})

// The emoji takes two UTF-16 units, so slice(0, 3) leaves half of it. encodeURIComponent would
// throw on that half; it has to arrive as "?".
it.each([
  ['a&cid=9#b', 'a&cid=9#b'],
  ['薯片😀', '薯片😀'],
  ['薯片😀'.slice(0, 3), '薯片?'],
  ['value=134567890123456789', 'value=***'],
])('keeps the message %j inside its field', (message, arrived) => {
  setAliLog('topic', message)
  expect(lastRecord().get('log')).toBe(arrived)
  expect(lastRecord().has('cid')).toBe(false)
})

it.each([
  [() => setDingTalkLog('打印'), 'DingTalk推送日志--->  打印  :没有提供LOG'],
  [() => addFuncLog('share', '分享', 'Mate HarmonyOS 4'), 'Mate HmOS 4'],
])('posts a report, and minds no failure', (report, sent) => {
  report()
  expect(fetch.mock.lastCall?.[1]?.body).toContain(sent)
})

it.each([
  ['点击', 'share&label=点击'],
  [{ action: 'open' }, 'share&action=open'],
])('records the tracking point %j under its screen', (detail, log) => {
  setLog('eventmenu.main', 'share', detail)
  expect(Object.fromEntries(lastRecord())).toMatchObject({ topic: 'eventmenu.main', log })
})

// Nothing disconnects the service again, so this relies on no earlier test having connected one.
// The event sent before that is lost, not queued.
it('drops analytics events until the user has consented', () => {
  const onEventWithParameters = vi.fn(async () => undefined)
  publicBurialMethod('share', 'action', 'early')
  connectAnalytics({ onEventWithLabel: vi.fn(), onEventWithParameters })
  publicBurialMethod('share', 'action', 'open')
  expect(onEventWithParameters.mock.calls).toEqual([['share', { action: 'open' }]])
})
