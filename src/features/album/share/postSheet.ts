/*
 * Builds the share sheet of one album post from the post and the mini program state, read
 * together. Its ways share the pictures, the cover and the first related goods, all worked out
 * once before the groups are made. Most ways copy or log first and then share, save or navigate.
 * Ways that concern goods are left out when the post has none.
 */
import { gotoWatermarkSetting } from '@/domain/company/watermarkSettings'
import { device } from '@/foundation/core/device'
import { setAliLog } from '@/foundation/core/log'
import { umengOnEventWithLabel } from '@/foundation/core/log/analytics'
import { go, showAlert, showConfirm, whileHere } from '@/foundation/platform'
import { saveImageToAlbum } from '@/foundation/services'
import { copyByClipBoard } from '@/foundation/services/copyByClipBoard'
import {
  getBrdMiniProgramState,
  getMiniProgramCover,
} from '@/foundation/services/sharing/miniPrograms'
import { pagePath } from '@/foundation/services/sharing/pagePaths'
import { openWechat } from '@/foundation/services/sharing/wechat'
import { saveVideoToAlbum } from '@/foundation/services/video/saveVideo'
import { getOneShopPost } from '../api'
import { openInOwnMiniProgram, shareCard } from './cards'
import {
  isOnSale,
  NO_PICTURES,
  shareGoodsBdlLink,
  shareGoodsMiniProgram,
  shareShopPostMiniProgram,
  withPictures,
} from './goodsRoutes'
import {
  LINK_TARGETS,
  sendPictures,
  type PictureTarget,
} from '@/foundation/services/sharing/sheet/targets'
import { waysTo } from '@/foundation/services/sharing/sheet/ways'
import type { SheetContent } from './types'

const PICTURE_STEPS: Partial<Record<PictureTarget, string>> = {
  friend: 'share_ablum_imgs_toFriends',
  Timeline: 'share_ablum_imgs_toMonment',
}

/** What iOS cannot hand to WeChat is saved, and the user posts it there herself. */
async function openWechatOnceSaved(saving: Promise<boolean>) {
  // The dialog says the pictures or the video are in the phone's album, so it must not appear
  // unless saving succeeded.
  if (!(await saving)) return
  const text = '已保存到手机相册，文字已复制。请打开微信，从相册中选择发送。'
  if (await showConfirm(text, { buttons: ['取消', '打开微信'] })) await openWechat()
}

export async function postSheet(goodsPostId: number): Promise<SheetContent> {
  const [post, isHosted] = await Promise.all([
    getOneShopPost(goodsPostId),
    getBrdMiniProgramState(),
  ])
  const { content } = post.postVO
  const pictures = post.postAlbumVOList.map(({ imgUrl }) => imgUrl).filter(Boolean)
  const [video] = post.shopPostVideoVOList
  // The main image of the sheet and its cards: the first picture, else the title image of the
  // first video. It stays undefined for a post with neither.
  const cover = pictures[0] ?? video?.titleImgUrl
  // The routes of goods take the post's first; a post about none offers none of them.
  const first = post.postGoodsVOList.find(({ goodsId }) => goodsId)
  // Only the id is handed on. Without `skuEnable` and `spuId`, `isOnSale` goes by the status of
  // these goods, and without `publishInPlace` publishing leads to the goods editor.
  const goods = first?.goodsId ? { goodsId: first.goodsId } : undefined
  const copyContent = () => void copyByClipBoard(content, '商品动态介绍')

  // Picks between sending and saving. A post without pictures gets through only on iOS, with a
  // video and a target other than 'qq'; its video is then saved. Several pictures for the iOS
  // moments are saved too. The rest is sent directly.
  async function shareGoodsImgs(to: PictureTarget) {
    const isIos = device.platform === 'ios'
    if (pictures.length === 0) {
      if (!isIos || !video || to === 'qq') return showAlert(NO_PICTURES)
      copyContent()
      return openWechatOnceSaved(saveVideoToAlbum(video.videoUrl))
    }
    // Must come before the saving route, whose dialog tells the user that the text has been
    // copied.
    copyContent()
    // 'friend' with 3 pictures logs 'share_ablum_imgs_toFriends,length=3'. 'qq' has no entry and
    // logs nothing.
    if (PICTURE_STEPS[to]) setAliLog('Click', `${PICTURE_STEPS[to]},length=${pictures.length}`)
    if (isIos && to === 'Timeline' && pictures.length > 1) {
      return openWechatOnceSaved(saveImageToAlbum(pictures))
    }
    const message = to === 'Timeline' ? content : undefined
    if (await sendPictures(pictures, to, message, '正在初始化高清图片，请稍等...')) {
      umengOnEventWithLabel('success_share_ablum_news', '成功分享动态（微信好友、群、朋友圈）')
    }
  }

  async function openPictures(forPosters: boolean) {
    if (pictures.length === 0) return showAlert(NO_PICTURES)
    copyContent()
    // A post without goods leaves this undefined, and spreading it below adds nothing, so only the
    // remark is passed.
    const about = first && { id: first.goodsId, name: first.goodsName, goodsSn: first.goodsSn }
    // The offer to list goods matters for posters only. The order of the conditions spares plain
    // picture editing the request for the sale state.
    await go('eventmenu.goodsImgSort', {
      sortGoodsImgs: pictures,
      sortGoodsInfo: { ...about, remark: content },
      showGoodsShareShelvesPop: forPosters && !!goods && !(await isOnSale(goods)),
    })
  }

  async function shareGoodsPostMiniProgram() {
    setAliLog('Click', 'share_ablum_post_miniProgram')
    copyContent()
    const path = pagePath('goodsPost', { goodsPostId })
    if (isHosted) return openInOwnMiniProgram(path)
    // An empty string and undefined mean different things here: a post without a cover shares its
    // card with no thumbnail, while an undefined result for an existing cover stops the share.
    const thumb = cover ? await whileHere(getMiniProgramCover(cover)) : ''
    if (thumb !== undefined) await shareCard({ title: content, thumb, path })
  }

  // Returns the function to run rather than running it. With 'good' the poster page receives the
  // post's text and cover; without a type it receives no parameters. The click is logged even when
  // missing pictures then stop the route.
  const openPoster = (type?: 'good') => () => {
    setAliLog('Click', 'share_ablum_post_PhotoAlbum')
    const params = type && { type, selectShareGoods: { name: content, imgUrl: cover } }
    return withPictures(pictures, () => go('eventmenu.brdPhotoAlbumShare', params))()
  }

  return {
    name: content || '相册动态',
    picture: cover,
    groups: [
      {
        title: '图片',
        note: pictures.length > 0 ? `共${pictures.length}张` : '暂无图片',
        aside: { text: '水印设置', run: gotoWatermarkSetting },
        ways: [
          ...waysTo(['friend', 'Timeline', 'qq'], shareGoodsImgs),
          { text: '多图编辑', icon: 'edit', run: () => openPictures(false) },
          goods && { text: '二维码海报', icon: 'qr', run: () => openPictures(true) },
        ],
      },
      {
        title: '云相册',
        ways: [
          { text: '动态卡片', icon: 'miniprogram-o', run: shareGoodsPostMiniProgram },
          { text: '动态海报', icon: 'photo-o', run: openPoster('good') },
          goods && {
            text: '相册卡片',
            icon: 'apps-o',
            run: withPictures(pictures, () => shareShopPostMiniProgram(goods)),
          },
          { text: '相册海报', icon: 'qr', run: openPoster() },
        ],
      },
      goods && {
        title: '商品链接',
        note: first?.goodsName,
        ways: [
          {
            text: '小程序',
            icon: 'miniprogram-o',
            // A hosted mini program leads to the poster pictures here instead of a card.
            run: () => (isHosted ? openPictures(true) : shareGoodsMiniProgram(goods)),
          },
          ...waysTo(LINK_TARGETS, (to) => shareGoodsBdlLink(goods, to, true)),
        ],
      },
    ],
  }
}
