/*
 * Checks that five reading functions accept a reply that holds nothing but its `object`, and
 * reject one that holds nothing at all.
 */
import { expect, it, vi } from 'vitest'
import { diraServices } from '@/foundation/core/http'
import { getUserCategory } from './sms/api'
import { getSchedulePlan, getSmsBill, getSmsBillDetail } from './sms/campaignApi'
import { getAutoReplyList } from './officialAccount/api'

const QUERY = { templateName: '', beginTime: 1, endTime: 2 }
const rows = [{ id: 1 }]

it.each<[string, () => Promise<unknown>, object]>([
  ['settings', () => getUserCategory({ categoryId: 18, moduleId: 2 }), { category: { isOpen: 1 } }],
  ['records', () => getSmsBill(1, QUERY), { rows }],
  ['planned sends', () => getSchedulePlan(1, QUERY), { rows }],
  ['recipients', () => getSmsBillDetail(1, 5, ''), { rows }],
  ['automatic replies', () => getAutoReplyList(1, 1), { rows }],
])('%s are read from a reply without a status code, but not from an empty one', async (...read) => {
  const [, ask, object] = read
  // Both ways of posting are stubbed, so a case works whichever of the two its function uses.
  const asked = [
    vi.spyOn(diraServices, 'fullPathHttpPost'),
    vi.spyOn(diraServices, 'fullPathPostEncode'),
  ]
  for (const request of asked) request.mockResolvedValue({ object })
  expect(await ask()).toMatchObject(object)
  // The empty reply must end in a rejection, so that a failed read is not taken for an empty list.
  for (const request of asked) request.mockResolvedValue({})
  await expect(ask()).rejects.toThrow()
})
