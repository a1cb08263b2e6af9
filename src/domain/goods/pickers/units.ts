import { showConfirm, toastShow, withSpinner } from '@/foundation/platform'
import { chooseEntry, chooseOne } from '@/foundation/widgets'
import { hasStockOrBusiness } from '../api/goods'
import { getUnits, units } from '../api/dictionaries'
import type { Unit } from '../types/units'

interface UnitOptions {
  selectedId?: number
  /** The goods item's other units, which can be neither chosen nor changed. */
  usedIds?: readonly number[]
  /** When the goods item can take no further unit: the only ones that can be chosen. */
  limitIds?: readonly number[]
  /** The record of a stored goods item's main unit. With stock or business, leaving it asks first. */
  goodsUnitId?: number
}

async function mayLeaveMainUnit(goodsUnitId: number): Promise<boolean> {
  const isInUse = await withSpinner(hasStockOrBusiness(goodsUnitId)).catch(() => false)
  if (!isInUse) return true
  return showConfirm('修改主单位可能会造成系统中商品库存与实际不符，是否确认修改?', {
    buttons: ['取消', '确认'],
  })
}

export function pickUnit(options: UnitOptions = {}) {
  const { selectedId, usedIds = [], limitIds = [], goodsUnitId } = options
  const isUsed = ({ id }: Unit) => id !== selectedId && usedIds.includes(id)

  function findObstacle(unit: Unit) {
    if (isUsed(unit)) return '该单位已选过，请勿重复选择'
    const isBeyondLimit = limitIds.length > 0 && !limitIds.includes(unit.id)
    return isBeyondLimit ? '主辅单位数量已达到最大限制5，不可选择新单位' : undefined
  }

  function mayChoose(unit: Unit) {
    const obstacle = findObstacle(unit)
    if (obstacle) toastShow(obstacle)
    return !obstacle && (!goodsUnitId || unit.id === selectedId || mayLeaveMainUnit(goodsUnitId))
  }

  return chooseEntry(units, {
    selectedId,
    open: (shared) =>
      chooseOne({
        ...shared,
        items: getUnits,
        searchable: true,
        note: (unit) => (isUsed(unit) ? '已选过' : undefined),
        editable: (unit) => !isUsed(unit),
        mayChoose,
      }),
  })
}
