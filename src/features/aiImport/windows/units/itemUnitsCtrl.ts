/*
 * Runs the window in which the units of an imported item and their conversion rates are edited.
 * Edits replace `rows`, while the view gets `shownRows`, derived from them with the rates worked
 * out; rows are matched by key, so a row from either list can be passed in. On opening, two
 * requests start unawaited: one looks for open documents that block changes, the other offers to
 * add units that the import names. Confirming checks the rows and closes with them in the item's
 * own form.
 */
import { computed, reactive, ref, shallowRef } from 'vue'
import { setting } from '@/domain/company/settings'
import { getClientItems } from '@/domain/goods/api/clientItems'
import { getUnits, units } from '@/domain/goods/api/dictionaries'
import {
  findUnfinishedBusiness,
  getGoodsUnits,
  isUnitFreeOfBusiness,
} from '@/domain/goods/api/goods'
import { pickUnit } from '@/domain/goods/pickers'
import {
  chainFrom,
  isMain,
  newUnitRow,
  removeUnit,
  rowOf,
  type UnitRow,
  withTrueRates,
} from '@/domain/goods/rules/unitChain'
import type { Unit } from '@/domain/goods/types/units'
import { getUserAccResource } from '@/foundation/core/appContext'
import { showConfirm, toastHint, toastShow, withSpinner } from '@/foundation/platform'
import { chooseOption, saveEntry, useUnsavedGuard } from '@/foundation/widgets'
import { findItemUnitFault, fromItemUnitRows, toItemUnitRows } from '../../rules/itemUnits'
import type { ImportItem } from '../../types'

export interface UnitsQuestion {
  item: ImportItem
  /** Called after a unit was added to the company's. */
  updateAllUnitList?: () => unknown
}

export interface UnitsAnswer extends Pick<ImportItem, 'unitInfoList' | 'goodsUnitRelatedList'> {
  isUpdateUnit: boolean
}

const MAX_UNITS = 5

/**
 * Falls back to 5 when the limit is switched off, and also when its configured value is empty or
 * 0.
 */
const unitLimit = () =>
  (setting('unitNumberLimitObjEnable') && setting('unitNumberLimitObjConfigValue')) || MAX_UNITS

export function useItemUnits(
  { item, updateAllUnitList }: UnitsQuestion,
  close: (answer: UnitsAnswer) => void,
) {
  const isStored = Boolean(item.goodsRelationType)
  const opened = toItemUnitRows(item)
  // Fixed on opening. `isCanEditUnit` may later set `canBeEdit` on a row to free its rate, but the
  // row still counts as stored, so its unit and the unit it converts to stay locked.
  const storedKeys = new Set(opened.filter((row) => !row.canBeEdit).map(({ key }) => key))
  const isStoredUnit = ({ key }: UnitRow) => storedKeys.has(key)

  const rows = shallowRef<readonly UnitRow[]>(opened)
  const isMultiUnitOpen = ref(opened.length > 1)
  // Only what the user can change is compared. `canBeEdit` is left out, so merely unlocking a rate
  // does not make the window dirty.
  const state = computed(() => ({
    isMultiUnitOpen: isMultiUnitOpen.value,
    units: rows.value.map(({ key, unitId, switchKey, switchRate }) => ({
      key,
      unitId,
      switchKey,
      switchRate,
    })),
  }))
  const { isDirty } = useUnsavedGuard(() => state.value)
  const shownRows = computed(() => withTrueRates([...rows.value]))

  const change = ({ key }: UnitRow, fields: Partial<UnitRow>) =>
    (rows.value = rows.value.map((row) => (row.key === key ? { ...row, ...fields } : row)))

  /** Why the units of goods with open documents must stay. */
  const [stored] = item.relationGoodsList
  // Stays undefined until the request answers, and also if it fails, so nothing is blocked in
  // either case.
  const errTip = ref<string>()
  if (isStored && stored) {
    void findUnfinishedBusiness(stored.goodsSn).then(
      (reason) => (errTip.value = reason),
      () => undefined,
    )
  }

  /** Stored goods without a main unit may get one, unless their documents are open. */
  const isUnset = (row: UnitRow) => isStored && isMain(row) && !opened[0]?.unitId

  async function showSelectSingleUnitModal(row: UnitRow): Promise<void> {
    // Has to come before the check for stored units, which would show the bare reason without the
    // advice on what to do.
    if (errTip.value && isUnset(row)) return toastShow(`${errTip.value}请返回选择无单位`)
    if (isStoredUnit(row)) {
      if (errTip.value) toastShow(errTip.value)
      return
    }
    // The row's own unit is not among the used ones. For other rows without a unit the expression
    // gives an empty array, which `flatMap` drops.
    const unit = await pickUnit({
      selectedId: row.unitId,
      usedIds: rows.value.flatMap(({ key, unitId }) => (key !== row.key && unitId) || []),
    })
    // Undefined leaves the row alone, while another empty answer clears the unit: the main row
    // loses only its unit, an assisted row is reset under its old key.
    if (unit === undefined) return
    void updateAllUnitList?.()
    if (unit) change(row, { unitId: unit.id, unitName: unit.name })
    else if (isMain(row)) change(row, { unitId: undefined, unitName: '' })
    else change(row, newUnitRow(row.key))
  }

  async function openSwitchUnitList(row: UnitRow): Promise<void> {
    if (isStoredUnit(row)) return
    // Leaves out units whose chain already passes through this row, as choosing one would close a
    // circle. If a box converts to a pack, the pack is not offered the box.
    const targets = rows.value.filter(
      (other) =>
        other.unitId && !chainFrom([...rows.value], other).some(({ key }) => key === row.key),
    )
    const options = targets.map(({ key, unitName }) => ({ value: key, text: unitName }))
    const chosen = await chooseOption('换算单位', options, row.switchKey)
    if (chosen) change(row, { switchKey: chosen.value })
  }

  /** The records of the stored units, by which the back end knows them. */
  let records: Awaited<ReturnType<typeof getGoodsUnits>> | undefined
  // Answers by row key, true meaning locked, so that the back end is asked once per row.
  const noEditSwitchRate = reactive(new Map<number, boolean>())

  async function isCanEditUnit(row: UnitRow, field: EventTarget | null): Promise<void> {
    if (row.canBeEdit || !stored?.goodId) return
    if (!noEditSwitchRate.has(row.key)) {
      // Loaded for the first locked row and shared by the others. A failed request assigns
      // nothing, so the next attempt asks again.
      records ??= await withSpinner(getGoodsUnits(stored.goodId))
      const record = records.find(({ unitId }) => unitId === row.unitId)
      // A unit without a stored record cannot be checked and counts as locked.
      const isFree = record?.id ? await withSpinner(isUnitFreeOfBusiness(record.id)) : false
      noEditSwitchRate.set(row.key, !isFree)
      if (isFree) change(row, { canBeEdit: true })
    }
    if (noEditSwitchRate.get(row.key)) {
      toastShow(`该单位${row.unitName && `（${row.unitName}）`}已发生业务数据，不能修改！`)
    } else if (field instanceof HTMLElement) field.focus()
  }

  const changeRate = (row: UnitRow, switchRate?: number | null) =>
    change(row, { switchRate: switchRate ?? '' })

  // Counts upwards only, so the key of a deleted row is not given out again. With opened keys 0
  // and 1, the added rows get 2, then 3, even if 2 was removed in between.
  let lastKey = Math.max(...opened.map(({ key }) => key))
  const addAssistedUnit = (fields: Partial<UnitRow> = {}) =>
    (rows.value = [...rows.value, { ...newUnitRow(++lastKey), ...fields }])

  const deleteAssistedUnit = ({ key }: UnitRow) => (rows.value = removeUnit([...rows.value], key))

  function modifyMultiUnitChange(isOpen: boolean | undefined): void {
    if (isOpen && errTip.value) return toastShow(errTip.value)
    // Stored goods can be switched to several units but not back; for them, a request to close is
    // ignored.
    if (isOpen || !isStored) isMultiUnitOpen.value = Boolean(isOpen)
  }

  // The new unit becomes the main unit if there is none. Otherwise it is added as an assisted row,
  // provided several units are open and fewer than 5 rows exist. With several units off it remains
  // in the company's list without being placed.
  function placeNewUnit({ id, name }: Unit): void {
    const [mainUnit] = rows.value
    const named = { unitId: id, unitName: name }
    if (mainUnit?.unitId) {
      if (!isMultiUnitOpen.value) return
      if (rows.value.length < MAX_UNITS) addAssistedUnit(named)
      else toastShow('主辅单位数量已有5个，请手动选择新增的单位')
    } else if (mainUnit && isUnset(mainUnit) && errTip.value) {
      toastShow(`${errTip.value}请返回选择无单位`)
    } else if (mainUnit) change(mainUnit, named)
  }

  async function addUnitAlert(name: string): Promise<void> {
    if (!(await showConfirm(`"${name}"为新单位，是否新增？`, { buttons: ['取消', '确定'] }))) return
    const texts = { saidOfSuccess: '单位新增成功！', saidOfFailure: '单位新增失败！' }
    const saved = await withSpinner(saveEntry(units, { ...units.blank, name }, texts))
    if (!saved) return
    placeNewUnit(saved)
    void updateAllUnitList?.()
  }

  /** Offers the units that rows still wait for. Those of linked rows were settled before. */
  async function offerNamedUnits(): Promise<void> {
    const waiting = item.goodsList.flatMap(({ related, originItem }) =>
      related ? [] : originItem.unitName || [],
    )
    if (waiting.length === 0 || !getUserAccResource('unitEdit')) return
    const known = new Set((await getUnits()).map(({ name }) => name))
    // One question at a time, each name once. The order matters: with no main unit yet, the first
    // accepted name takes that place and later ones can only become assisted units.
    for (const name of new Set(waiting)) if (!known.has(name)) await addUnitAlert(name)
  }
  void offerNamedUnits().catch(() => undefined)

  /** The import knows nothing of the prices for client categories, and leaves them as they are. */
  async function remindOfClientPrices(): Promise<void> {
    // Compares the rates as worked out, so a stored unit also counts when its rate moved because
    // of another row in its chain.
    const isCorrected = shownRows.value.some(
      (row) => isStoredUnit(row) && row.rate !== rowOf(opened, row.key)?.rate,
    )
    if (isCorrected && (await getClientItems({ priceEnable: true })).length > 0)
      toastShow('客户分类价不会随换算关系改变，请到商品资料中核对')
  }

  function confirmUpdateUnitModal(): void {
    if (!getUserAccResource('unitEdit')) return toastShow('没有单位编辑权限, 请联系管理员处理')
    const fault = isMultiUnitOpen.value ? findItemUnitFault(rows.value) : undefined
    if (fault) return toastHint(fault)
    // Not awaited, so the window closes at once and a failure of this lookup cannot hold up the
    // answer.
    void remindOfClientPrices().catch(() => undefined)
    close({
      ...fromItemUnitRows(rows.value, isMultiUnitOpen.value, (row) => !isStoredUnit(row)),
      isUpdateUnit: isDirty.value,
    })
  }

  return {
    rows: shownRows,
    isMultiUnitOpen,
    isStored,
    isStoredUnit,
    isShowAddAssistUnit: computed(() => rows.value.length < unitLimit()),
    showSelectSingleUnitModal,
    openSwitchUnitList,
    isCanEditUnit,
    changeRate,
    addAssistedUnit,
    deleteAssistedUnit,
    modifyMultiUnitChange,
    confirmUpdateUnitModal,
  }
}
