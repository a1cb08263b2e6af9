import { toastShow, withSpinner } from '@/foundation/platform'
import { viewPictures } from '@/foundation/services'
import { getGoodsImgs } from './pictureApi'
import { shareGoods } from './shareGoods'

/** The pictures of a document's line, from which its goods can be shared. */
export async function showGoodImage({ goodId: goodsId }: { goodId?: number }): Promise<void> {
  if (!goodsId) return
  const urls = await withSpinner(getGoodsImgs(goodsId))
  if (urls.length === 0) return toastShow('此商品暂无图片')
  const share = {
    text: '分享商品',
    icon: 'share-o',
    run(viewer: { close(): void }) {
      viewer.close()
      return shareGoods({ goodsId })
    },
  }
  await viewPictures({ items: urls.map((url) => ({ url, actions: [share] })) })
}
