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
const steps = (list: UnitRow[]) =>
  list.slice(1).map((unit) => `${unit.key}>${unit.switchKey}:${unit.switchRate}`)

describe('unit chains', () => {
  it('multiplies the steps into true rates without rounding', () => {
    expect(toUnitRelations(rows, 'A')).toEqual([
      { unitFrom: 11, unitTo: 10, rate: 10, mainRate: 10, goodsSn: 'A' },
      { unitFrom: 12, unitTo: 11, rate: 5, mainRate: 50, goodsSn: 'A' },
    ])
    const odd = withTrueRates([row(0, '个', 0, 1), row(1, '盒', 0, 1.11), row(2, '箱', 1, 1.11)])
    expect(odd[2]!.rate).toBe(1.2321)
  })

  it.each([
    ['a loop is prevented', selectOtherUnit(rows, 1, 2), ['1>2:10', '2>0:']],
    ['another step rate', setStepRate(rows, 1, 12), ['1>0:12', '2>0:']],
    ['the same step rate', setStepRate(rows, 1, '10'), ['1>0:10', '2>1:5']],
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

  it.each([
    [chooseUnit(rows, 0), '请选择主单位！'],
    [chooseUnit(rows, 1), '请选择第1个辅单位'],
    [chooseUnit(rows, 2, { id: 10, name: '个' }), '单位 "个" 存在重复！'],
    [setStepRate(rows, 2, 0.5), '单位 "箱" 的换算关系应为大于等于1的数！'],
    [setStepRate(rows, 2, 1000000), '换算关系需要小于等于999999，请重新输入！'],
    [setStepRate(rows, 2, 999999), undefined],
  ])('names the first fault (%#)', (changed, fault) => {
    expect(findUnitFault(changed)).toBe(fault)
  })

  it.each([
    [chooseUnit(rows, 0, { id: 99, name: '只' }), '修改主单位'],
    [setStepRate(rows, 2, 6), '修改换算关系'],
    [selectOtherUnit(rows, 2, 0), '修改辅单位'],
    [removeUnit(rows, 2), '删除辅单位'],
    [[...rows, row(3, '件', 0, 100)], undefined],
  ])('names a risky change (%#)', (changed, risk) => {
    expect(checkUnitChange(rows, changed)?.split('可能')[0]).toBe(risk)
  })
})

describe('prices by unit', () => {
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

  it('prices a unit by its rate, also a corrected one, until the user sets a price herself', () => {
    const boxOf = (rate: number) => [newUnitRow(0), { ...newUnitRow(1), id: 7, rate }]
    const prices = {
      salePrice: 2,
      factoryPrice: 1,
      lowestTradePrice: 1.5,
      clientPrices: { 3: 1.8 },
    }
    const piece = { 0: { ...prices, barCode: '' } }
    const added = priceByRates(piece, [newUnitRow(0)], boxOf(21), 2)
    expect(added[1]).toMatchObject({ salePrice: 42, factoryPrice: 21, lowestTradePrice: '' })
    expect(priceOf(added, 1, 3)).toBe('')

    const typed = withPrice(withPrice(added, 1, 'salePrice', 23), 1, 3, '37.80')
    const corrected = priceByRates(typed, boxOf(21), boxOf(12), 2)
    expect(corrected[1]).toMatchObject({ salePrice: 23, factoryPrice: 12, lowestTradePrice: '' })
    expect(priceOf(corrected, 1, 3)).toBe(21.6)
  })
})
