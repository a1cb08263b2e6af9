/*
 * Checks that confirmRefunded reads an order again before it decides, and that it asks only when
 * the newest known status calls for it. Each row holds the status first read, the second answer
 * and whether a question is due.
 */
import { expect, it, vi } from 'vitest'
import { showConfirm } from '@/foundation/platform'
import { getShopOrder } from './api'
import { confirmRefunded } from './opening'

// The user declines here, so false means that she was asked.
vi.mock('@/foundation/platform', async (load) => ({
  ...(await load<object>()),
  showConfirm: vi.fn(async () => false),
}))

it.each([
  ['was refunded meanwhile', '', { refundStatus: 'refund_success' }, true],
  ['was refunded, which a second answer leaves out', 'refund_success', {}, true],
  [
    'was to be refunded, which has failed',
    'refund_pending',
    { refundStatus: 'refund_error' },
    false,
  ],
])('before an order is sold that %s', async (_, refundStatus, now, isAsked) => {
  vi.mocked(showConfirm).mockClear()
  const answers = [{ refundStatus }, now]
  vi.stubGlobal(
    'fetch',
    async () => new Response(JSON.stringify({ statusCode: 1, object: answers.shift() })),
  )
  expect(await confirmRefunded([await getShopOrder('DD1')])).toBe(!isAsked)
  expect(vi.mocked(showConfirm)).toHaveBeenCalledTimes(isAsked ? 1 : 0)
})
