/*
 * Exercises unit conversions and the prices that hang on them. The shared rows put 10 个 in a 盒 and
 * 5 盒 in a 箱, so the true rates are 1, 10 and 50. The functions do not alter the rows they are
 * given, so cases can share them, even in the it.each tables, which are built before the tests
 * run.
 */
import { describe, expect, it } from 'vitest'
import {
  checkUnitChange,
  selectOtherUnit,
  chooseUnit,
  findUnitFault,
  followDictionary,
  lockChains,
  newUnitRow,
  removeUnit,
  setStepRate,
  toUnitRelations,
  type UnitRow,
  withTrueRates,
} from './unitChain'
import {
  enterPrice,
  findUnevenPrices,
  priceByRates,
  withPrice,
  priceOf,
  valuesOf,
} from './unitPrices'

const row = (key: number, unitName: string, switchKey: number, switchRate: number): UnitRow => ({
  key,
  unitId: key + 10,
  unitName,
  rate: 1,
  switchKey,
  switchRate,
  canBeEdit: true,
})
const rows = withTrueRates([row(0, '个', 0, 1), row(1, '盒', 0, 10), row(2, '箱', 1, 5)])
/**
 * A cleared conversion reads `2>0:`, with nothing after the colon.
 */
const steps = (list: UnitRow[]) =>
  list.slice(1).map((unit) => `${unit.key}>${unit.switchKey}:${unit.switchRate}`)

describe('unit chains', () => {
  it('multiplies the steps into true rates without rounding', () => {
    expect(toUnitRelations(rows, 'A')).toEqual([
      { unitFrom: 11, unitTo: 10, rate: 10, mainRate: 10, goodsSn: 'A' },
      { unitFrom: 12, unitTo: 11, rate: 5, mainRate: 50, goodsSn: 'A' },
    ])
    // 1.11 × 1.11 must be exactly 1.2321, as toBe allows no floating-point residue.
    const odd = withTrueRates([row(0, '个', 0, 1), row(1, '盒', 0, 1.11), row(2, '箱', 1, 1.11)])
    expect(odd[2]!.rate).toBe(1.2321)
  })

  // A 盒 counted in 箱 that are counted in 盒 would be a loop, so the 箱 first goes back to the main
  // unit without a rate. An empty former rate clears nothing, and '10' equals 10 because both are
  // compared as numbers.
  it.each([
    ['a loop is prevented', selectOtherUnit(rows, 1, 2), ['1>2:10', '2>0:']],
    ['another step rate', setStepRate(rows, 1, 12, 10), ['1>0:12', '2>0:']],
    ['the first step rate', setStepRate(rows, 1, 12, ''), ['1>0:12', '2>1:5']],
    ['the same step rate', setStepRate(rows, 1, '10', 10), ['1>0:10', '2>1:5']],
    ['a deleted switch unit', removeUnit(rows, 1), ['2>0:']],
    ['a deleted end of the chain', removeUnit(rows, 2), ['1>0:10']],
    ['another main unit', chooseUnit(rows, 0, { id: 99, name: '只' }), ['1>0:', '2>0:']],
  ])('clears what depended on a change: %s', (_, changed, expected) => {
    expect(steps(changed)).toEqual(expected)
  })

  it('follows renamed and deleted dictionary units, and keeps one that was never listed', () => {
    const [piece, box] = [
      { id: 10, name: '个' },
      { id: 11, name: '盒' },
    ]
    // The 个 keeps its id, so only its name changes. The 盒 is gone, which empties its row and
    // clears the 箱 counted in it; the 箱 is in neither list and keeps its name.
    const followed = followDictionary(rows, [piece, box], [{ ...piece, name: '只' }])
    expect(followed.map((unit) => unit.unitName)).toEqual(['只', '', '箱'])
    expect(steps(followed)).toEqual(['1>0:10', '2>0:'])
    expect(followDictionary(rows, [piece], [piece])).toEqual(rows)
  })

  it('locks the way from a locked unit to the main unit, not the other way', () => {
    const lock = (key: number) =>
      lockChains(rows.map((unit) => ({ ...unit, canBeEdit: unit.key !== key })))
    expect(lock(2)[1]!.canBeEdit).toBe(false)
    expect(lock(1)[2]!.canBeEdit).toBe(true)
  })

  // Faults are looked for from the main row down: emptying row 0 also clears the other rates, yet
  // the main unit's message wins.
  it.each([
    [chooseUnit(rows, 0), '请选择主单位！'],
    [chooseUnit(rows, 1), '请选择第1个辅单位'],
    [chooseUnit(rows, 2, { id: 10, name: '个' }), '单位 "个" 存在重复！'],
    [setStepRate(rows, 2, 0.5, 5), '单位 "箱" 的换算关系应为大于等于1的数！'],
    [setStepRate(rows, 2, 1000000, 5), '换算关系需要小于等于999999，请重新输入！'],
    [setStepRate(rows, 2, 999999, 5), undefined],
  ])('names the first fault (%#)', (changed, fault) => {
    expect(findUnitFault(changed)).toBe(fault)
  })

  // An added row has no counterpart in `rows`, so it raises no question.
  it.each([
    [chooseUnit(rows, 0, { id: 99, name: '只' }), '修改主单位'],
    [setStepRate(rows, 2, 6, 5), '修改换算关系'],
    [selectOtherUnit(rows, 2, 0), '修改辅单位'],
    [removeUnit(rows, 2), '删除辅单位'],
    [[...rows, row(3, '件', 0, 100)], undefined],
  ])('names a risky change (%#)', (changed, risk) => {
    expect(checkUnitChange(rows, changed)?.split('可能')[0]).toBe(risk)
  })
})

describe('prices by unit', () => {
  // Followers are worked out from the typed figure, not the cut one: 12.3456 for the 盒 is kept as
  // 12.34, but the 箱 gets 12.3456 × 50 / 10 = 61.728, rounded to 61.73.
  it.each([
    [0, '2', [2, 20, 100]],
    [2, '95', [1.9, 19, 95]],
    [1, '12.3456', [1.23, 12.34, 61.73]],
    [1, '0.05', [0.01, 0.05, 0.25]],
    [1, '', ['', '', '']],
  ])('typed for unit %i, %s is cut and the others are rounded', (key, typed, expected) => {
    const spread = enterPrice({}, { kind: 'salePrice', unit: rows[key]!, typed }, rows, 2)
    expect(rows.map((unit) => priceOf(spread, unit.key, 'salePrice'))).toEqual(expected)
  })

  // A match in either direction counts as converted: 0.83 × 10 is not 8.33, but 8.33 / 10 rounds
  // back to 0.83.
  it.each([
    ['2', '20', '100', []],
    ['0.83', '8.33', '41.67', []],
    ['2', '20', '90', ['salePrice']],
    ['2', '20', '', []],
    ['0', '20', '', ['salePrice']],
    ['2', undefined, '100', ['salePrice']],
  ])('knows a unit with a price of its own: %s, %s, %s', (piece, box, crate, uneven) => {
    const prices = [piece, box, crate].map((salePrice) => ({ ...valuesOf({}, 0), salePrice }))
    expect(findUnevenPrices({ ...prices }, rows, 2)).toEqual(uneven)
  })

  // The rounding case needs the entered unit to be remembered: 1000 for a box of 48 makes the
  // piece 20.83, and 20.83 × 48 = 999.84 no longer matches. The new piece price comes from 1000 /
  // 24 = 41.67.
  it.each([
    ['what the piece costs stays', [2, 24], 12, undefined, [2, 48]],
    ['a price of the box alone stays', [2, 23], 12, undefined, [2, 23]],
    ['a piece that was entered stays', [2, 24], 12, [0, 3], [3, 72]],
    ['a box that was entered stays', [2, 24], 12, [1, 36], [1.5, 36]],
    ['a box that was entered stays, whatever was rounded', [2, 96], 48, [1, 1000], [41.67, 1000]],
    ['a price that was not told stays unknown', [2, undefined], 12, undefined, [2, undefined]],
    ['a new unit is priced by its rate', [2], undefined, undefined, [2, 48]],
    [
      'a new unit has no price where none was told',
      [undefined],
      undefined,
      undefined,
      [undefined, undefined],
    ],
  ] as const)('with a box of 24, %s', (_, opened, formerRate, typed, expected) => {
    // Without a rate there is no box before the change, which makes it a new unit for
    // priceByRates.
    const unitsOf = (rate?: number) => [
      newUnitRow(0),
      ...(rate ? [{ ...newUnitRow(1), rate }] : []),
    ]
    const before = unitsOf(formerRate)
    const stored = Object.fromEntries(
      opened.map((factoryPrice, key) => [key, { ...valuesOf({}, 0), factoryPrice }]),
    )
    const entry = {
      kind: 'factoryPrice',
      unit: before[typed?.[0] ?? 0]!,
      typed: typed?.[1] ?? '',
    } as const
    const units = typed ? enterPrice(stored, entry, before, 2) : stored
    const priced = priceByRates(units, before, unitsOf(24), 2)
    expect([0, 1].map((key) => priced[key]?.factoryPrice)).toEqual(expected)
  })

  it('gives a new unit a sale and a purchase price, and corrects all kinds', () => {
    const boxOf = (rate: number) => [newUnitRow(0), { ...newUnitRow(1), rate }]
    const piece = { salePrice: 2, factoryPrice: 1, lowestTradePrice: 1.5, clientPrices: { 3: 1.8 } }
    const added = priceByRates({ 0: { ...piece, barCode: '' } }, [newUnitRow(0)], boxOf(21), 2)
    expect(added[1]).toMatchObject({ salePrice: 42, lowestTradePrice: '', clientPrices: {} })
    // 37.80 equals 1.8 × 21, so it follows the piece and becomes 1.8 × 12 = 21.6; withPrice
    // records no entry that would pin it.
    const priced = priceByRates(withPrice(added, 1, 3, '37.80'), boxOf(21), boxOf(12), 2)
    expect(priced[1]).toMatchObject({
      salePrice: 24,
      lowestTradePrice: '',
      clientPrices: { 3: 21.6 },
    })
  })
})
