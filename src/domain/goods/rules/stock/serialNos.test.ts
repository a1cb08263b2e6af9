/*
 * Checks serial numbers from grouping and parsing through validation and generation to the list of
 * changes. The tests share `groups`, so none may alter it.
 */
import { expect, it } from 'vitest'
import {
  findSerialFault,
  generateSerialNos,
  getSNListArray,
  parseSerialLines,
  serialChanges,
  serialRuleFaults,
  withSerialChanges,
} from './serialNos'

const row = (storehouseId: number, serialNo?: string) => {
  return { storehouseId, storehouseName: `仓${storehouseId}`, number: 4, serialNo }
}
/**
 * Warehouse 2 comes first with A and C and a stock of 4, which leaves room for two more numbers.
 */
const groups = getSNListArray([row(2, 'A'), row(1, 'B'), row(2, 'C'), row(3)])

it('groups rows by warehouse, in the order of their first rows', () => {
  const listed = groups.map((group) => [group.storehouseId, ...group.serialNo.map(({ sn }) => sn)])
  expect(listed).toEqual([[2, 'A', 'C'], [1, 'B'], [3]])
})

// The full-width letter is a duplicate because parsing turns it into the A that the target holds.
// D, E and F fail by count: 2 + 3 is more than 4.
it.each([
  [' D 样机\n\nE\n', undefined],
  [' \n', '请在输入框填写序列号或者通过右上角按钮扫码添加序列号'],
  ['9'.repeat(33), '序列号长度不能够超过32'],
  ['Ａ', '序列号不能重复'],
  ['D\nD', '序列号不能重复'],
  ['B', '添加的序列号（B）已存在于其他仓库（仓1）'],
  ['D\nE\nF', '序列号个数不能超过库存数量（4）'],
])('adding %j: %s', (text, fault) => {
  expect(findSerialFault(parseSerialLines(text), groups[0]!, groups)).toBe(fault)
})

it.each([
  ['SN', '0098', ['SN0098', 'SN0099', 'SN0100']],
  ['', '9', ['9', '10', '11']],
])('generates from %s%s', (prefix, startNumber, expected) => {
  const generated = generateSerialNos({ prefix, startNumber, quantity: '3' })
  expect(generated.map(({ sn }) => sn)).toEqual(expected)
})

it.each([
  ['quantity', ['100'], ['0', '101', '1.5', '-1', '']],
  ['startNumber', ['0'], ['12345678901', '1a', '']],
  ['prefix', ['', 'a_1'], ['a-b', 'abcdefghijk']],
] as const)('checks the %s of the generator', (field, sound, refused) => {
  // A rule returns false for sound text and a message otherwise, so the filter keeps just the
  // refused ones.
  expect([...sound, ...refused].filter(serialRuleFaults[field])).toEqual(refused)
})

it('keeps only what changed, and shows it again', () => {
  // An empty list of changes yields fresh groups, so the edit below leaves `groups` as the state
  // to compare with.
  const edited = withSerialChanges(groups, [])
  edited[0]!.serialNo = parseSerialLines('C 划痕\nD')
  const changes = serialChanges(groups, edited)
  expect(changes.map(({ serialNo, change }) => `${serialNo} ${change}`)).toEqual([
    'A removed',
    'D added',
    'C remarked',
  ])
  // Order counts here too: C keeps its place when its remark changes, and D is appended after it.
  expect(withSerialChanges(groups, changes)).toEqual(edited)
})
