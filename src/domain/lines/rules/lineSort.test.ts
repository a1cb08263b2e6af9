/*
 * Follows the sort choice through successive taps and applies each result to the same goods.
 */
import { expect, it } from 'vitest'
import { nextSort, ORDER_OF_ENTRY, sortGoods } from './lineSort'

it('sorts descending first, turns round on a second tap, and compares stock as numbers', () => {
  // As text, 9 would come before 100 in descending order.
  const goods = [{ number: 9 }, { number: 100 }, { number: 10 }]
  const first = nextSort(ORDER_OF_ENTRY, 'number')
  const second = nextSort(first, 'number')
  expect(sortGoods(goods, first).map(({ number }) => number)).toEqual([100, 10, 9])
  expect(sortGoods(goods, second).map(({ number }) => number)).toEqual([9, 10, 100])
  // Order of entry returns the list as it stands, so earlier sorts must not have reordered it.
  expect(sortGoods(goods, nextSort(second, 'detail'))).toEqual(goods)
  expect(nextSort(second, 'name').groupSort).toBe(true)
})
