/*
 * Checks the rules of the view reports that need no screen: which period a search gives, how a
 * day's row narrows the next report, how the bounds of a period may move, and what stands for a
 * post without a text.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { DATE, dateFormat } from '@/foundation/core/time/dates'
import { type OpenPeriod, periodOfDays } from '@/foundation/widgets'
import { moveBound } from '@/foundation/widgets/period/period'
import { SIDES } from './sides'
import { thumbnailsOf } from './thumbnails'
import { periodOf, VIEW_PERIODS } from './viewPeriod'

const days = ({ begin, end }: OpenPeriod = {}) =>
  `${dateFormat(begin, DATE)} ${dateFormat(end, DATE)}`
const march = periodOfDays('2024-03-10', '2024-03-31')

it('takes days that were handed over before the name of those of another report', () => {
  // Registered before the clock is set, so that the real one returns even when an expectation
  // fails.
  onTestFinished(() => void vi.useRealTimers())
  // A Sunday, so the week that began on Monday the 25th ends on this very day.
  vi.setSystemTime('2024-03-31 15:00')
  expect(days(periodOf({ timePeriod: 'thisWeek' }))).toBe('2024-03-25 2024-03-31')
  // The name alone would give 30 March, so the result shows that the days win.
  const tapped = { beginTime: march.begin, endTime: march.end, timePeriod: 'yesterday' } as const
  expect(days(periodOf(tapped))).toBe('2024-03-10 2024-03-31')
  expect(periodOf({ timePeriod: 'all' })).toBeUndefined()
})

// One day in three forms: a timestamp, a bare date and a date with its time.
it.each([Date.parse('2024-03-10T00:00+08:00'), '2024-03-10', '2024-03-10 00:00:00'])(
  'narrows the next report to the whole day %s',
  (viewTime) => {
    // The end is the last millisecond of the day in Beijing time, one before the next day begins.
    const day = { beginTime: march.begin, endTime: Date.parse('2024-03-10T23:59:59.999+08:00') }
    expect(SIDES.time.narrow?.({ viewTime })).toEqual(day)
    expect(SIDES.time.narrow?.({})).toEqual({})
  },
)

// Both end days count: 20 February to 20 March 2024 is 10 + 20 = 30 days, the most allowed, so the
// other bound follows. A bound that would cross the other is refused, and the period stays.
it.each([
  [
    'begin',
    '2024-02-20',
    '2024-02-20 2024-03-20',
    '查询时间范围不能超过30天，已将查询结束时间调前。',
  ],
  ['begin', '2024-04-01', '2024-03-10 2024-03-31', '开始时间不得大于结束时间！'],
  ['end', '2024-03-09', '2024-03-10 2024-03-31', '结束时间不得小于开始时间！'],
  [
    'end',
    '2024-04-20',
    '2024-03-22 2024-04-20',
    '查询时间范围不能超过30天，已将查询开始时间调后。',
  ],
] as const)('moving the %s to %s gives %s', (bound, day, expected, message) => {
  const moved = moveBound(march, bound, day, VIEW_PERIODS)
  expect([days(moved.period), moved.message]).toEqual([expected, message])
})

it('shows a post without text by its cover and first pictures', () => {
  const pictures = ['1', '2', '3', '4', '5'].map((imgUrl) => ({ imgUrl }))
  const video = { videoId: 1, videoUrl: '', titleImgUrl: 'cover' }
  const media = { shopPostAlbumVOList: pictures, shopPostVideoVOList: [video] }
  // The cover takes one of the three places, which leaves two for the five pictures.
  expect(thumbnailsOf({ ...media, content: '' })).toEqual(['cover', '1', '2'])
  expect(thumbnailsOf({ ...media, content: '新茶' })).toEqual([])
})
