import { toastShow, whileHere } from '@/foundation/platform'
import { viewPictures } from '@/foundation/services'
import type { ViewerAction } from '@/foundation/services/pictures/types'
import { getGoodsImgs, getSpuImgs } from './pictureApi'
import { shareGoods } from './shareGoods'

interface Options {
  /** The row stands for this goods item with all its specs. */
  spuId?: number
  /** Opens the goods' own screen, which is where goods without a picture lead at once. */
  visit?(): unknown
}

const leaving = (text: string, icon: string, next: () => unknown): ViewerAction => ({
  text,
  icon,
  run(viewer) {
    viewer.close()
    return next()
  },
})

/** The pictures of a document's line or a picker's row, from which its goods can be shared. */
export async function showGoodImage(
  { goodId: goodsId }: { goodId?: number },
  { spuId, visit }: Options = {},
): Promise<unknown> {
  if (!goodsId && !spuId) return
  const urls = await whileHere(spuId ? getSpuImgs(spuId) : getGoodsImgs(goodsId ?? 0))
  if (urls.length === 0) return visit ? visit() : toastShow('此商品暂无图片')
  const actions = [
    ...(visit ? [leaving('商品详情', 'description-o', visit)] : []),
    ...(goodsId
      ? [leaving('分享商品', 'share-o', () => shareGoods({ goodsId, skuEnable: !!spuId }))]
      : []),
  ]
  await viewPictures({ items: urls.map((url) => ({ url, actions })) })
}
