/*
 * Plays through putOnSaleFirst with scripted server replies and a scripted answer to the question.
 * Each row states whether the notice may go on and which alert, if any, is shown.
 */
import { expect, it, vi } from 'vitest'
import { diraServices } from '@/foundation/core/http'
import { showAlert, showConfirm } from '@/foundation/platform'
import { putOnSaleFirst } from './usePublishing'

vi.mock('@/foundation/platform/windows/dialogs')

const twoMissing = { statusCode: 1, object: [7, 8] }

it.each<[string, (object | Error)[], boolean, boolean, string?]>([
  ['all is on sale', [{ statusCode: 1, object: [] }], false, true],
  ['the check fails', [new Error('offline')], false, true],
  ['the user backs out', [twoMissing], false, false],
  ['the goods are put on sale', [twoMissing, { statusCode: 1 }], true, true],
  ['that is refused', [twoMissing, { statusCode: 0, content: '' }], true, false, '上架商品失败'],
])('before a notice, when %s', async (_, replies, agrees, goesOn, alert) => {
  // Calls recorded for an earlier row would otherwise count in this one.
  vi.clearAllMocks()
  // A copy, because shift() would empty the array in the table.
  const waiting = [...replies]
  const post = vi.spyOn(diraServices, 'post').mockImplementation(async () => {
    const reply = waiting.shift()
    if (reply instanceof Error) throw reply
    return reply
  })
  vi.mocked(showConfirm).mockResolvedValue(agrees)

  expect(await putOnSaleFirst(['A', 'B'])).toBe(goesOn)
  // One scripted reply means only the check was sent; two mean that the missing ids 7 and 8 were
  // sent on as well.
  expect(post.mock.calls.map(([, sent]) => sent)).toEqual(
    [['A', 'B'], { goodsId: [7, 8] }].slice(0, replies.length),
  )
  expect(vi.mocked(showAlert).mock.calls).toEqual(alert ? [[alert]] : [])
})
