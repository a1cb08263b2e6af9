import { reactive } from 'vue'
import { checkRight, defineWindow, whileHere } from '@/foundation/platform'
import { getStorehouses } from '@/domain/company/api'
import { getSerialGroups, getSpuStock } from '../api/stock'
import type { Correction } from '../stockCorrection/useCorrection'

const openCorrection = defineWindow(() => import('../stockCorrection/CorrectionWindow.vue'))

const openSerialNos = defineWindow(() => import('../goodsDetail/SerialNosWindow.vue'))

/** Shows the serial numbers that one warehouse, or each, holds of a SKU. */
export async function viewSerialNos(goodsSn: string, storehouseId?: number) {
  await openSerialNos({ groups: await whileHere(getSerialGroups(goodsSn, storehouseId)) })
}

/** Tells a user who may not. */
export const mayCorrectStock = () =>
  checkRight('storeOrderConfirm', { toast: '没有盘点权限，请联系管理员授权。' })

/**
 * The stock is read anew, because sales go on while a screen stands open. A SKU that no warehouse has
 * ever held may be missing there, and is counted all the same.
 */
export async function startCorrection(spuId: number, goodsSns: string[]): Promise<Correction> {
  const [storehouses, held] = await whileHere(Promise.all([getStorehouses(), getSpuStock(spuId)]))
  const stock = goodsSns.map(
    (goodsSn) => held.find((sku) => sku.goodsSn === goodsSn) ?? { goodsSn, goodsStoredVOList: [] },
  )
  return { spuId, storehouses, stock, typed: reactive(new Map<string, number | null>()) }
}

/** Lets the user set the stock of one SKU in each warehouse. It is booked at once. */
export async function correctStock(sku: { spuId: number; goodsSn: string; unitName: string }) {
  if (!mayCorrectStock()) return
  const { spuId, goodsSn, unitName } = sku
  await openCorrection({ correction: await startCorrection(spuId, [goodsSn]), goodsSn, unitName })
}
