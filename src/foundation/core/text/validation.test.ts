/*
 * Checks the password verdicts, the phone number rules per prefix, and which pasted texts are
 * reduced to a bare mobile number.
 */
import { expect, test } from 'vitest'
import { isValidCellPhoneNo, plainCellphone, validatePassword } from './validation'

// The second password has 7 characters once trimmed. The third has 9, but the blank inside breaks
// the same rule and so gives the length message. In the last, 茶 serves as the special character.
test.each([
  ['  ', '不能为空'],
  [' Ab1!567 ', '长度不合法'],
  ['Ab1! 5678', '长度不合法'],
  ['Abcd12345', '格式不正确'],
  ['Abcd123茶', '密码格式正确'],
])('the password %j: %s', (password, reason) => {
  expect(validatePassword(password)).toEqual({
    valid: reason === '密码格式正确',
    message: expect.stringContaining(reason),
  })
})

// The old rule takes 11 digits only when the first is 0; the new one takes them without it.
test.each([
  ['13800138000', '', false, true],
  ['12800138000', '', false, false],
  ['138 0013 8000', '', false, false],
  ['912345678', '00852', false, true],
  ['01234567890', '0044', false, true],
  ['11234567890', '0044', false, false],
  ['11234567890', '0044', true, true],
])('%s with the prefix %j (new rule: %s) is valid: %s', (number, prefix, isNewRule, valid) => {
  expect(isValidCellPhoneNo(number, prefix, isNewRule)).toBe(valid)
})

// A leading 86 is dropped only after a "+" or "00", or before a separator, so "8613800138000"
// stays whole.
test.each([
  ['138 0013 8000 ', '13800138000'],
  ['\u202d+86 138-0013-8000\u202c', '13800138000'],
  ['0086 13800138000', '13800138000'],
  ['13800138000-', '13800138000-'],
  ['13800138000-1234', '13800138000-1234'],
  ['8613800138000', '8613800138000'],
  ['138 0013 800', '138 0013 800'],
  ['+1 380 013 8000', '+1 380 013 8000'],
  ['0531-8888 6666', '0531-8888 6666'],
  ['福满多 2 店', '福满多 2 店'],
])('of the pasted %j she keeps %j', (pasted, kept) => {
  expect(plainCellphone(pasted)).toBe(kept)
})
