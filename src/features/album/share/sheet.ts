/*
 * Starts sharing from outside the sheets. Goods and posts open the same window, which gets a
 * loader for its content and answers with the chosen way, run here afterwards. The goods list has
 * two shorter routes that skip this window: pictures go to the sorting page, and a link goes to a
 * chosen target once the goods are on sale.
 */
import { getGoodsImgs } from '@/domain/goods/pictureApi'
import type { GoodsSharing } from '@/domain/goods/shareGoods'
import { device } from '@/foundation/core/device'
import { addFuncLog } from '@/foundation/core/log'
import { defineWindow, go, showAlert, showConfirm, whileHere } from '@/foundation/platform'
import { getGoodsShareInfo } from './api'
import { goodsSheet } from './goodsSheet'
import { postSheet } from './postSheet'
import { putOnSale } from './putOnSale'
import {
  LINK_SHARES,
  LINK_TARGETS,
  shareToChosen,
  type LinkTarget,
} from '@/foundation/services/sharing/sheet/targets'
import type { SheetContent } from './types'

const openSheet = defineWindow(() => import('./ShareSheet.vue'))

async function share(title: string, load: () => Promise<SheetContent>): Promise<void> {
  // Closing the sheet without a choice gives no way, so nothing runs.
  await (await openSheet({ title, load }))?.run()
}

export const sharePost = (postId: number) => share('分享动态', () => postSheet(postId))

const LIST_LOGS: Partial<Record<LinkTarget, [id: string, description: string]>> = {
  Timeline: ['Brindle_GoodsShare_Timeline', '商品列表中分享商品到朋友圈'],
  friend: ['Brindle_GoodsShare_Session', '商品列表中分享商品到好友'],
}

export const goodsSharing: GoodsSharing = {
  selectShareGoods: (goods) => share('分享商品', () => goodsSheet(goods)),

  async shareGoodsPic({ id, name, goodsSn, picture: imgUrl }) {
    const sortGoodsImgs = await whileHere(getGoodsImgs(id))
    if (sortGoodsImgs.length === 0) return showAlert('商品云相册为空')
    await go('eventmenu.goodsImgSort', {
      sortGoodsImgs,
      sortGoodsInfo: { id, name, goodsSn, imgUrl },
    })
  },

  async shareGoodsLink(goodsId) {
    const read = () => whileHere(getGoodsShareInfo({ goodsId }))
    let info = await read()
    if (info.isPutOnSale !== 1) {
      const question = '商品尚未上架到Brindle，请先上架再分享'
      if (!(await showConfirm(question, { buttons: ['取消', '上架商品'] }))) return
      if (!(await putOnSale(goodsId))) return
      // The first answer dates from before the listing, so status and link data are read again. If
      // the goods still do not count as on sale, sharing ends without a message.
      info = await read()
      if (info.isPutOnSale !== 1) return
    }
    const { shareLink: url, shareTitle: title, description, shareImg: thumb } = info
    await shareToChosen(LINK_TARGETS, (to) => {
      // Targets other than the moments and friends have no entry and are shared unlogged.
      const logged = LIST_LOGS[to]
      if (logged) addFuncLog(...logged, device.description)
      return LINK_SHARES[to]({ url, title, description, thumb })
    })
  },
}
