/*
 * Checks the rules for the figures on home: where periods begin and end, the first settings, the
 * repair of stored ones, and the wording of rates.
 */
import { expect, test } from 'vitest'
import { dateFormat } from '@/foundation/core/time/dates'
import { firstSettings, getDateRange, rateText, storedSettings } from './figures'

// Each row has a day, a period, its begin and its exclusive end. Sunday the 18th goes back six
// days to Monday the 12th; May goes back one month to April for its quarter.
test.each([
  ['2025-05-18', 1, '05-18', '05-19'],
  ['2025-05-18', 2, '05-17', '05-18'],
  ['2025-05-18', 3, '05-12', '05-19'], // a Sunday
  ['2025-05-19', 3, '05-19', '05-20'], // a Monday
  ['2025-05-31', 4, '05-01', '06-01'],
  ['2025-05-31', 5, '04-01', '06-01'],
  ['2025-01-01', 5, '01-01', '01-02'],
  ['2025-05-18', 6, '01-01', '05-19'],
])('on %s, period %d runs from %s until %s', (day, value, begin, end) => {
  // An afternoon hour, in local time, shows that both ends are cut to midnight.
  const { beginTime, endTime } = getDateRange(value, new Date(`${day}T15:30`).getTime())
  const texts = [beginTime, endTime].map((time) => dateFormat(time, 'MM-dd hh:mm'))
  expect(texts).toEqual([`${begin} 00:00`, `${end} 00:00`])
})

test('a warehouse keeper starts with the goods figures alone', () => {
  expect(firstSettings((right) => right === 'storehouse')).toMatchObject({
    isShowSaleStatistics: false,
    isShowClientStatistics: false,
    isShowGoodsStatistics: true,
  })
})

test('a damaged document counts as none, and an unknown period as today', () => {
  expect(storedSettings('{"selectDate')).toBeUndefined()
  expect(storedSettings({ selectDateValue: 9, selectDateText: '近十年' })).toMatchObject({
    selectDateValue: 1,
    selectDateText: '今日数据',
  })
})

test.each([
  [25, '↑25%'],
  ['-12.5', '↓12.5%'],
  [1155444.87, '↑1155445%'],
  [0, ''],
  [null, ''],
])('the rate %j reads "%s"', (rate, text) => {
  expect(rateText(rate)).toBe(text)
})
