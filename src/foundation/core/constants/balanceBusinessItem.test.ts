/*
 * Checks that a code's tens digit tells its area: the codes 20 to 29, for example, must be six,
 * all named for purchases or suppliers.
 */
import { expect, it } from 'vitest'
import { BalanceBusinessItem } from './balanceBusinessItem'

it.each([
  [2, /采购|供应商/, 6],
  [3, /销售|客户/, 6],
  [5, /^库存/, 2],
  [6, /调[拔拨]/, 5],
])('finds what moved a balance in the area %d by its code', (area, name, count) => {
  const items = BalanceBusinessItem.getBusinessItem.filter(
    ({ val }) => Math.floor(val / 10) === area,
  )
  expect(items.filter(({ text }) => name.test(text))).toHaveLength(count)
  expect(items).toHaveLength(count)
})
