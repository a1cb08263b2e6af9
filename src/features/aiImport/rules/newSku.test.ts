/*
 * Checks how a new SKU's unit converts into the main unit, how unit rows survive being turned into
 * editable rows and back, which faults those rows report, and how spec names find their values.
 * The cases share one item whose rates and relations must agree: a carton holds 12 boxes of 2.5
 * pieces, so its rate is 30.
 */
import { expect, it } from 'vitest'
import type { ImportItem, ImportUnitRelation, UnitEntry } from '../types'
import { findItemUnitFault, fromItemUnitRows, toItemUnitRows } from './itemUnits'
import { getUnitInfoRate, setSwitchRate, switchUnitsOf } from './newSku'
import { readSpecNames } from './specEntries'

/**
 * The rate alone decides the main unit, so a fixture with another unit at rate 1 would have two.
 */
const unit = (unitId: number, unitName: string, rate: number, isNew = true): UnitEntry => ({
  unitId,
  unitName,
  rate,
  isNew,
  main: rate === 1 ? 1 : 0,
})
const PIECE = unit(1, '件', 1, false)
const BOX = unit(2, '盒', 2.5, false)
const CARTON = unit(3, '箱', 30)
const relation = (unitFrom: number, unitTo: number, rate: number): ImportUnitRelation => ({
  unitFrom,
  unitTo,
  rate,
})

const units: Pick<ImportItem, 'unitInfoList' | 'goodsUnitRelatedList'> = {
  unitInfoList: [PIECE, BOX, CARTON],
  goodsUnitRelatedList: [relation(2, 1, 2.5), relation(3, 2, 12)],
}

it('counts a new unit in the main unit, along the units between and unrounded', () => {
  // Id 9 is not among the units, so it counts as new and starts with an empty rate in the main
  // unit.
  const pallet = setSwitchRate(units, { unitId: 9, unitName: '托' })
  expect(pallet).toMatchObject({ switchUnitId: 1, switchRate: '', isNew: true })
  expect(getUnitInfoRate(units, { ...pallet, switchRate: 24 })).toBe(24)
  // 1.25 boxes of 2.5 pieces each make 3.125.
  expect(getUnitInfoRate(units, { ...pallet, switchUnitId: 2, switchRate: 1.25 })).toBe(3.125)
})

it('leaves the conversions of stored units alone, and counts no unit in itself', () => {
  const box = setSwitchRate(units, BOX)
  expect(box).toMatchObject({ switchUnitId: 1, switchRate: 2.5, noEditSwitchRate: true })
  // The typed 99 is ignored, since a stored unit keeps its own rate.
  expect(getUnitInfoRate(units, { ...box, switchRate: 99 })).toBe(2.5)
  // The carton is left out because its relation leads to the box; offering it would make a circle.
  expect(switchUnitsOf(units, BOX).map(({ unitName }) => unitName)).toEqual(['件'])
  expect(setSwitchRate(units, PIECE)).toMatchObject({ isMain: true, switchRate: 1 })
})

it('gives the units back as it got them, with true rates', () => {
  const rows = toItemUnitRows(units)
  const isNew = ({ unitId }: { unitId?: number }) => unitId === CARTON.unitId
  const { unitInfoList, goodsUnitRelatedList } = fromItemUnitRows(rows, true, isNew)
  expect(unitInfoList).toEqual(units.unitInfoList)
  expect(goodsUnitRelatedList).toMatchObject(units.goodsUnitRelatedList)

  // The carton still holds 12 boxes, so its rate falls with the box's: 12 × 1.25 = 15.
  const dearer = rows.map((row) => (row.unitId === 2 ? { ...row, switchRate: 1.25 } : row))
  expect(fromItemUnitRows(dearer, true, isNew).unitInfoList.map(({ rate }) => rate)).toEqual([
    1, 1.25, 15,
  ])
  expect(fromItemUnitRows(rows, false, isNew)).toEqual({
    unitInfoList: [PIECE],
    goodsUnitRelatedList: [],
  })
})

it.each([
  ['请选择主单位！', 1, { unitId: undefined }],
  ['请先选择辅单位2', 3, { unitId: undefined }],
  ['单位"箱"的换算关系应为大于等于1的数！', 3, { switchRate: 0.5 }],
  [undefined, 3, { switchRate: 1 }],
])('says %s', (fault, unitId, fields) => {
  const rows = toItemUnitRows(units)
  const changed = rows.map((row) => (row.unitId === unitId ? { ...row, ...fields } : row))
  expect(findItemUnitFault(changed)).toBe(fault)
})

it('gives each spec the value that the paper names, known or new', () => {
  const known = [{ id: 21, name: 'M', propertyId: 20 }]
  const specs = [
    { pid: 10, pname: '颜色' },
    { pid: 20, pname: '尺码' },
    { pid: 30, pname: '款式' },
  ]
  // Entries follow the order of the specs, not of the names; unknown names fill the specs left
  // over, in turn.
  const { entries, newValues } = readSpecNames(specs, ['M', '紫', '长袖'], known)
  expect(entries.map(({ vname }) => vname)).toEqual([undefined, 'M', undefined])
  expect(newValues).toEqual([
    { propertyId: 10, name: '紫' },
    { propertyId: 30, name: '长袖' },
  ])
})
