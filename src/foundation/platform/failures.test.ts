/*
 * Passes two request failures and one fault to `reportFailure`, and looks at what reaches a
 * `fetch` that rejects as if offline.
 */
import { expect, it, vi } from 'vitest'
import { RequestError } from '@/foundation/core/http'
import { reportFailure } from './failures'

vi.mock('@/foundation/core/domains', async (original) => ({
  ...(await original()),
  errorWebhook: 'https://robot.example',
}))

it('the chat robot hears of a fault, with the place where it happened, and of no failed request', () => {
  const fetch = vi.fn<typeof globalThis.fetch>().mockRejectedValue(new TypeError('offline'))
  vi.stubGlobal('fetch', fetch)
  vi.spyOn(console, 'error').mockReturnValue()
  reportFailure(new RequestError('dropped'))
  reportFailure(new RequestError('refused'))
  reportFailure(new TypeError('no such row'))
  expect(fetch).toHaveBeenCalledTimes(1)
  // The dot stops at a line break, so message and stack must share one line of the body.
  expect(fetch.mock.lastCall?.[1]?.body).toMatch(/TypeError: no such row.*failures\.test\.ts/)
})
