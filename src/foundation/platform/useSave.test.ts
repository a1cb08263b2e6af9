/*
 * Each `useSave` has its own `saving` flag, so only the shared named ticket can stop the repeat.
 */
import { expect, it, vi } from 'vitest'
import { ticketOf, useSave } from './useSave'

it('a refund that never ends is not made twice, and holds up no other', () => {
  const refund = vi.fn(() => new Promise(() => undefined))
  for (const name of ['refund 1', 'refund 1', 'refund 2']) {
    // `run` reaches the task before its first await, so calls count at once.
    void useSave().run(refund, ticketOf(name))
  }
  expect(refund).toHaveBeenCalledTimes(2)
})
