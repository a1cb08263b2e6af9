/*
 * Checks that wanted values are moved onto items the wheels hold, for dates and areas, and that
 * limits are compared at the precision of the mode.
 */
import { expect, it } from 'vitest'
import { loadAreas } from '@/foundation/core/places/areas'
import { areaOfWheels, fitAreaWheels } from './areaWheels'
import { fitDateWheels, limitProblem } from './dateWheels'

const limits = { minDate: '2024-03-15 10:30', maxDate: '2100-06-10' }

// The number is the length of the day wheel: March 2024 starts at the limit's 15th, leaving 17
// days.
it.each([
  ['2024-09-31', '2024-09-30', 30],
  ['2028-02-31', '2028-02-29', 29],
  ['2100-02-31', '2100-02-28', 28],
  ['2020-01-01', '2024-03-15', 17],
  ['2025-03-01', '2025-03-01', 31],
  ['2100-12-31', '2100-06-10', 10],
])('turns %s to %s, with %i days on the wheel', (wanted, shown, days) => {
  const { values, columns } = fitDateWheels(wanted.split('-'), 'date', limits)
  expect(values.join('-')).toBe(shown)
  expect(columns[2]).toHaveLength(days)
})

it.each([
  ['2024-03-15 00:00', 'date', undefined],
  ['2024-03-15 10:30', 'datetime', undefined],
  ['2024-03-15 10:29', 'datetime', '不能小于指定时间'],
  ['2100-06-10 00:01', 'time', '不能大于指定时间'],
] as const)('holds %s as a %s against the limits', (time, mode, problem) => {
  expect(limitProblem(new Date(time), mode, limits)).toBe(problem)
})

// In the second row the city does not belong to the province, so the first city and its first
// district are shown.
it.each([
  [['330000', '杭州市', '330106'], '浙江省 杭州市 西湖区'],
  [['320000', '330100', '330106'], '江苏省 南京市 玄武区'],
])('shows the area %j as %s', async (wanted, names) => {
  expect(areaOfWheels(fitAreaWheels(await loadAreas(), wanted)).areaData.join(' ')).toBe(names)
})
