/*
 * Lets the user edit a goods item's units on rows held apart from the draft, which reach the
 * caller only through `close`. Each action puts a new array into `rows`, and the screen reads it
 * through `shownRows`, where the true rates are worked out. Changes to a unit first pass the
 * guards, which may ask the back end and so make the action wait. Saving looks for a fault, then
 * asks about stock, and only then closes.
 */
import { setting } from '@/domain/company/settings'
import { computed, ref } from 'vue'
import { toNumber } from '@/foundation/core/numbers/exact'
import { toastShow } from '@/foundation/platform'
import { chooseOption } from '@/foundation/widgets'
import {
  selectOtherUnit,
  findUnitFault,
  isMain,
  MAX_STEP_RATE,
  newUnitRow,
  removeUnit,
  rowOf,
  setStepRate,
  type UnitRow,
  withTrueRates,
} from '../../rules/unitChain'
import type { Figure } from '../../types'
import type { GoodsEditor } from '../editor'
import { chooseDictionaryUnit } from './chooseDictionaryUnit'
import { checkGoodsTip, getGoodsUnitIsCanEdit, mayChangeMainUnit } from './unitGuards'
import { useSaveQuestion } from './useSaveQuestion'

/**
 * The main unit counts towards this, as the limit is compared with the number of all rows.
 */
const MAX_UNITS = 5

function unitLimit(hasSpecs: boolean): number {
  if (hasSpecs || !setting('unitNumberLimitObjEnable')) return MAX_UNITS
  // A configured limit of 0 or none falls back to 5.
  return setting('unitNumberLimitObjConfigValue') || MAX_UNITS
}

/**
 * Only these four fields make a change. `canBeEdit` is left out, so an answer from the back end
 * does not count as an edit.
 */
const describe = (rows: UnitRow[]) =>
  JSON.stringify(rows.map((row) => [row.key, row.unitId, row.switchKey, toNumber(row.switchRate)]))

/** The window works on rows of its own, and answers with them once they are sound. */
export function useUnitWindow(
  editor: GoodsEditor,
  opened: UnitRow[],
  close: (rows: UnitRow[]) => void,
) {
  // Stored units count too, so a new row cannot take the key of a stored one that the draft has
  // dropped. With keys 0 and 1 opened and 0 to 2 stored, the next new row gets 3.
  const used = [...opened, ...(editor.stored?.unitList ?? [])].map((row) => row.key)
  let lastKey = Math.max(...used)
  // With a main unit alone, the window opens with a blank second row. That row is part of `start`,
  // so leaving it untouched raises no question.
  const start = opened.length > 1 ? opened : [...opened, newUnitRow(++lastKey)]
  const rows = ref(start)

  const isShowAddAssistUnit = computed(
    () => rows.value.length < unitLimit(editor.draft.multSpecIsOpen),
  )
  const shownRows = computed(() => withTrueRates(rows.value))

  /** Where that could not be told when the window opened, the back end is asked again. */
  async function isFree({ key, canBeEdit }: UnitRow): Promise<boolean> {
    // This replaces all rows, so the row passed in is out of date afterwards and is looked up
    // again by its key.
    if (canBeEdit === undefined) rows.value = await getGoodsUnitIsCanEdit(rows.value)
    return rowOf(rows.value, key)?.canBeEdit ?? false
  }

  async function isLocked(row: UnitRow): Promise<boolean> {
    if (await isFree(row)) return false
    toastShow(`该单位（${row.unitName}）已发生业务数据，不能修改！`)
    return true
  }

  async function pickUnitOf(row: UnitRow): Promise<void> {
    if (isMain(row) ? !(await mayChangeMainUnit(editor)) : await isLocked(row)) return
    rows.value = (await chooseDictionaryUnit(rows.value, row.key)).after
  }

  async function openMultiUnitSelectAction(row: UnitRow): Promise<void> {
    // With two rows the main unit is the only one to convert to, so there is nothing to choose.
    if ((await isLocked(row)) || rows.value.length <= 2) return
    if (!rows.value[0]?.unitName) return toastShow('请先选择主单位!')
    const candidates = rows.value.filter((other) => other.unitName && other.key !== row.key)
    const options = candidates.map(({ key, unitName }) => ({ value: key, text: unitName }))
    const chosen = await chooseOption('换算单位', options, row.switchKey)
    if (chosen) rows.value = selectOtherUnit(rows.value, row.key, chosen.value)
  }

  /** Every key changes the rate, so what it was is noted as the user comes to the unit's card. */
  let formerRate: Figure = ''
  const noteRate = ({ switchRate }: UnitRow) => (formerRate = switchRate)

  function changeRate(row: UnitRow, typed?: number | null): void {
    // A rate over the limit is entered as 0 and a cleared field as an empty text. `formerRate`
    // goes along, so `noteRate` has to run before the first key.
    const isTooLarge = toNumber(typed) > MAX_STEP_RATE
    if (isTooLarge) toastShow('换算关系需要小于等于999999，请重新输入！')
    rows.value = setStepRate(rows.value, row.key, isTooLarge ? 0 : (typed ?? ''), formerRate)
  }

  function addAssistedUnit(): void {
    rows.value = [...rows.value, newUnitRow(++lastKey)]
  }

  async function deleteAssistedUnit(row: UnitRow): Promise<void> {
    if (await isFree(row)) rows.value = removeUnit(rows.value, row.key)
    else toastShow(`该单位（${row.unitName}）已经发生业务数据，不能删除！`)
  }

  async function saveMultiUnitList(): Promise<void> {
    const fault = findUnitFault(rows.value)
    if (fault) return toastShow(fault, { position: 'center' })
    // The comparison is with the rows as opened, without the blank row added here. A refusal drops
    // all edits and leaves the window open.
    if (await checkGoodsTip(opened, rows.value)) close(withTrueRates(rows.value))
    else rows.value = start
  }

  const isChanged = () => describe(rows.value) !== describe(start)
  useSaveQuestion('信息已经修改，是否保存？', isChanged, saveMultiUnitList)

  return {
    rows: shownRows,
    isShowAddAssistUnit,
    isLocked,
    pickUnitOf,
    openMultiUnitSelectAction,
    noteRate,
    changeRate,
    addAssistedUnit,
    deleteAssistedUnit,
    saveMultiUnitList,
  }
}
