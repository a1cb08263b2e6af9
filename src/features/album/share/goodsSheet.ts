/*
 * Builds the share sheet of one goods item: `goodsSheet` reads everything once, then three
 * builders turn the result into groups of ways for links, pictures and the album. Building a group
 * only makes closures; requests, navigation and sharing start when a way is run. The closures
 * share the data read at the start, though several of them ask the back end again for the sale or
 * publishing state.
 */
import { gotoWatermarkSetting } from '@/domain/company/watermarkSettings'
import { hasBatchShareAuthority } from '@/domain/goods/batchShare'
import { getSkuDetail } from '@/domain/goods/api/goods'
import type { GoodsToShare } from '@/domain/goods/shareGoods'
import { getUserAccResource } from '@/foundation/core/appContext'
import { device } from '@/foundation/core/device'
import { unlessFailed } from '@/foundation/core/http'
import { setLog } from '@/foundation/core/log'
import { joinFacts } from '@/foundation/core/text/texts'
import { currentState, go, showAlert, whileHere } from '@/foundation/platform'
import { checkPermission } from '@/foundation/services'
import { copyByClipBoard } from '@/foundation/services/copyByClipBoard'
import { getCompressPicture, getListPictureUrl } from '@/foundation/services/pictures/addresses'
import { getBrdMiniProgramState } from '@/foundation/services/sharing/miniPrograms'
import { pagePath } from '@/foundation/services/sharing/pagePaths'
import { getAlbumSummary, getGoodsPostInfo, getShareMedia } from './api'
import { shareCard } from './cards'
import {
  isOnSale,
  isPublished,
  NO_PICTURES,
  publishFirst,
  shareGoodsBdlLink,
  shareGoodsMiniProgram,
  shareShopPostMiniProgram,
  withPictures,
} from './goodsRoutes'
import { relationGoodsOf } from './rules'
import {
  LINK_TARGETS,
  PICTURE_TARGETS,
  sendPictures,
  type PictureTarget,
} from '@/foundation/services/sharing/sheet/targets'
import { waysTo, type WayGroup } from '@/foundation/services/sharing/sheet/ways'
import type { SheetContent } from './types'

const LOGGED: Record<string, [key: string, label: string] | undefined> = {
  card: ['miniprogram', '小程序'],
  friend: ['wechatfrineds', '微信好友'],
  Timeline: ['pyq', '朋友圈'],
}

/**
 * Targets missing from `LOGGED` give an undefined key and are not logged. For 'Timeline' the event
 * is 'goods-share-onlinegoodslink-click-pyq-share'.
 */
function logLink(way: string): void {
  const [key, label] = LOGGED[way] ?? []
  if (!key) return
  const event = `goods-share-onlinegoodslink-click-${key}-share`
  setLog(currentState(), event, `商品分享-线上Brindle商品链接-点击${label}分享`)
}

/**
 * The first request must come first, since its `spuId` and `goodsSn` feed the later ones, which
 * then run side by side. The description is put on the clipboard as soon as it is known, without
 * waiting for the copy. The media request is wrapped so that its failure leaves the sheet usable;
 * a rejection of one of the other two ends the whole read.
 */
async function readSharedGoods(request: GoodsToShare) {
  const { goodsId, skuEnable } = request
  const { goodsVO, goodsExtraVO } = await getSkuDetail(goodsId)
  void copyByClipBoard(goodsExtraVO.postContent, '商品简介')
  const { spuId, goodsSn } = goodsVO
  const [media, isHosted, summary] = await Promise.all([
    unlessFailed(getShareMedia(skuEnable ? { spuId } : { goodsId })),
    getBrdMiniProgramState(),
    getAlbumSummary(goodsSn),
  ])
  // A SKU is shown under the name of its goods item, not its own.
  const record = { ...goodsVO, name: skuEnable ? goodsVO.originalName : goodsVO.name }
  // Goods with specs may have main pictures only, which are then what each SKU shows.
  const shown = [media?.skuPictures, media?.pictures, [goodsVO]].find((list) => list?.length) ?? []
  // Goods without a main picture reach this as one entry with an empty address. Dropping it makes
  // `pictures.length === 0` a reliable test for the ways below.
  const pictures = shown.map(({ imgUrl }) => imgUrl).filter(Boolean)
  const { postStatus, postContent } = goodsExtraVO
  return { ...request, spuId, record, media, pictures, isHosted, summary, postStatus, postContent }
}

type SharedGoods = Awaited<ReturnType<typeof readSharedGoods>>

function pictureWays(goods: SharedGoods): WayGroup {
  const { pictures, record, postContent } = goods

  // Checks go from cheap to costly: pictures first, then the permission, and only then are files
  // prepared and sent. Just the moments get the text along; an empty one becomes undefined. For
  // other targets the user has it on the clipboard.
  async function shareImgsFun(to: PictureTarget) {
    if (pictures.length === 0) return showAlert(NO_PICTURES)
    if (!(await checkPermission('SOCIAL_SHARING_SHARE_WITH_OPTIONS'))) return
    const files = pictures.map((url) => getCompressPicture(url, 'download', { goods: record }))
    const message = (to === 'Timeline' && postContent) || undefined
    await sendPictures(files, to, message, '正在下载图片，请稍后...')
  }

  async function openPosters() {
    if (pictures.length === 0) return showAlert(NO_PICTURES)
    const { id, name, goodsSn, imgUrl } = record
    // The sale state is asked before the navigation starts, as the argument has to be complete.
    // Goods not on sale make the flag true.
    await go('eventmenu.goodsImgSort', {
      sortGoodsImgs: pictures,
      sortGoodsInfo: { id, name, goodsSn, imgUrl, remark: postContent },
      showGoodsShareShelvesPop: !(await isOnSale(goods)),
      onListed: goods.onListed,
    })
  }

  // iOS hands only one picture on to the moments.
  const mayPost = device.platform !== 'ios' || pictures.length === 1
  // With three pictures on iOS the moments are left out of the sheet; with one picture, or on
  // another platform, they stay.
  const targets = PICTURE_TARGETS.filter((to) => to !== 'Timeline' || mayPost)
  return {
    title: '图片',
    note: pictures.length > 0 ? `共${pictures.length}张` : '暂无图片',
    aside: { text: '水印设置', run: gotoWatermarkSetting },
    ways: [{ text: '二维码海报', icon: 'qr', run: openPosters }, ...waysTo(targets, shareImgsFun)],
  }
}

/** The goods at prices for this one occasion. More can be added there. */
function gotoWechatSelfOrder({ record, spuId }: SharedGoods) {
  setLog(currentState(), 'goods-share-click-batch-push', '商品分享-点击批量推款')
  if (!hasBatchShareAuthority()) return
  return go('eventmenu.modifyPriceSharing', {
    isSelectedGoodsList: [{ ...record, spuId }],
    sourcePage: 'goodsShare',
  })
}

function linkWays(goods: SharedGoods): WayGroup {
  function shareAsCard() {
    logLink('card')
    // Only the hosted route insists on a picture. Otherwise a card goes out even without a
    // thumbnail.
    const lacksPictures = goods.isHosted && goods.pictures.length === 0
    return lacksPictures ? showAlert(NO_PICTURES) : shareGoodsMiniProgram(goods, goods.isHosted)
  }
  return {
    title: '商品链接',
    note: '客户可查看商品并在线订货',
    ways: [
      { text: '小程序', icon: 'miniprogram-o', run: shareAsCard },
      ...waysTo(LINK_TARGETS, (to) => {
        logLink(to)
        return shareGoodsBdlLink(goods, to)
      }),
      { text: '批量推款', icon: 'balance-list-o', run: () => gotoWechatSelfOrder(goods) },
    ],
  }
}

/**
 * Album ways that need a picture go through `way`, which answers with a toast when there is none.
 * Publishing a post does not, so it can be started without pictures.
 */
function albumWays(goods: SharedGoods): WayGroup {
  const { goodsId, pictures, record, media, summary, skuEnable } = goods

  async function openGoodsPoster() {
    // This asks the back end afresh, so goods published since the sheet was read can go on to the
    // poster.
    if (!(await isPublished(goodsId))) return publishFirst(goods, 'poster')
    const selectShareGoods = { name: record.name, imgUrl: record.imgUrl || pictures[0] }
    await go('eventmenu.brdPhotoAlbumShare', { type: 'good', selectShareGoods })
  }

  // Uses the publishing state read with the sheet, then takes the first route that fits:
  // unpublished goods are sent to publishing, and a hosted mini program gets the poster instead of
  // a card. When no post is found, the caller's own publisher is preferred to the goods editor.
  async function shareGoodsPostMiniProgram() {
    if (goods.postStatus !== 1) return publishFirst(goods, 'postCard')
    if (goods.isHosted) return openGoodsPoster()
    const post = await whileHere(getGoodsPostInfo(record.goodsSn))
    if (!post && goods.publishInPlace) return goods.publishInPlace(false)
    if (!post) return go('eventmenu.goodEdit', { id: goodsId })
    await shareCard({
      title: post.title,
      thumb: post.imgUrl ? getListPictureUrl(post.imgUrl) : undefined,
      path: pagePath('goodsPost', { goodsPostId: post.id }),
    })
  }

  function goToNewAblumRelese() {
    const { pictures: own = [], skuPictures = [], video } = media ?? {}
    // A SKU without pictures shows its goods item's, of which only the address is known here.
    const isBare = own.length + skuPictures.length === 0
    // The editor takes picture objects, so bare addresses are wrapped: ['a'] becomes [{ imgUrl:
    // 'a' }].
    const imgsList = isBare ? pictures.map((imgUrl) => ({ imgUrl })) : own
    // Undefined and an empty list differ: `relationGoodsOf` sets `skuEnable` for an empty list
    // too, but not for undefined.
    const skus = skuEnable ? skuPictures : undefined
    return go('eventmenu.brdShopPhotoAlbumGalleryEditDynamic', {
      skuEnable,
      imgsList,
      videoList: video,
      skuGoodsImg: skuPictures,
      imgsSpList: skuEnable ? imgsList : [],
      relationGoodsList: relationGoodsOf(record, imgsList[0]?.imgUrl, skus),
      fromType: 'fromGoodsChoose',
      onSaved: goods.onListed,
    })
  }

  const way = (text: string, icon: string, route: () => unknown) => ({
    text,
    icon,
    run: withPictures(pictures, route),
  })
  const { postCount, postViewCount } = summary ?? {}
  // Without posts the note falls back to the publishing state. A view count of 0 is still shown,
  // as only undefined leaves it out: 3 posts and 0 views give both facts.
  const counts =
    postCount &&
    joinFacts(`${postCount}条动态`, postViewCount !== undefined && `浏览${postViewCount}次`)
  return {
    title: '云相册',
    note: counts || (goods.postStatus === 1 ? '已发布' : '未发布'),
    ways: [
      way('动态卡片', 'miniprogram-o', shareGoodsPostMiniProgram),
      way('动态海报', 'photo-o', openGoodsPoster),
      way('相册卡片', 'apps-o', () => shareShopPostMiniProgram(goods)),
      way('相册海报', 'qr', () => go('eventmenu.brdPhotoAlbumShare')),
      getUserAccResource('goodsManEdit') && {
        text: '发布动态',
        icon: 'edit',
        run: goToNewAblumRelese,
      },
    ],
  }
}

export async function goodsSheet(request: GoodsToShare): Promise<SheetContent> {
  const goods = await readSharedGoods(request)
  return {
    name: goods.record.name,
    picture: goods.record.imgUrl,
    groups: [linkWays(goods), pictureWays(goods), albumWays(goods)],
  }
}
