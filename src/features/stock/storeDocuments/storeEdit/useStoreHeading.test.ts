/*
 * Checks that the business time follows the clock until a day is chosen, and then stays. The
 * mocked `onNewDay` keeps the callback it is given, so the test can start a new day itself, and
 * the mocked picker answers with a time 24 hours back.
 */
import { expect, it, vi } from 'vitest'
import { SELF_PICK_UP } from '@/domain/documents/rules/delivery'
import { IN } from '../doors'
import { toStoreOrder } from '../rules/records'
import { useStoreHeading } from './useStoreHeading'

const yesterday = Date.now() - 24 * 60 * 60 * 1000
let startNewDay = () => {}
vi.mock('@/foundation/widgets', () => ({
  onNewDay: (follow: () => void) => (startNewDay = follow),
}))
vi.mock('@/domain/documents/editor/businessDate', () => ({
  pickBusinessDate: async () => yesterday,
}))

it('keeps the day that was chosen, and else follows the clock', async () => {
  const order = toStoreOrder(IN, {})
  const { header, ...heading } = useStoreHeading(IN, {
    order,
    lines: [],
    delivery: SELF_PICK_UP,
    distributor: undefined,
  })
  header.businessTime = 0
  startNewDay()
  expect(header.businessTime).toBeGreaterThan(yesterday)
  await heading.chooseBusinessDate()
  startNewDay()
  expect(header.businessTime).toBe(yesterday)
})
