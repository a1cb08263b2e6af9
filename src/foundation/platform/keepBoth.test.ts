/*
 * Lays the edits of one user over a record that a colleague may have changed since it was opened,
 * and checks the merged result. The arguments come as stored, opened, edited. The confirm dialog
 * is mocked to decline, so a conflict ends in a `dropped` error, and a merge that resolves has met
 * none.
 */
import { expect, test, vi } from 'vitest'
import { filled } from '@/foundation/core/http/sent'
import { keepBoth, keepBothInParts, keepBothTicks, keepBothWithin } from './keepBoth'
import { showConfirm } from './windows/dialogs'

vi.mock('./windows/dialogs', () => ({ showConfirm: vi.fn(() => Promise.resolve(false)) }))

interface Rule {
  field?: string
  value: number
}

const rules = (values: Record<string, number>): Rule[] =>
  Object.entries(values).map(([field, value]) => ({ field, value }))

const save = async (stored: Rule[], edited: Rule[]) => {
  const { lay, layRows, ask } = keepBothInParts()
  const opened = rules({ b: 1, a: 1, c: 1 })
  const whole = layRows(stored, opened, edited, ({ field }) => field ?? '')
  // Nothing of hers changed here, so this part has no conflict. It must not wipe out one that
  // `layRows` found before it, as `ask` speaks for both parts.
  lay({ name: '甲' }, { name: '乙' }, { name: '乙' })
  await ask()
  return whole
}

test('two people who change different rows of a list keep what both have changed, in her order', async () => {
  // Row c goes because the colleague removed it and she left it alone. Her new row e changes the
  // list of keys, so her order leads and the colleague's d follows at the end.
  expect(await save(rules({ b: 1, a: 5, d: 9 }), rules({ b: 7, a: 1, c: 1, e: 6 }))).toEqual(
    rules({ b: 7, a: 5, e: 6, d: 9 }),
  )
  expect(showConfirm).not.toHaveBeenCalled()
})

test('rows that only a colleague has moved stay where they are now', async () => {
  const moved = { c: 1, b: 1, a: 1 }
  expect(await save(rules(moved), rules({ b: 1, a: 7, c: 1 }))).toEqual(rules({ ...moved, a: 7 }))
})

test.each([
  ['changed', { b: 1, a: 5, c: 1 }],
  ['removed', { b: 1, c: 1 }],
])(
  'who changes a row that a colleague has %s is asked, and may think better of it',
  async (_, stored) => {
    await expect(save(rules(stored), rules({ b: 1, a: 8, c: 1 }))).rejects.toMatchObject({
      kind: 'dropped',
    })
  },
)

// An id in the opened record and none in the stored one marks a bad reply, and `lay` throws before
// it merges anything.
test('a record that the second reading lacks is not replaced by a blank one', () => {
  const { lay } = keepBothInParts()
  const opened = { id: 3, name: '甲', fee: 5 }
  const blank = { id: 0, name: '', fee: 0 }
  expect(() => lay(blank, opened, { ...opened, name: '乙' })).toThrow('数据异常')
})

test.each([
  ['lacks', {}, '常客'],
  ['has emptied', { remark: null }, ''],
])('what the second reading %s', async (_, told, remark) => {
  const opened = { name: '甲', remark: '常客' }
  const stored = filled({ name: '', remark: '' }, { name: '乙', ...told })
  expect(await keepBoth(stored, opened, { ...opened })).toEqual({ name: '乙', remark })
})

// The empty keys become the names `#` and `##`, so the second row does not overwrite the first.
test('rows that cannot be told apart stay rows of their own', async () => {
  const unnamed = [{ value: 1 }, { value: 1 }]
  const { layRows } = keepBothInParts()
  expect(layRows<Rule>(unnamed, unnamed, [{ value: 2 }, { value: 1 }], () => '')).toEqual([
    ...[{ value: 2 }, { value: 1 }],
  ])
})

test('two people who tick in one list keep what both have ticked and unticked', async () => {
  // She unticked 1 and ticked 4, the colleague unticked 3 and ticked 6, and both ticked 5.
  expect(await keepBothTicks({}, [1, 2, 5, 6], [1, 2, 3], [2, 3, 4, 5])).toEqual([2, 4, 5, 6])
})

test.each([
  ['has arrived', [2, 3], [1, 2]],
  ['has not arrived', [1, 2], [1, 2]],
  ['has arrived before a colleague ticked another', [2, 3, 9], [2, 9, 1]],
])('ticks go back to what they were after a save that %s', async (_, stored, whole) => {
  const opened = [1, 2]
  // The same object must serve both calls, since the former save is remembered by it. Without
  // that, the second call would see no change of hers, and a stored 2, 3 would stay.
  const form = {}
  await keepBothTicks(form, opened, opened, [2, 3])
  const ticks = await keepBothTicks(form, stored, opened, opened)
  expect(ticks.sort()).toEqual(whole.sort())
})

test('a record within a record keeps what both have changed, and none is added', async () => {
  interface Shop {
    name: string
    config?: { scale: number; addition: number }
  }
  const save = (stored: Shop, edited: Shop) =>
    keepBothWithin(['config'], stored, { name: '甲', config: { scale: 1, addition: 1 } }, edited)
  const stored = { name: '乙', config: { scale: 5, addition: 1 } }
  expect(await save(stored, { name: '甲', config: { scale: 1, addition: 7 } })).toEqual({
    name: '乙',
    config: { scale: 5, addition: 7 },
  })
  // With no `config` in the edited record the part is skipped, so no empty one appears in the
  // result.
  const bare = { name: '甲' }
  expect(await keepBothWithin<'config', Shop>(['config'], bare, bare, { name: '丙' })).toEqual({
    name: '丙',
  })
})
