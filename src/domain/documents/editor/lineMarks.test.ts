/*
 * Checks that piecesOf names a line's serial numbers only beside another picked line of the same
 * goods; one with quantity 0 does not count.
 */
import { expect, it } from 'vitest'
import { sampleLine } from '@/domain/lines/rules/sampleGoods'
import { piecesOf } from './lineMarks'

it('a line names its serial numbers once the same goods stand on another', () => {
  const phone = sampleLine({ saleSerialNos: [{ serialNo: 'SN1' }] })
  expect(piecesOf(phone, [phone])).toBe('')
  expect(piecesOf(phone, [phone, sampleLine()])).toBe('SN1')
  expect(piecesOf(phone, [phone, sampleLine({ quantity: 0 })])).toBe('')
})
