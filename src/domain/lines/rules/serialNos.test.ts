/*
 * Checks which typed rows become serial numbers, and which fault is told.
 */
import { expect, it } from 'vitest'
import { addTypedSerialNos } from './serialNos'

// A repeated number is a fault, yet its newer remark replaces the old one. A quantity of 2.5 has
// room for two numbers.
it.each([
  ['A r1 more\n\n B\nC', 3, ['A r1', 'C '], undefined],
  ['A r1\nA r2', 3, ['A r2'], '序列号不能重复'],
  ['OTHER', 3, [], '序列号不能重复'],
  ['ＭＤ９９　（坏）', 3, ['MD99 （坏）'], undefined],
  [`${'9'.repeat(33)}\nB`, 3, ['B '], '序列号长度不能够超过32'],
  ['A\nB\nC', 2.5, ['A ', 'B '], '添加的序列号数量不能超过购买数量'],
])('takes typed serial numbers (%j for %d)', (text, quantity, taken, fault) => {
  const added = addTypedSerialNos(text, { own: [], others: [{ serialNo: 'OTHER' }], quantity })
  expect(added.serialNos.map(({ serialNo, remark }) => `${serialNo} ${remark}`)).toEqual(taken)
  expect(added.fault).toBe(fault)
})
