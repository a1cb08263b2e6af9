/*
 * Turns back silently without a picture or an album plugin, and asks for the permission only once
 * both are there. A failed save ends in an alert, so callers get no rejection from it.
 */
import { checkPermission, withProgress } from '..'
import {
  handleDynamicWatermark,
  searchCurrentWartermarkStatus,
  WatermarkUse,
  type WatermarkGoods,
} from './watermark'
import { showAlert, toastShow } from '@/foundation/platform'
import { pluginProxy } from '@/foundation/plugins'

/** Saves a goods picture into the phone's album as it is shown, with the company's watermark. */
export async function saveGoodImage(imgUrl: string | undefined, goodsInfo?: WatermarkGoods) {
  const { album } = pluginProxy
  if (!imgUrl || !album || !(await checkPermission('SAVE_IMAGE_ALBUM_SAVE'))) return

  const isMarked = searchCurrentWartermarkStatus(WatermarkUse.show)
  // The query is joined on with a bare question mark, so `imgUrl` must come without one.
  const address = isMarked ? `${imgUrl}?${handleDynamicWatermark(goodsInfo)}` : imgUrl
  try {
    await withProgress('图片保存中...', () => album.saveImage(address), { closable: true })
    toastShow('图片已成功保存在相册中', { duration: 'short' })
  } catch {
    await showAlert('图片保存失败')
  }
}
