import { markGoodsStale } from '@/domain/goods/staleMarks'
import { checkRight, showAlert, withSpinner } from '@/foundation/platform'
import { saveSellPoint } from '../assistantApi'

/** Makes a text the selling point of its goods item. A refusal passes, and changes nothing. */
export async function storeSellPoint(goodsSn: string, text: string): Promise<void> {
  if (!checkRight('goodsManEdit')) return
  await withSpinner(saveSellPoint(goodsSn, text))
  markGoodsStale()
  await showAlert('商品卖点保存成功')
}
