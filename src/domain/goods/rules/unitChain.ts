import { product, toNumber } from '@/foundation/core/numbers/exact'
import type { Figure } from '../types'
import type { GoodsUnit, Unit, UnitRelation } from '../types/units'

export const MAIN_UNIT = 0
export const MAX_STEP_RATE = 999999

/** A unit of a goods item that is being edited. The main unit is always the first row. */
export interface UnitRow {
  /** Stays the same while the row's unit is changed. The main row's is `MAIN_UNIT`. */
  key: number
  /** The stored record. */
  id?: number
  unitId?: number
  unitName: string
  /** The true rate: main units in one of this unit. */
  rate: number
  /** One of this unit holds `switchRate` of the row with the key `switchKey`. */
  switchKey: number
  switchRate: Figure
  /** False when business data depends on it; absent until the back end was asked. */
  canBeEdit?: boolean
}

export const isMain = (row: UnitRow) => row.key === MAIN_UNIT

export function newUnitRow(key: number): UnitRow {
  const switchRate = key === MAIN_UNIT ? 1 : ''
  return { key, unitName: '', rate: 1, switchKey: MAIN_UNIT, switchRate, canBeEdit: true }
}

export const rowOf = (rows: UnitRow[], key: number) => rows.find((row) => row.key === key)

/** "箱(12瓶)", and for the main unit only its name. */
export function unitLabel(rows: UnitRow[], row: UnitRow): string {
  return isMain(row) ? row.unitName : `${row.unitName}(${row.rate}${rows[0]?.unitName})`
}

/** A unit that was stored without a conversion record converts straight to the main unit. */
export function toUnitRows(
  units: readonly Pick<GoodsUnit, 'id' | 'unitId' | 'unitName' | 'main' | 'rate'>[],
  chain: readonly Pick<UnitRelation, 'unitFrom' | 'unitTo' | 'rate'>[],
): UnitRow[] {
  const ordered = [...units.filter((unit) => unit.main), ...units.filter((unit) => !unit.main)]
  return ordered.map(({ id, unitId, unitName, rate }, key) => {
    const step = chain.find((relation) => relation.unitFrom === unitId)
    const target = ordered.findIndex((unit) => unit.unitId === step?.unitTo)
    const conversion =
      step && target >= 0
        ? { switchKey: target, switchRate: step.rate }
        : { switchKey: MAIN_UNIT, switchRate: rate }
    return { key, id, unitId, unitName, rate, ...conversion }
  })
}

/** The assist rows that a row passes on its way to the main unit, itself first. */
export function chainFrom(rows: UnitRow[], start: UnitRow): UnitRow[] {
  const passed: UnitRow[] = []
  let row: UnitRow | undefined = start
  while (row && !isMain(row) && !passed.includes(row)) {
    passed.push(row)
    row = rowOf(rows, row.switchKey)
  }
  return passed
}

export function withTrueRates(rows: UnitRow[]): UnitRow[] {
  return rows.map((row) => {
    const steps = chainFrom(rows, row).map((step) => step.switchRate)
    return { ...row, rate: toNumber(product(1, ...steps)) }
  })
}

export function toUnitRelations(rows: UnitRow[], goodsSn: string): UnitRelation[] {
  return rows.slice(1).map((row) => ({
    unitFrom: row.unitId ?? 0,
    unitTo: rowOf(rows, row.switchKey)?.unitId ?? 0,
    rate: toNumber(row.switchRate),
    mainRate: row.rate,
    goodsSn,
  }))
}

/** What was counted in a unit that has changed means nothing now, and must be typed again. */
function clearConversionsTo(rows: UnitRow[], key: number): UnitRow[] {
  const dependsOnIt = (row: UnitRow) => chainFrom(rows, row).some((step) => step.switchKey === key)
  return rows.map((row) =>
    row.canBeEdit && dependsOnIt(row) ? { ...row, switchKey: MAIN_UNIT, switchRate: '' } : row,
  )
}

function change(rows: UnitRow[], key: number, fields: Partial<UnitRow>): UnitRow[] {
  return rows.map((row) => (row.key === key ? { ...row, ...fields } : row))
}

/** Without a unit, the row is left empty. */
export function chooseUnit(rows: UnitRow[], key: number, unit?: Pick<Unit, 'id' | 'name'>) {
  const formerId = rowOf(rows, key)?.unitId
  const replaced = formerId !== undefined && formerId !== unit?.id
  const fields = { unitId: unit?.id, unitName: unit?.name ?? '' }
  return change(replaced ? clearConversionsTo(rows, key) : rows, key, fields)
}

/** Rows that converted to this one go back to the main unit first, so no loop can arise. */
export function selectOtherUnit(rows: UnitRow[], key: number, switchKey: number): UnitRow[] {
  if (rowOf(rows, key)?.switchKey === switchKey) return rows
  return change(clearConversionsTo(rows, key), key, { switchKey })
}

/** `former` is the rate that stood there before its first key was typed. */
export function setStepRate(rows: UnitRow[], key: number, switchRate: Figure, former: Figure) {
  const replaced = toNumber(former) > 0 && toNumber(former) !== toNumber(switchRate)
  return change(replaced ? clearConversionsTo(rows, key) : rows, key, { switchRate })
}

export function removeUnit(rows: UnitRow[], key: number): UnitRow[] {
  return clearConversionsTo(rows, key).filter((row) => row.key !== key)
}

/**
 * Follows the dictionary after its units were renamed or deleted. A unit that it did not list
 * `before` either, such as one out of use, is still the goods' own.
 */
export function followDictionary(rows: UnitRow[], before: Unit[], dictionary: Unit[]): UnitRow[] {
  const entryOf = (row: UnitRow, units: Unit[]) => units.find((unit) => unit.id === row.unitId)
  return rows
    .filter((row) => entryOf(row, before))
    .reduce((result, row) => chooseUnit(result, row.key, entryOf(row, dictionary)), rows)
}

/** A unit that business data depends on fixes every unit on its way to the main unit. */
export function lockChains(rows: UnitRow[]): UnitRow[] {
  const locked = rows
    .filter((row) => row.canBeEdit !== true)
    .flatMap((row) => chainFrom(rows, row).slice(1))
  return rows.map((row) => (locked.includes(row) ? { ...row, canBeEdit: false } : row))
}

function faultOfRow(row: UnitRow, index: number, rows: UnitRow[]): string | undefined {
  if (row.unitId === undefined) return isMain(row) ? '请选择主单位！' : `请选择第${index}个辅单位`
  if (rows.slice(0, index).some((earlier) => earlier.unitId === row.unitId)) {
    return `单位 "${row.unitName}" 存在重复！`
  }
  if (isMain(row)) return undefined
  const stepRate = toNumber(row.switchRate)
  if (stepRate < 1) return `单位 "${row.unitName}" 的换算关系应为大于等于1的数！`
  return stepRate > MAX_STEP_RATE ? '换算关系需要小于等于999999，请重新输入！' : undefined
}

/** What to tell the user about the first row that cannot be saved. */
export function findUnitFault(rows: UnitRow[]): string | undefined {
  return rows.map(faultOfRow).find(Boolean)
}

const RISKS = {
  mainUnit: '修改主单位可能会造成商品库存出错，是否确认修改？',
  assistUnit: '修改辅单位可能会造成商品库存出错，是否确认修改？',
  rate: '修改换算关系可能会造成商品库存出错，是否确认修改？',
  deletion: '删除辅单位可能会造成商品库存出错，是否确认修改？',
}

function riskOfChange(before: UnitRow, after: UnitRow | undefined): string | undefined {
  if (!after) return RISKS.deletion
  if (before.unitId !== after.unitId) return isMain(before) ? RISKS.mainUnit : RISKS.assistUnit
  if (before.switchKey !== after.switchKey) return RISKS.assistUnit
  return toNumber(before.switchRate) === toNumber(after.switchRate) ? undefined : RISKS.rate
}

/** The question to ask before a change that may disturb stock. Added rows disturb nothing. */
export function checkUnitChange(before: UnitRow[], after: UnitRow[]): string | undefined {
  return before.map((row) => riskOfChange(row, rowOf(after, row.key))).find(Boolean)
}
