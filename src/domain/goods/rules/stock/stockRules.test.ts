/*
 * Checks opening stock counted in several units, shelf names kept for unseen warehouses, and spans
 * of time converted to and from hours.
 */
import { describe, expect, it } from 'vitest'
import { toOpeningStock, withQuantity } from './openingStock'
import { withUnseen } from './storageLocations'
import { checkExpiredWarning, checkShelfLife, shownSpan } from './timeSpans'
import { newUnitRow } from '../unitChain'

/**
 * Codes for the unit of a span, not lengths; the results below show 24 hours to a day, 720 to a
 * month and 8,760 to a year.
 */
const [HOUR, DAY, MONTH, YEAR] = [1, 2, 3, 4]

describe('opening stock', () => {
  const unit = (key: number, unitId: number, rate: number) => ({ ...newUnitRow(key), unitId, rate })
  const piece = unit(0, 1, 1)
  const box = unit(1, 3, 12)
  // Two boxes and one piece. With two units on offer, each count stores its unit's id.
  const counted = withQuantity(withQuantity([], [piece, box], box, 2), [piece, box], piece, 1)

  // 2 * 12 + 1 = 25, and at the new rate 2 * 10 + 1 = 21. A box under another id no longer matches
  // its count, so only the piece remains. 2 * 1.0025 + 1 = 3.005 goes up to 3.01.
  it.each([
    ['as it was counted', [piece, box], 25],
    ['after a rate was changed', [piece, unit(1, 3, 10)], 21],
    ['without a unit that was removed', [piece], 1],
    ['without a unit that was replaced', [piece, unit(1, 4, 12)], 1],
    ['rounded half up', [piece, unit(1, 3, 1.0025)], 3.01],
  ])('is totalled %s', (_, units, number) => {
    // Warehouse 3 has no counts, totals 0 and is left out.
    expect(toOpeningStock({ 2: counted, 3: [] }, units, 2)).toEqual([{ storehouseId: 2, number }])
  })

  it('outlives the choice of its only unit', () => {
    // A count in the only unit stores no id and belongs to whichever unit is main, so it survives
    // the change from id 1 to 9.
    const before = withQuantity([], [piece], piece, 5)
    expect(toOpeningStock({ 1: before }, [unit(0, 9, 1)], 2)).toMatchObject([{ number: 5 }])
  })
})

it('leaves the shelves in warehouses that a user does not see', () => {
  const shelf = (storehouseId: number, name: string) => {
    return { storehouseId, storageLocationNames: [name] }
  }
  const before = [shelf(1, 'A'), shelf(2, 'B')]
  // Only warehouse 1 is visible, so its shelf is replaced while that of 2 is carried over.
  expect(withUnseen([shelf(1, 'C')], before, [{ id: 1 }])).toEqual([shelf(1, 'C'), shelf(2, 'B')])
})

describe('spans of time', () => {
  // 1217 months make 876,240 hours and are refused, while 100 years, 876,000 hours, still pass.
  // Fractions are cut, and an empty field gives null, not 0.
  it.each([
    [1216, MONTH, 875_520, false],
    [1217, MONTH, 0, true],
    [100, YEAR, 876_000, false],
    [101, YEAR, 0, true],
    [2.9, DAY, 48, false],
    [0, HOUR, 0, false],
    [undefined, DAY, null, false],
  ])('a shelf life of %s in unit %s is %s hours', (typed, type, hours, isFaulty) => {
    const checked = checkShelfLife(typed, type)
    expect([checked.hours, Boolean(checked.fault)]).toEqual([hours, isFaulty])
  })

  // A refused entry still yields a usable number: cut to a whole, raised to 0 or capped at 99,999.
  it.each([
    [0, 0, undefined],
    [1.5, 1, '过期预警只能输入正整数'],
    [-3, 0, '过期预警只能输入正整数'],
    [100_000, 99_999, '请输入5位以内的数字'],
  ])('an expiry warning of %s becomes %s', (typed, hours, fault) => {
    expect(checkExpiredWarning(typed, HOUR)).toEqual({ hours, fault })
  })

  it('shows the whole units of a stored span', () => {
    // 1000 / 24 is 41.67, of which the whole days are shown.
    expect(shownSpan(1000, DAY)).toBe(41)
  })
})
