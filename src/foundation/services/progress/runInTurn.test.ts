/*
 * Checks how a run through several items ends when the work on one fails: a refusal leads to a
 * question, a lost connection rejects the whole run unasked.
 */
import { expect, it, vi } from 'vitest'
import { RequestError } from '@/foundation/core/http'
import { runInTurn } from './runInTurn'

// Runs the work at once without a dialog, so that the result is that of the loop alone.
vi.mock('./progress', () => ({
  withProgress: (_text: string, work: (report: () => void) => unknown) => work(() => undefined),
}))

const refusal = (message: string) => new RequestError('refused', { message })

it.each([
  ['goes on when the user wants to', true, [1, 2, 3], true],
  ['drops the rest when she does not', false, [1, 2], false],
])('after a refusal it %s', async (_, answer, worked, isThrough) => {
  const done: number[] = []
  const goesOn = vi.fn().mockResolvedValue(answer)
  const work = async (item: number) => {
    done.push(item)
    if (item === 2) throw refusal('没有库存')
  }
  expect(await runInTurn({ text: '正在处理', items: [1, 2, 3], work, goesOn })).toBe(isThrough)
  expect(done).toEqual(worked)
  // Item 2 stands at position 1 of 3, so 3 - 1 - 1 = 1 item is left.
  expect(goesOn).toHaveBeenCalledWith(expect.objectContaining({ message: '没有库存' }), 2, 1)
})

it('ends at once when the connection is lost', async () => {
  const work = vi.fn().mockRejectedValue(new RequestError('noReply', { message: '网络异常' }))
  const goesOn = vi.fn()
  await expect(runInTurn({ text: '', items: [1, 2], work, goesOn })).rejects.toThrow('网络异常')
  expect(work).toHaveBeenCalledTimes(1)
  expect(goesOn).not.toHaveBeenCalled()
})
