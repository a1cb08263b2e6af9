/*
 * Runs the window in which one SKU is put together for a goods item: its specs, its unit, or both,
 * as the question's flags ask. The specs live in `useSpecEntries`, and the unit with its
 * conversion in one shallow ref, which is replaced whole at each change. The two limit each other:
 * the chosen values decide which units are refused, and the unit, where it is not itself asked
 * for, decides which values are taken. Confirming looks for a fault first and closes only when
 * there is none.
 */
import { computed, shallowRef } from 'vue'
import { pickUnit } from '@/domain/goods/pickers'
import { toNumber } from '@/foundation/core/numbers/exact'
import { toastHint } from '@/foundation/platform'
import { chooseOption, useUnsavedGuard } from '@/foundation/widgets'
import { findRateFault } from '../../rules/itemUnits'
import {
  type AddedSku,
  getUnitInfoRate,
  refusedUnitIds,
  setSwitchRate,
  switchUnitsOf,
} from '../../rules/newSku'
import { hasValue, takenValueIds } from '../../rules/specEntries'
import { specKeyOf } from '../../rules/specs'
import type { ImportItem, SpecEntry, UnitEntry } from '../../types'
import { useNewSpecValues } from '../specs/useNewSpecValues'
import { useSpecEntries } from '../specs/useSpecEntries'

export interface NewSkuQuestion {
  item: ImportItem
  /** The specs that the SKU needs, with the values that the paper says. */
  skuPropertyList?: readonly SpecEntry[]
  /** The spec names of the paper's row, joined by "/". */
  propertyName?: string
  /** The unit that the paper says. */
  unitInfo?: Pick<UnitEntry, 'unitId' | 'unitName'>
  isShowProperty?: boolean
  isShowUnit?: boolean
  /** Where no unit is asked for: the SKU gets none. */
  isClearUnit?: boolean
}

const MAX_UNITS = 5
const NO_UNIT: UnitEntry = { unitName: '', main: 1, rate: 1, isNew: true }

export function useNewSku(question: NewSkuQuestion, close: (added: AddedSku) => void) {
  const { item, isShowProperty, isShowUnit, isClearUnit } = question
  const { unitInfoList } = item
  const isStored = Boolean(item.goodsRelationType)
  // A given list wins even when it is empty; only a missing one falls back to the item's own
  // specs, each still without a value.
  const proposed =
    question.skuPropertyList ??
    item.skuPropertyGroup.map(({ id, name }): SpecEntry => ({ pid: id, pname: name }))

  const unitInfo = shallowRef(setSwitchRate(item, question.unitInfo ?? { unitName: '' }))
  // The test of `unitId` keeps a unit without an id from matching a `switchUnitId` that is not set
  // either.
  const switchUnit = computed(() =>
    unitInfoList.find(({ unitId }) => unitId && unitId === unitInfo.value.switchUnitId),
  )

  const switchUnits = computed(() => switchUnitsOf(item, unitInfo.value))

  const specs = useSpecEntries(proposed, {
    // In another unit, the same specs are another SKU.
    usedValueIds: (entries, pid) =>
      isShowUnit ? [] : takenValueIds(entries, { pid, unitId: unitInfo.value.unitId }, item),
    // Wrapped in a function because `readNames` is declared further down; naming it here directly
    // would throw.
    onSpecChosen: () => readNames(),
  })
  const { skuPropertyList } = specs
  const names = question.propertyName?.split('/') ?? []
  const { readNames } = useNewSpecValues(names, skuPropertyList)
  if (isShowProperty) void readNames()
  useUnsavedGuard(() => [skuPropertyList.value, unitInfo.value])

  async function showSelectSingleUnitModal(): Promise<void> {
    const { unitId: selectedId, switchUnitId } = unitInfo.value
    const isFull = unitInfoList.length >= MAX_UNITS
    const ownKey = specKeyOf(skuPropertyList.value.filter(hasValue))
    const unit = await pickUnit({
      selectedId,
      usedIds: refusedUnitIds(item, ownKey),
      limitIds: isFull ? unitInfoList.flatMap(({ unitId }) => unitId ?? []) : [],
    })
    // `undefined` leaves the unit alone. `null` goes on and clears it, unless none was chosen
    // before.
    if (unit === undefined || unit?.id === selectedId) return
    const chosen = { unitId: unit?.id, unitName: unit?.name ?? '' }
    unitInfo.value = setSwitchRate(item, chosen, switchUnitId)
  }

  async function openSwitchUnitList(): Promise<void> {
    if (unitInfo.value.noEditSwitchRate || switchUnits.value.length < 2) return
    const options = switchUnits.value.map(({ unitId, unitName }) => ({
      value: unitId,
      text: unitName,
    }))
    const chosen = await chooseOption('换算单位', options, unitInfo.value.switchUnitId)
    if (chosen) unitInfo.value = { ...unitInfo.value, switchUnitId: chosen.value }
  }

  // An emptied field is kept as ''. A typed 0 stays 0, and `findFault` then refuses it for a unit
  // that is not the main one.
  const changeRate = (switchRate?: number | null) =>
    (unitInfo.value = { ...unitInfo.value, switchRate: switchRate ?? '' })

  // Gives the first fault only. The unit is looked at only where it is asked for, and a main unit
  // needs no rate.
  function findFault(): string | undefined {
    const { unitId, isMain, switchRate } = unitInfo.value
    if (isShowProperty && !specs.isComplete.value) return '请选择规格值'
    if (isShowProperty && isStored && skuPropertyList.value.length === 0) return '请选择规格'
    if (!isShowUnit) return undefined
    if (!unitId || !switchUnit.value) return '请选择单位'
    if (isMain) return undefined
    return toNumber(switchRate) > 0 ? findRateFault(unitInfo.value) : '请填写换算关系'
  }

  // Three answers are possible: nothing or `NO_UNIT` where no unit is asked for, a main unit with
  // rate 1 and no relation, or another unit with its relation to the switch unit. The 0 fallbacks
  // only satisfy the types, since `findFault` has already refused a missing unit or switch unit.
  function unitOfSku(): Pick<AddedSku, 'unitInfo' | 'goodsUnitRelated'> {
    const { unitId, unitName, isNew, isMain, switchUnitId, switchRate } = unitInfo.value
    if (!isShowUnit) return isClearUnit ? { unitInfo: NO_UNIT } : {}
    if (isMain) return { unitInfo: { unitId, unitName, isNew, main: 1, rate: 1 } }
    const rate = getUnitInfoRate(item, unitInfo.value)
    return {
      unitInfo: { unitId, unitName, isNew, main: 0, rate },
      goodsUnitRelated: {
        unitFrom: unitId ?? 0,
        unitTo: switchUnitId ?? 0,
        rate: toNumber(switchRate),
        isNew,
      },
    }
  }

  // Where specs are not asked for, the spread adds no `skuPropertyList` at all, which differs from
  // an empty one.
  function confirmAddSingleModal(): void {
    const fault = findFault()
    if (fault) return toastHint(fault)
    close({
      ...(isShowProperty && { skuPropertyList: skuPropertyList.value.filter(hasValue) }),
      ...unitOfSku(),
      oldUnitInfo: question.unitInfo,
    })
  }

  return {
    specs,
    areSpecsFixed: isStored && item.skuPropertyGroup.length > 0,
    unitInfo,
    switchUnit,
    switchUnits,
    showSelectSingleUnitModal,
    openSwitchUnitList,
    changeRate,
    confirmAddSingleModal,
  }
}
