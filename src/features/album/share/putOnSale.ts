import { markGoodsStale } from '@/domain/goods/staleMarks'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { defineWindow, showAlert, toastShow, withSpinner } from '@/foundation/platform'
import { openLinkInIframe } from '@/foundation/services/links/links'
import { putGoodsOnSale } from './api'

const openPopup = defineWindow(() => import('./ShelvesPopup.vue'))

export const goBdlDetails = () =>
  openLinkInIframe('Brindle微商城', ServerConfig.commonConfig.goodsShareBdlLink ?? '')

/** Puts goods on sale in the micro-shop, and answers whether they are now. */
export async function putOnSale(
  goodsId: number,
  tellRefusal: (text: string) => unknown = showAlert,
): Promise<boolean> {
  const refusal = await withSpinner(putGoodsOnSale(goodsId))
  if (refusal) {
    await tellRefusal(refusal)
    return false
  }
  toastShow('上架成功', { duration: 'short' })
  markGoodsStale()
  return true
}

/** The same, after a popup that says why. It stays open when the cloud refuses. */
export async function showGoodsShareShelvesPop(goodsId: number): Promise<boolean> {
  const outcome = await openPopup({ list: () => putOnSale(goodsId, toastShow) })
  if (outcome === 'introduction') await goBdlDetails()
  return outcome === 'listed'
}
