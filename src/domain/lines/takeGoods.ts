import { toastShow, withSpinner } from '@/foundation/platform'
import { type LineHost, offerGoodsById } from './goodsDetails'
import type { LineDocument } from './lineDocument'
import { openLineWindow } from './pickers/lineWindows'
import { isTaken } from './refusals'

/** Adds one of this SKU, and gives its goods number; nothing when it cannot enter the document. */
export async function addOneOf(host: LineHost, goodsId: number): Promise<string | undefined> {
  const { store } = host
  const [goods] = await offerGoodsById(host, [goodsId])
  const line = goods && store.lineOfUnit(goods.goodsSn)
  if (!line) toastShow('这个商品已停用或删除')
  return line && isTaken(store.stepQuantity(line, 1)) ? line.goodsSn : undefined
}

/** Takes goods that were found on another screen, and shows their quantity and price. */
export async function takeGoods({ store, context }: LineDocument, goodsId: number) {
  const goodsSn = await withSpinner(addOneOf({ store, context: context() }, goodsId))
  if (goodsSn) await openLineWindow({ store, context: context(), goodsSn })
}
