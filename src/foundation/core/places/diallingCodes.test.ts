/*
 * Covers showing a stored prefix, searching the regions, and splitting a stored number into prefix
 * and rest.
 */
import { expect, test } from 'vitest'
import { dealAreaCode, getSearchInternationalCodes, splitCellphone } from './diallingCodes'

// The empty prefix and 0086 both mean the mainland. "0" equals no stored prefix, so it gets the
// fallback text.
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

// A leading + is read as 00, after which 0086 is dropped and 00852 is split off.
test.each([
  ['13800138000', '', '13800138000'],
  ['+8613800138000', '', '13800138000'],
  ['0085291234567', '00852', '91234567'],
  ['139****0001', '', '139****0001'],
])('splits %s', (stored, prefix, number) => {
  expect(splitCellphone(stored)).toEqual({ prefix, number })
})
