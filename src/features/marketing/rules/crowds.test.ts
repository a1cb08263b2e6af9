/*
 * Takes crowd conditions through the edit form and back, checks typed ranges, and pins the
 * conditions, reminders and notices made for members. Stored rules go in through toForm and come
 * out through toRules, so a loss on either side shows up as a difference. The reminders are
 * measured from one fixed moment.
 */
import { expect, it } from 'vitest'
import type { Condition, Crowd } from '../crowds/types'
import { pointNoticeOf, toBatchMember } from './batchMembers'
import { checkDays, checkNumsRules, toForm, toRules } from './crowdRules'
import { noFilter, toConditions, withClosedRanges } from './memberFilter'
import { birthdayReminder, businessTimeReminder } from './memberTexts'

const crowd = (rules: Condition[]): Crowd => ({
  id: 1,
  name: '',
  remark: '',
  type: '',
  defaultCrowdRules: 0,
  rules,
})

it('edits a crowd without losing what it does not know', () => {
  const rules: Condition[] = [
    { field: 'ordersBusinessDays', values: [31, 90] },
    { field: 'rulesClientTag', values: [3] },
    { field: 'birthday', values: ['7'] },
    { field: 'somethingNew', values: ['x'] },
  ]
  const form = toForm(crowd(rules))
  expect(form).toMatchObject({
    timeSelect: 'ordersBusinessDays',
    isOn: { ordersBusinessTime: true },
  })
  // toRules follows the order in which toForm switched the fields on, then appends the unknown
  // conditions. The lists match because the unknown one stands last; from the middle it would come
  // back at the end.
  expect(toRules(form)).toEqual(rules)
  form.isOn.ordersBusinessTime = false
  expect(toRules(form)).toEqual(rules.slice(1))
})

it('opens a time range by its dates, and sends whole days', () => {
  const day = new Date(2024, 2, 5, 9).getTime()
  const form = toForm(
    crowd([
      { field: 'ordersBusinessTime', values: ['2024-03-05 09:00:00', '2024-03-05 09:00:00'] },
    ]),
  )
  expect(form).toMatchObject({
    timeSelect: 'ordersBusinessTime',
    ranges: { ordersBusinessTime: { min: day, max: day } },
  })
  const [{ values } = { values: [] }] = toRules(form)
  // The values are ISO texts, so they are compared as moments, which holds in any time zone. The
  // form keeps 09:00, while sending widens it to the day's first and last millisecond.
  expect(values.map((value) => new Date(value).getTime())).toEqual([
    new Date(2024, 2, 5).getTime(),
    new Date(2024, 2, 6).getTime() - 1,
  ])
})

// The limit is checked before the order and empties the typed bound alone, while a reversed range
// loses both. A max of 0 counts as open, so 5 and 0 pass.
it.each([
  [{ min: 5, max: 3 }, {}, '请将整数较小的值放在前面'],
  [{ min: 5, max: 0 }, { min: 5, max: 0 }, undefined],
  [{ min: 5, max: 100 }, { min: 5, max: undefined }, '请输入0-99范围内的整数'],
])('checks the range %j', (range, left, message) => {
  expect(checkNumsRules(range, 'max', 99)).toEqual({ range: left, message })
})

it('empties dates in the wrong order', () => {
  expect(checkDays({ min: 2, max: 1 })).toEqual({ range: {}, message: '请选择正确的日期范围' })
})

it('sends a lone bound of money as both, and nothing for an empty filter', () => {
  const filter = withClosedRanges({ ...noFilter(), ordersAmount: { max: 500 } })
  expect(toConditions(filter, '王')).toEqual([
    { field: 'ordersAmount', values: [500, 500] },
    { field: 'searchKey', values: ['王'] },
  ])
  expect(toConditions(withClosedRanges(noFilter()))).toEqual([])
})

const NOW = new Date(2024, 2, 1, 15).getTime()

// 2024 is a leap year, so 29 February has just passed. In 1990 that date rolls over to 1 March,
// hence today. The 1988 birthday is next due on 1 March 2025, 365 days on.
it.each([
  [new Date(1990, 2, 1), '今天'],
  [new Date(1990, 2, 2), '明天'],
  [new Date(1990, 2, 11), '10'],
  [new Date(1990, 1, 29), '今天'],
  [new Date(1988, 1, 29), '365'],
])('a birthday on %s is due %s', (birthday, text) => {
  expect(birthdayReminder(birthday.getTime(), NOW)).toBe(text)
})

// Rounding whole days down would give 0 and 1, rounding up 1 and 2, so the first two rows exclude
// both. 1200 days exceed what is shown in figures.
it.each([
  [3, '0'],
  [25, '2'],
  [1200 * 24, '999+'],
])('a purchase %i hours ago reads %s', (hours, text) => {
  expect(businessTimeReminder(NOW - hours * 3_600_000, NOW)).toBe(text)
})

it('tells of points, and of their worth where they have one', () => {
  const rate = { clientName: '王', clientScore: 0, offsetPoints: 0, offsetAmount: 0 }
  expect(pointNoticeOf(rate)).toBe('尊敬的王先生/女生，您还有0积分未使用。')
  expect(pointNoticeOf({ ...rate, offsetPoints: 100, offsetAmount: 1 })).toContain(
    '每100积分，可抵现金1元。',
  )
})

it('marks a member without a mobile number', () => {
  const member = {
    id: 9,
    clientId: 2,
    clientName: '',
    clientItem: null,
    headImg: '',
    cellphone: '0571-88',
    phone: '',
    birthday: 0,
    lastBusinessTime: 0,
    lastVisitTime: 0,
    lastReadTime: 0,
  }
  // The id is the member's clientId, 2, and not its own id, 9.
  const unsupported = { id: 2, disabled: true, isValidCellPhone: '手机号码不支持' }
  expect(toBatchMember(member)).toMatchObject(unsupported)
  expect(toBatchMember({ ...member, cellphone: '13900000002' }).disabled).toBe(false)
})
