/*
 * Runs the recipient picker against a fixed page of three clients, two of them without an id. The
 * tests cover how such clients are told apart and what "all" does to a choice made earlier.
 */
import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { useRecipientPicker } from './recipientPickerCtrl'

/**
 * Vitest lifts `vi.mock` above the imports, so the data its factory uses is hoisted too.
 */
const found = vi.hoisted(() => [
  { id: 7, clientName: '王', cellphone: '13800000001' },
  { clientName: '李', cellphone: '13800000002' },
  { clientName: '周', cellphone: '13800000003' },
])

vi.mock('../../campaignApi', () => ({
  getClientPage: () => Promise.resolve({ rows: found, total: 1 }),
}))

it('recipients without an id stay apart, and each can be chosen', async () => {
  const picker = effectScope().run(() => useRecipientPicker([]))
  await vi.waitFor(() => expect(picker?.list.rows.value).toHaveLength(3))
  for (const client of found) picker?.ticks.toggle(client)
  expect(picker?.chosenClients()).toEqual(found)
})

it('"all" leaves nobody chosen who is not in sight', async () => {
  // Not among the found rows, so it is known only through the choice handed in.
  const elsewhere = { id: 9, clientName: '赵', cellphone: '13800000009' }
  const picker = effectScope().run(() => useRecipientPicker([elsewhere]))
  await vi.waitFor(() => expect(picker?.list.rows.value).toHaveLength(3))
  picker?.ticks.toggleAll()
  expect(picker?.chosenClients()).toEqual(found)
  // With the three in sight still ticked, "all" now counts as on. The next toggle therefore clears
  // everything, this client included.
  picker?.ticks.toggle(elsewhere)
  picker?.ticks.toggleAll()
  expect(picker?.chosenClients()).toEqual([])
})
