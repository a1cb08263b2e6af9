/*
 * Holds the ways to pass a goods item on to customers from its detail page: sharing it, publishing
 * it to the shop album, writing a new album post and sending a WeChat notice. All of them start
 * from the loaded GoodsDetail. Those that change the goods also take a reload, so that the page
 * catches up.
 */
import { StatusCode } from '@/foundation/core/http'
import { setLog } from '@/foundation/core/log'
import { checkRight, currentState, go, toastShow, withSpinner } from '@/foundation/platform'
import { openGoodsNotice } from '../goodsNotice'
import { batchEnableShopPost } from '../publishing/api'
import { isVideo, picturesOf } from '../rules/draft/mediaList'
import { shareGoods } from '../shareGoods'
import { markGoodsStale } from '../staleMarks'
import type { GoodsDetail } from './loadGoodsDetail'

/** `reload` reads the goods on the page again. */
type Reload = () => Promise<unknown>

export const confirmShareGoods = ({ goods }: GoodsDetail, reload: Reload) =>
  shareGoods({ goodsId: goods.id, onListed: reload })

export async function enableShopPost(shown: GoodsDetail, reload: Reload): Promise<void> {
  const { goods, media } = shown
  // Checked before the right and before any request, since an album entry needs at least one
  // picture or video.
  if (media.length === 0) return toastShow('商品无图片,无法发布相册')
  if (!checkRight('goodsManEdit')) return
  const { statusCode } = await withSpinner(batchEnableShopPost([goods]))
  // The server can answer without an error and still refuse, so the status decides whether
  // anything below may run.
  if (statusCode !== StatusCode.success) return toastShow('相册发布失败')
  markGoodsStale({ spuId: goods.spuId, change: 'updated' })
  await withSpinner(reload())
  toastShow('发布成功，点击分享给客户查看')
  // shown still holds the state from before the reload. That does no harm, as sharing uses nothing
  // of it but the goods id.
  await confirmShareGoods(shown, reload)
}

export function goToNewAblumRelese({ goods, media }: GoodsDetail) {
  const { id: goodsId, goodsSn, name: goodsName, optimisticLockVersion } = goods
  // The album editor reads the address from imgUrl, so it is added beside url. Videos are left out
  // here and passed separately.
  const imgsList = picturesOf(media).map((picture) => ({ ...picture, imgUrl: picture.url }))
  // An empty cover counts as missing too, and then the first picture takes its place. Without
  // pictures it is an empty string.
  const imgUrl = goods.imgUrl || (imgsList[0]?.imgUrl ?? '')
  return go('eventmenu.brdShopPhotoAlbumGalleryEditDynamic', {
    fromType: 'fromGoodsChoose',
    imgsList,
    videoList: media.find(isVideo),
    relationGoodsList: { goodsSn, goodsName, goodsId, optimisticLockVersion, imgUrl },
  })
}

export function gotoWechatNotice({ goods: { goodsSn, spuId } }: GoodsDetail) {
  setLog(currentState(), 'scanPage-gotoWechatNoticeButton', '点击【通知】')
  return openGoodsNotice({ goodsSnArr: [goodsSn], spuIdsArr: [spuId] })
}
