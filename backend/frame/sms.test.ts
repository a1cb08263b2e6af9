/*
 * Checks the SMS codes end to end: a code is sent, read back from the outbox page and tried
 * against the table. The tests share one shop, so messages pile up. They rely on the page listing
 * the newest first, as the code is taken from its first match.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { testShop } from '../testShop'
import { checkSmsCode, sendSmsCode } from './sms'

const { db, app } = testShop()
const to = { phone: '13800000000', purpose: '提现' }
const page = async (address = '/outside') => (await app.request(address)).text()
const check =
  (code: string, addressee = to) =>
  () =>
    db.transaction(() => checkSmsCode(db, addressee, code))

async function receiveCode(): Promise<string> {
  sendSmsCode(db, to)
  return /验证码是 (\d+)/.exec(await page())?.[1] ?? ''
}

it('takes the code from the outbox once, and only for its purpose', async () => {
  const code = await receiveCode()
  expect(check(code, { ...to, purpose: '找回密码' })).toThrow('已失效')
  expect(check(code)).not.toThrow()
  expect(check(code)).toThrow('已失效')
})

it('gives a code up after five wrong tries, or ten minutes', async () => {
  const code = await receiveCode()
  // The tries are counted although each refusal ends its transaction, so after five even the right
  // code fails.
  for (let tries = 0; tries < 5; tries++) expect(check('wrong')).toThrow('不正确')
  expect(check(code)).toThrow('已失效')

  const next = await receiveCode()
  onTestFinished(() => void vi.useRealTimers())
  // A code must expire later than now, so exactly ten minutes is already too late.
  vi.setSystemTime(Date.now() + 10 * 60_000)
  expect(check(next)).toThrow('已失效')
})

it("shows everything as text, and takes no other site's form", async () => {
  sendSmsCode(db, { ...to, purpose: '<b>' })
  expect(await page('/outside?sms=<b>')).not.toContain('<b>')

  const clear = (origin: string) =>
    app.request('/outside/sms/clear', {
      method: 'POST',
      headers: { origin },
      body: new URLSearchParams(),
    })
  expect((await clear('https://example.com')).status).toBe(403)
  const done = await clear('http://localhost')
  expect(await page(done.headers.get('location') ?? '')).toMatch(/已清空.*还没有短信/s)
})
