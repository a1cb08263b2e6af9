import { showConfirm, toastShow, withSpinner } from '@/foundation/platform'
import { findUnfinishedBusiness, hasStockOrBusiness, isUnitFreeOfBusiness } from '../../api/goods'
import { skusOf } from '../../rules/draft/goodsDraft'
import { checkUnitChange, isMain, lockChains, type UnitRow } from '../../rules/unitChain'
import type { GoodsEditor } from '../editor'

/** The rows, each with whether it may be changed. */
export async function getGoodsUnitIsCanEdit(rows: UnitRow[]): Promise<UnitRow[]> {
  const ask = async (row: UnitRow) => ({
    ...row,
    canBeEdit: isMain(row) || !row.id || (await isUnitFreeOfBusiness(row.id)),
  })
  return lockChains(await withSpinner(Promise.all(rows.map(ask))))
}

/** Documents that are still open count in the present main unit. */
export async function mayChangeMainUnit({ stored }: GoodsEditor): Promise<boolean> {
  const goodsSn = stored?.unitList[0]?.unitId && skusOf(stored)[0]?.goodsSn
  if (!goodsSn) return true
  const obstacle = await withSpinner(findUnfinishedBusiness(goodsSn)).then(
    (reason) => reason && '该商品还有未完成的单据，完成后才能修改主单位',
    () => '网络异常，请稍后重试',
  )
  if (obstacle) toastShow(obstacle)
  return !obstacle
}

/** Asks before a change that may disturb stock, where the goods has stock or documents. */
export async function checkGoodsTip(before: UnitRow[], after: UnitRow[]): Promise<boolean> {
  const question = checkUnitChange(before, after)
  const recordId = before[0]?.id
  if (!question || !recordId) return true
  const isAtRisk = await withSpinner(hasStockOrBusiness(recordId)).catch(() => false)
  return !isAtRisk || showConfirm(question, { buttons: ['取消', '确认'] })
}
