import {
  isMain,
  newUnitRow,
  rowOf,
  toUnitRows,
  type UnitRow,
  withTrueRates,
} from '@/domain/goods/rules/unitChain'
import { getObject } from '@/foundation/core/collections/collections'
import { toNumber } from '@/foundation/core/numbers/exact'
import type { CompanyLists, GoodsOption, ImportItem, ImportUnitRelation, UnitEntry } from '../types'
import { withUnitRates } from './editing/mainUnit'

// The units of a goods item as the user edits them, from the item and back.

type Units = Pick<ImportItem, 'unitInfoList' | 'goodsUnitRelatedList'>

/** `canBeEdit` is absent for units that the company's goods have, until the back end was asked. */
export function toItemUnitRows({ unitInfoList, goodsUnitRelatedList }: Units): UnitRow[] {
  const entries = unitInfoList.map((entry) => ({
    ...entry,
    id: 0,
    unitId: entry.unitId ?? 0,
    main: entry.main ?? 0,
    rate: toNumber(entry.rate),
  }))
  const [mainUnit, ...others] = toUnitRows(entries, goodsUnitRelatedList)
  const isNew = (row: UnitRow) =>
    unitInfoList.find(({ unitId }) => unitId === row.unitId)?.isNew ?? true
  return [mainUnit ?? newUnitRow(0), ...others].map(({ id: _, ...row }) => ({
    ...row,
    unitId: row.unitId || undefined,
    canBeEdit: isNew(row) || undefined,
  }))
}

/** Goods without multiple units keep only their main unit. */
export function fromItemUnitRows(
  rows: readonly UnitRow[],
  isMultiUnitOpen: boolean,
  isNew: (row: UnitRow) => boolean,
): Units {
  const kept = withTrueRates([...rows]).filter(
    (row) => isMain(row) || (isMultiUnitOpen && row.unitId),
  )
  return {
    unitInfoList: kept.map((row): UnitEntry => ({
      unitId: row.unitId,
      unitName: row.unitName,
      main: isMain(row) ? 1 : 0,
      rate: row.rate,
      isNew: isNew(row),
    })),
    goodsUnitRelatedList: kept
      .filter((row) => !isMain(row))
      .map((row) => ({
        unitFrom: row.unitId ?? 0,
        unitTo: rowOf(kept, row.switchKey)?.unitId ?? 0,
        rate: toNumber(row.switchRate),
        isNew: isNew(row),
      })),
  }
}

/** The name and the rate of a unit are known elsewhere, where the goods' own record leaves them out. */
export function withKnownUnits(
  options: readonly GoodsOption[],
  relations: readonly ImportUnitRelation[],
  units: CompanyLists['units'],
): GoodsOption[] {
  const named = options.map((option) => ({
    ...option,
    unitName: option.unitName || (getObject(units, 'id', option.unitId)?.name ?? ''),
    rate: option.rate || (option.main ? 1 : ''),
  }))
  const rated = withUnitRates(named, relations)
  return named.map((option, place) => (option.rate ? option : (rated[place] ?? option)))
}

/** The main unit is the smallest, and goods with another one are never saved. */
export const findRateFault = ({
  unitName,
  switchRate,
}: Pick<UnitRow, 'unitName' | 'switchRate'>) =>
  toNumber(switchRate) >= 1 ? undefined : `单位"${unitName}"的换算关系应为大于等于1的数！`

/** What to tell the user about the first unit that will not do. */
export function findItemUnitFault(rows: readonly UnitRow[]): string | undefined {
  const faultOf = (row: UnitRow, place: number) => {
    if (isMain(row)) return row.unitId ? undefined : '请选择主单位！'
    return row.unitId ? findRateFault(row) : `请先选择辅单位${place}`
  }
  return rows.map(faultOf).find(Boolean)
}
