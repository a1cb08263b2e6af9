import { onScopeDispose } from 'vue'
import { withSpinner } from '@/foundation/platform'
import { getOrder } from '../api'
import { SHARE_KIND } from '../rules/shareKinds'
import { drawPaper, drawWithGoods, sendOrderPicture } from './orderPictures'

/** Sends a saved draft to WeChat as a picture, with or without those of its goods. */
export function useDraftPicture() {
  const gone = new Promise<void>((resolve) => onScopeDispose(resolve))

  return async (ordersSn: string, withGoods = false): Promise<void> => {
    const { order: promotions } = await withSpinner(getOrder(ordersSn))
    const asked = { ordersSn, type: 1, promotions }
    const picture = await (withGoods ? drawWithGoods(asked, gone) : drawPaper(asked))
    if (picture) await sendOrderPicture(picture, SHARE_KIND.wechatPicture)
  }
}
