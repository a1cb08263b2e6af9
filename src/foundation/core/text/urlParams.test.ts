/*
 * Checks that one reader leaves values encoded and the other decodes a single value by its exact
 * name.
 */
import { expect, test } from 'vitest'
import { getParameterByName, getUrlParam } from './urlParams'

// "b" has no "=" and "=c" has no name, so both drop out; the later "a" wins.
test('all parameters come as they stand', () => {
  expect(getUrlParam('https://a.cn/?a=1&b&=c&d=x=%20&a=2')).toEqual({ a: '2', d: 'x=%20' })
})

test.each([
  ['name', '红 茶'],
  ['na', undefined],
  ['n.me', undefined],
  ['flag', ''],
  ['off', '50%'],
  ['ids[]', '3'],
])('the parameter %s is %j', (name, value) => {
  // "50%" cannot be decoded and comes back raw; "ids[]" is found behind the "#".
  const link = 'https://a.cn/?name=%E7%BA%A2+%E8%8C%B6&flag&off=50%#/page?ids[]=3'
  expect(getParameterByName(name, link)).toBe(value)
})
