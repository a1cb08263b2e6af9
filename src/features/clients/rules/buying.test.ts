/*
 * Checks that purchases are grouped by calendar day with exact sums, and how far a category is
 * widened.
 */
import { expect, it } from 'vitest'
import { dayHeadings, widestCategory } from './buying'

it('heads each day with its weekday and its exact sum', () => {
  const order = (time: string, trueTotalAmount: number) => ({
    ...{ key: time, ordersSn: '', salerName: '', quantity: 1 },
    businessTime: new Date(time).getTime(),
    trueTotalAmount,
  })
  // The last two rows are a minute apart but on two days. Plain addition would make
  // 0.30000000000000004 of 0.1 and 0.2.
  const rows = [
    order('2025-03-03T23:59', 0.1),
    order('2025-03-03T00:00', 0.2),
    order('2025-03-02T23:59', -5),
  ]
  const headings = dayHeadings(rows)
  expect(rows.map((row) => headings.get(row))).toEqual([
    { label: '2025-03-03 周一', totalPrice: 0.3 },
    undefined,
    { label: '2025-03-02 周日', totalPrice: -5 },
  ])
})

it('widens a category to its parents for as long as it is an only child', () => {
  const [top, branch, sister, leaf] = [
    { id: 1, pid: 0 },
    { id: 2, pid: 1 },
    { id: 3, pid: 1 },
    { id: 4, pid: 2 },
  ]
  const categories = [top, branch, sister, leaf]
  // The leaf is the only child of `branch` and widens to it, but goes no further, because `branch`
  // has a sister.
  expect(categories.map((one) => widestCategory(categories, one))).toEqual([
    top,
    branch,
    sister,
    branch,
  ])
})
