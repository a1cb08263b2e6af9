import { expect, test } from 'vitest'
import { dealAreaCode, getSearchInternationalCodes } from './diallingCodes'

test.each([
  ['', '+86'],
  ['0086', '+86'],
  ['00852', '+852'],
  ['0', '无'],
  ['无区号', '无'],
])('the prefix %j is shown as %s', (prefix, code) => {
  expect(dealAreaCode(prefix, '无')).toBe(code)
})

test.each(['香港', '+852'])('%s finds its region', (search) => {
  expect(getSearchInternationalCodes(search).map((region) => region.val)).toEqual(['00852'])
})
