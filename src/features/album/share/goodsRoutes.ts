import { getSkuDetail } from '@/domain/goods/api/goods'
import type { GoodsToShare } from '@/domain/goods/shareGoods'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { checkRight, go, toastShow, whileHere } from '@/foundation/platform'
import { getListPictureUrl } from '@/foundation/services/pictures/addresses'
import { pagePath } from '@/foundation/services/sharing/pagePaths'
import { getGoodsShareInfo, isAnySkuOnSale } from './api'
import { openInOwnMiniProgram, shareAlbumCard, shareCard } from './cards'
import { showGoodsShareShelvesPop } from './putOnSale'
import { LINK_SHARES, type LinkTarget } from '@/foundation/services/sharing/sheet/targets'

// What the sheet of a goods item and that of a post have in common. Each route asks the back end
// whether the goods are on sale or published, as that may have changed elsewhere.

export type RouteGoods = GoodsToShare & { spuId?: number }

export const NO_PICTURES = '商品无图片，无法分享'
const ALBUM_TEXT = '快来看我的商品云相册，新品、折扣、热卖......批量下载图片、在线同步商品'
const MAY_NOT_PUBLISH = '发布商品云相册后才能分享，您没有编辑商品权限无法发布，请联系管理员'
const CARD_PICTURE_HEIGHT = 256
const POST_TEXT_LENGTH = 40

const extraOf = async (goodsId: number) => (await whileHere(getSkuDetail(goodsId))).goodsExtraVO

export const isPublished = async (goodsId: number) => !!(await extraOf(goodsId)).postStatus

export async function isOnSale({ goodsId, spuId, skuEnable }: RouteGoods): Promise<boolean> {
  if (skuEnable && spuId) return whileHere(isAnySkuOnSale(spuId))
  return (await extraOf(goodsId)).wechatShopOnsaleStatus === 1
}

/** Nothing for goods that are not on sale: the user is offered to list them, and shares anew. */
async function shareInfoIfOnSale(goods: RouteGoods, failure: string) {
  const { goodsId, spuId } = goods
  if (await isOnSale(goods)) return whileHere(getGoodsShareInfo({ goodsId, spuId }, failure))
  if (await showGoodsShareShelvesPop(goodsId)) await goods.onListed?.()
}

/** From a post it is the long link, with its texts cut short. */
export async function shareGoodsBdlLink(goods: RouteGoods, to: LinkTarget, isOfPost = false) {
  const info = await shareInfoIfOnSale(goods, '获取分享数据失败')
  if (!info) return
  const fitted = (text: string) => (isOfPost ? [...text].slice(0, POST_TEXT_LENGTH).join('') : text)
  await LINK_SHARES[to]({
    url: isOfPost ? info.shareLink : info.shortShareLink,
    title: fitted(info.shareTitle),
    description: fitted(info.description),
    thumb: info.shareImg,
  })
}

export async function shareGoodsMiniProgram(goods: RouteGoods, isHosted = false) {
  const failure = '获取分享信息失败'
  const info = await shareInfoIfOnSale(goods, failure)
  if (!info) return
  if (!info.commodityId) return toastShow(failure)
  const path = pagePath('goodsDetail', { goodsId: info.commodityId })
  if (isHosted) return openInOwnMiniProgram(path)
  const height = ServerConfig.commonConfig.shopPostMiniProgramConfig?.shareImgSize
  await shareCard({
    title: info.shareTitle,
    description: info.description,
    thumb: info.shareImgRaw && getListPictureUrl(info.shareImgRaw, height || CARD_PICTURE_HEIGHT),
    path,
  })
}

const PUBLISH_FIRST = {
  postCard: { refusal: { alert: MAY_NOT_PUBLISH }, message: '' },
  poster: {
    refusal: { toast: '发布商品云相册后才能分享~，您没有编辑商品权限无法发布，请联系管理员' },
    message: '发布商品云相册后才能分享~',
  },
  albumCard: { refusal: { alert: MAY_NOT_PUBLISH }, message: '发布后才能分享相册~' },
}

/** Sends the user to the goods editor, where goods are published. */
export async function publishFirst(goods: RouteGoods, route: keyof typeof PUBLISH_FIRST) {
  const { refusal, message } = PUBLISH_FIRST[route]
  if (!checkRight('goodsManEdit', refusal)) return
  const withTip = route === 'postCard'
  if (goods.publishInPlace) await goods.publishInPlace(withTip)
  else await go('eventmenu.goodEdit', { id: goods.goodsId, fromShare: true, withTip })
  if (message) toastShow(message)
}

/** The whole album's card, once these goods are in the album. */
export async function shareShopPostMiniProgram(goods: RouteGoods) {
  if (!(await isPublished(goods.goodsId))) return publishFirst(goods, 'albumCard')
  await shareAlbumCard(ALBUM_TEXT)
}

/** Makes an album route one that needs a picture. */
export const withPictures = (pictures: string[], route: () => unknown) => () =>
  pictures.length > 0 ? route() : toastShow('暂无图片,无法分享')
