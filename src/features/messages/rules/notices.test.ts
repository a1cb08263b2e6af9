/*
 * Checks the rules for notices by sending small forms through them at a fixed clock. Most forms
 * start from newNotice, get their changes from formWith, and become records through saveParams,
 * which noticeProblem and setSaveText then judge or describe. Records go back into a form through
 * setPushEventInfo, so saving and loading are tested against each other. The remaining tests hand
 * plain times, delays or stored records straight to the rule in question.
 */
import { expect, it } from 'vitest'
import type { Notice } from '../notices/types'
import { configConstant, type NoticeType } from './noticeKinds'
import {
  delayProblems,
  deleteText,
  newNotice,
  type NoticeConfig,
  noticeProblem,
  pushTimeProblem,
  saveParams,
  setPushEventInfo,
  setSaveText,
} from './notices'

/**
 * Months count from zero, so this is 1 March 2025, 09:00 local time. The expected texts show local
 * time too, so they hold in whatever zone the tests run.
 */
const NOW = new Date(2025, 2, 1, 9, 0).getTime()
const at = (day: number, hour = 0, minute = 0) => new Date(2025, 2, day, hour, minute).getTime()

/**
 * newNotice alone would plan for 10:00 and send at once. Here the time is 09:30 and nowSend is
 * off, so that the time rules apply. The change is spread last and wins over both.
 */
const formWith = (type: NoticeType, change: Partial<NoticeConfig>) => ({
  ...newNotice(type, NOW),
  selectGoodsSns: ['7'],
  pushTime: at(1, 9, 30),
  nowSend: false,
  ...change,
})

/**
 * The values differ from those of newNotice, so a field lost on the way shows up: a lost interval
 * would come back as 1 instead of 7, a lost hour as "09:00" instead of "07:00".
 */
const FULL: Partial<NoticeConfig> = {
  isOpenNotice: true,
  pushName: '新品到货',
  selectFansType: 'batchFans',
  selectFansIds: ['o1', 'o2'],
  activities: [{ activityId: 3, activityName: '三月' }],
  isDelayedNotice: true,
  delayTime: 5,
  balance: 800,
  timeInterval: 7,
  sendTime: '07:00',
  receiptStartTime: at(1),
  receiptEndTime: at(2),
}

it.each(Object.keys(configConstant) as NoticeType[])(
  'a saved notice about %s loads back into the same form',
  (type) => {
    // One audience for each client range: 1 for all, 2 for types, 3 for single clients.
    const audiences: Partial<NoticeConfig>[] = [
      { selectClientType: 'allClient' },
      { selectClientType: 'clienType', selectClientTypeIds: [4, 5] },
      { selectClientType: 'batchClient', selectClientIds: [8] },
    ]
    for (const clients of audiences) {
      const saved = saveParams(type, formWith(type, { ...FULL, ...clients }))
      const loaded = newNotice(type, NOW)
      setPushEventInfo(loaded, saved)
      // Compares two records, not two forms. The form also holds values that this kind does not
      // save, such as a balance for a kind without the debt field, and those rightly do not come
      // back.
      expect(saveParams(type, loaded)).toEqual(saved)
    }
  },
)

it('a choice of nobody is refused, and fans or clients alone will do', () => {
  const problemOf = (change: Partial<NoticeConfig>) =>
    noticeProblem('goods', saveParams('goods', formWith('goods', change)), { now: NOW })
  expect(problemOf({})).toBe('请选择客户或粉丝')
  // A range without ids reaches nobody, so it is refused like no choice at all.
  expect(problemOf({ selectClientType: 'clienType' })).toBe('请选择客户或粉丝')
  // The fans already make this a valid choice, so only the half-made choice of clients is named.
  expect(problemOf({ selectClientType: 'batchClient', selectFansType: 'allFans' })).toBe(
    '请选择客户',
  )
  expect(problemOf({ selectFansType: 'allFans' })).toBeUndefined()
  expect(problemOf({ selectClientType: 'allClient' })).toBeUndefined()
  // Goods are checked before the audience.
  expect(problemOf({ selectClientType: 'allClient', selectGoodsSns: [] })).toBe('请选择商品')
})

it('a planned notice goes out before its sale has ended, and within the minute on show at once', () => {
  const problemAt = (pushTime: number) => {
    const notice = saveParams(
      'goods',
      formWith('goods', { pushTime, selectClientType: 'allClient' }),
    )
    // The clock stands at 09:00:30. noticeProblem sets its seconds to zero, so a notice planned
    // for 09:00:00 still counts as not past.
    return noticeProblem('goods', notice, { now: NOW + 30_000, endTime: at(1, 10) })
  }
  expect(problemAt(NOW)).toBeUndefined()
  expect(problemAt(at(1, 10, 1))).toBe('通知时间不能超过活动结束时间！')
})

// Fans come before clients, joined by "、". A notice sent at once names no time, a coupon speaks of
// client categories, and an automatic notice asks a plain question without its audience.
it.each<[NoticeType, Partial<NoticeConfig>, string]>([
  [
    'goods',
    { selectFansType: 'batchFans', selectFansIds: ['a', 'b', 'c'], selectClientType: 'allClient' },
    '将于 2025-03-01 09:30向3个粉丝、全部客户发送通知，确认是否发送？',
  ],
  [
    'goods',
    { selectClientType: 'batchClient', selectClientIds: [1, 2] },
    '将于 2025-03-01 09:30向2个客户发送通知，确认是否发送？',
  ],
  [
    'coupon',
    { nowSend: true, selectFansType: 'allFans', selectClientType: 'allClient' },
    '即将向全部粉丝、全部客户分类发送通知，确认是否发送？',
  ],
  ['debt', { selectFansType: 'allFans' }, '确认保存通知？'],
])('asks before a notice about %s is saved', (type, change, text) => {
  expect(setSaveText(type, saveParams(type, formWith(type, change)))).toBe(text)
})

it('names whom a deleted notice would have reached', () => {
  expect(deleteText(formWith('goods', { selectFansIds: ['a', 'b'] }))).toBe(
    '将于2025-03-01 09:30向2个粉丝、全部客户发送通知，删除通知将无法发送通知，是否确认删除通知',
  )
})

// Days are compared before times, which decides the message. 13:00 on the 10th is past noon on the
// last day and fails by its time, while midnight on the 11th fails by its date.
it.each([
  [new Date(2025, 1, 28, 23).getTime(), '通知时间不能是历史日期！'],
  [at(1, 8, 59), '通知时间不能是历史时间！'],
  [at(1, 9, 1), undefined],
  [at(10, 11), undefined],
  [at(10, 13), '通知时间不能超过活动结束时间！'],
  [at(11), '通知时间不能超过活动结束日期！'],
])('a notice of an activity that ends on the 10th at noon: %d', (time, problem) => {
  expect(pushTimeProblem(time, { now: NOW, endTime: at(10, 12) })).toBe(problem)
})

it('a delay is a whole number within its bounds', () => {
  // With 2 as the longest delay, 2.5 breaks both rules, being no whole number and too long, so it
  // yields two problems. The bound itself is allowed.
  expect([-1, 2, 2.5, 3].map((delay) => delayProblems(delay, 2).length)).toEqual([1, 0, 2, 1])
})

it('an automatic notice keeps what only others set, and one of a kind sent once does not', () => {
  const stored = {
    id: 3,
    pushFlag: 1,
    clientRange: 2,
    clientRangeIdList: [4],
    fansRange: 2,
    fansRangeIdList: ['o1'],
    balance: 800,
    timeInterval: 9,
    cronTime: 7,
  }
  const saveOf = (type: NoticeType) =>
    saveParams(type, newNotice(type, NOW), stored as Partial<Notice>)
  // The switch comes from the form, which starts closed for an automatic kind, so pushFlag turns
  // to 0. Everything else here is carried over from the stored record.
  expect(saveOf('saleOrder')).toMatchObject({ ...stored, pushFlag: 0 })
  // The form of a kind sent once does show the audience, so its empty choice is written as 0 over
  // the stored ranges. The id still comes from the stored record.
  expect(saveOf('goods')).toMatchObject({ id: 3, clientRange: 0, fansRange: 0 })
})

it('clients who were stopped leave an automatic notice, or it could never be saved again', () => {
  const stored: Partial<Notice> = { clientRange: 3, clientRangeIdList: [4, 5] }
  const form = newNotice('saleOrder', NOW)
  setPushEventInfo(form, stored)
  // Client 4 was stopped and is gone from the form. With range 3 the saved ids come from the form,
  // not from the stored record.
  form.selectClientIds = [5]
  expect(saveParams('saleOrder', form, stored).clientRangeIdList).toEqual([5])
})

it('an audience is ticked also where its ids came as texts', () => {
  const form = newNotice('goods', NOW)
  // JSON.parse gives an untyped value, which lets a text id past the type check, as a reply could.
  // takeAudience turns it into a number.
  setPushEventInfo(form, JSON.parse('{"clientRange":2,"clientRangeIdList":["4"]}'))
  expect(form.selectClientTypeIds).toEqual([4])
})

it('a notice that names its one activity beside no list is about that activity', () => {
  const form = newNotice('flashSale', NOW)
  setPushEventInfo(form, { pushFlag: 1, activityId: 3, activityName: '三月' })
  expect(saveParams('flashSale', form).activityList).toEqual([
    { activityId: 3, activityName: '三月' },
  ])
})
