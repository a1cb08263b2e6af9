import { onScopeDispose } from 'vue'
import { useScreen, withSpinner } from '@/foundation/platform'
import { getOrder } from '../api'
import { SHARE_KIND } from '../rules/sharing/shareKinds'
import { drawPaper, drawWithGoods, sendOrderPicture } from './orderPictures'

/** Sends a saved draft to WeChat as a picture, with or without those of its goods. */
export function useDraftPicture() {
  const gone = new Promise<void>((resolve) => onScopeDispose(resolve))
  /** Until the order changes, or the user comes back from where its template may have. */
  let held: { order?: string; withGoods?: string; paper?: string } = {}
  useScreen().onReturn(() => (held = {}))

  return async (ordersSn: string, withGoods = false): Promise<void> => {
    const detail = await withSpinner(getOrder(ordersSn))
    const order = JSON.stringify(detail)
    if (held.order !== order) held = { order }
    const drawn = held
    const member = withGoods ? 'withGoods' : 'paper'
    const asked = { ordersSn, type: 1, promotions: detail.order }
    drawn[member] ??= await (withGoods ? drawWithGoods(asked, gone) : drawPaper(asked))
    const picture = drawn[member]
    if (picture) await sendOrderPicture(picture, SHARE_KIND.wechatPicture)
  }
}
