/*
 * Offers to carry the prices of a saved order over to its goods. The server is first asked which
 * prices differ enough to offer, then the user chooses in a window, and only after that is
 * anything written.
 */
import { setting } from '@/domain/company/settings'
import type { OrderLine } from '@/domain/lines/rules/types'
import { getUserAccResource } from '@/foundation/core/appContext'
import { RequestError } from '@/foundation/core/http'
import { defineWindow, showAlert, toastShow, withSpinner } from '@/foundation/platform'
import { pricesToSync } from '../rules/pricing'
import { editGoodsFactoryPriceBatch, getPriceSyncOffer } from '../saveApi'

const openPriceSyncWindow = defineWindow(() => import('./PriceSyncWindow.vue'))

async function offerAndWrite(supplierId: number, lines: readonly OrderLine[]) {
  const goods = pricesToSync(lines)
  if (goods.length === 0) return
  const offer = await withSpinner(getPriceSyncOffer(supplierId, goods))
  const choice = offer.rows.length > 0 && (await openPriceSyncWindow({ offer, lines }))
  if (!choice) return
  // One choice holds for all rows: a row that runs from 9 to 11 sends 9 for 'min' and 11
  // otherwise.
  const rows = offer.rows.map(({ sent, lowest, highest }) => ({
    ...sent,
    factoryPrice: choice.way === 'min' ? lowest : highest,
  }))
  // The answer is the text of a refusal or nothing, and success is told only in the second case.
  const refusal = await withSpinner(
    editGoodsFactoryPriceBatch(rows, choice.isUpdatePriceByRelation),
  )
  toastShow(refusal ?? '采购价同步成功')
}

/** Offers to make a completed order's prices the purchase prices of its goods. */
export async function synGoodsPurchasePrice(supplierId: number, lines: readonly OrderLine[]) {
  if (!setting('synGoodsPurchasePrice') || !getUserAccResource('goodsManEdit')) return
  try {
    await offerAndWrite(supplierId, lines)
  } catch (error) {
    // The order itself is already saved, so a lost answer must not look like a failed save. Other
    // errors are thrown on.
    if (!(error instanceof RequestError)) throw error
    await showAlert('单据已保存，但同步采购价时没有收到回应，请在商品资料中核对采购价。')
  }
}
