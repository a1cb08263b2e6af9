import { expect, it } from 'vitest'
import { noticeLabel, noticeTitle } from './noticeRows'

it.each([
  [{ businessType: 3 }, '秒杀', '秒杀通知'],
  [{ businessType: 3, pushName: '周末' }, '秒杀', '周末'],
  // The numbers of the automatic notices are the cloud's: its 10 need not be a debt.
  [{ businessType: 10 }, undefined, '通知'],
  [{ businessType: 10, ordersSn: 'XS1' }, undefined, 'XS1'],
])('the notice %o is marked %s and called %s', (notice, label, title) => {
  expect(noticeLabel(notice)).toBe(label)
  expect(noticeTitle(notice)).toBe(title)
})
