/*
 * Checks the wording and counting of messages: placeholders filled by order whatever their names,
 * the messages needed for a length, and the title of one or several coupons.
 */
import { expect, it } from 'vitest'
import { couponsTitle, fillTemplate, getNumberOfSm } from './texts'

it.each([
  ['送您${rule}，点击${url}领取', '送您满100减15，点击link领取'],
  ['${}和${b}和${c}', '满100减15和link和${c}'],
  ['只有${rule}', '只有满100减15'],
  ['没有占位符$1', '没有占位符$1'],
])('fills %s', (template, text) => {
  expect(fillTemplate(template, '满100减15', 'link')).toBe(text)
})

it('takes no value of its own for a pattern', () => {
  // Given as a plain replacement string, $& would put the matched placeholder back in.
  expect(fillTemplate('${a}${b}', '$&', '${c}')).toBe('$&${c}')
})

// One message holds 70 characters, but the parts of a longer text hold 67 each: 134 is exactly two
// parts, and 135 needs a third.
it.each([
  [0, 0],
  [70, 1],
  [71, 2],
  [134, 2],
  [135, 3],
])('needs for %i characters %i messages', (characters, messages) => {
  expect(getNumberOfSm(characters, 67)).toBe(messages)
})

it('names one coupon by its rule and several by their number', () => {
  const coupon = { shareTitle: '满100减15' }
  expect(couponsTitle([coupon])).toBe('满100减15')
  expect(couponsTitle([coupon, coupon])).toBe('2张')
})
