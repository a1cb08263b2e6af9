/*
 * Checks that codes match as number or text, and that an unknown code empties its own level and
 * those below: 110100 is no city of 浙江省, so 110101 finds nothing either.
 */
import { expect, test } from 'vitest'
import { getAreaByCode } from './areas'

test.each([
  [
    [330000, '330100', 330106],
    ['浙江省', '杭州市', '西湖区'],
  ],
  [
    [330000, 110100, 110101],
    ['浙江省', '', ''],
  ],
  [
    [1, 330100, 330106],
    ['', '', ''],
  ],
])('the codes %j name %j', async (codes, names) => {
  expect(await getAreaByCode(codes)).toEqual(names)
})
