/*
 * Pins the orders that the sorting helpers produce, including the sign of `compareString`, which
 * is 1 when the first value sorts earlier, and the way ties fall in a descending list.
 */
import { expect, test } from 'vitest'
import { getFirstLetter } from '../text/pinyin'
import { bubbleSort, compareArray, compareString } from './sorting'

test.each([
  ['ab', 'abc', 1],
  ['#', '1', 1],
  ['9', 'a', 1],
  ['z', '啊', 1],
  ['_', 'a', 1],
  ['A1', 'a1', 0],
  ['#', '!', 0],
  ['苹果', '啤酒', 1],
  ['茶', '白', -1],
  [null, 0, 1],
])('%j against %j gives %d', (a, b, order) => {
  expect(compareString(a, b)).toBe(order)
})

test('pinyin initials', () => {
  const initials = [...'安八擦搭饿发高哈鸡咖拉妈拿欧趴七然撒他挖西压杂做'].map(getFirstLetter)
  expect(initials.join('')).toBe('abcdefghjklmnopqrstwxyzz')
})

test('descending turns equal lines round in `compareArray`, but not in `bubbleSort`', () => {
  const lines = () => [
    { id: 'a', stock: 9 },
    { id: 'b', stock: 10 },
    { id: 'c', stock: 9 },
  ]
  const ids = (list: { id: string }[]) => list.map((line) => line.id).join('')
  // As text, 10 gets the key "1110" and 9 gets "19", so b comes first.
  expect(ids(compareArray(lines(), 'stock'))).toBe('bac')
  // Ascending by number gives a, c, b, and reversing that whole list puts c before a.
  expect(ids(compareArray(lines(), 'stock', true, 'number'))).toBe('bca')
  expect(ids(bubbleSort(lines(), 'stock', 'desc'))).toBe('bac')
  expect(ids(bubbleSort(lines(), 'stock'))).toBe('acb')
})
