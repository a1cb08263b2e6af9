import { expect, it, vi } from 'vitest'
import { RequestError } from '@/foundation/core/http'
import { showConfirm } from '@/foundation/platform'
import { ORDER_STATE } from '../types'
import { sendOrAsNew } from './lostDraft'

vi.mock('@/foundation/platform', () => ({
  showConfirm: vi.fn(),
  withSpinner: (work: Promise<unknown>) => work,
}))
vi.mock('@/foundation/platform/toast')

const refusal = new RequestError('refused', { message: '单据不存在或已被删除' })

it.each([
  ['deleted and wanted as a new one', true, 'sent anew'],
  ['deleted and not wanted', false, 'dropped'],
  // Its goods would be booked twice.
  ['completed by a colleague', undefined, 'refused'],
])('a refused draft that was %s', async (_fate, isWanted, expected) => {
  vi.mocked(showConfirm).mockResolvedValue(!!isWanted)
  let isNew = false
  const outcome = sendOrAsNew(async () => (isNew ? 'sent anew' : Promise.reject(refusal)), {
    name: '草稿 ZZ01',
    getState: async () =>
      isWanted === undefined ? ORDER_STATE.sold : Promise.reject(new RequestError('refused')),
    forget: () => (isNew = true),
  })
  expect(await outcome.catch((error: RequestError) => error.kind)).toBe(expected)
})
