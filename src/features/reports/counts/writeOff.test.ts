/*
 * Checks how a write-off remark is put together, and that the action is offered only for a row
 * with an order number and no mark yet.
 */
import { expect, it } from 'vitest'
import { writeOff, writtenOffRemark } from './writeOff'

it('puts what was typed before the count’s own remark', () => {
  expect(writtenOffRemark('已赔', '月底盘点')).toBe('核销：已赔/月底盘点')
  expect(writtenOffRemark('已赔', '')).toBe('核销：已赔')
})

it.each([
  [{ orderNo: 'PD1', remark: '月底盘点' }, '核销'],
  [{ orderNo: 'PD1', remark: null }, '核销'],
  [{ orderNo: 'PD1', remark: '核销：已赔' }, undefined],
  [{ remark: '' }, undefined],
])('offers %o the write-off as %s', (row, text) => {
  expect(writeOff.text(row)).toBe(text)
})
