/*
 * Builds the menu entry for the cloud album, which opens a choice between publishing this order's
 * goods and going to the micro-shop's album.
 */
import { publishGoods } from '@/domain/goods/publishing/publish'
import { checkRight, go } from '@/foundation/platform'
import { type MenuItem, showActions } from '@/foundation/widgets'
import type { OrderGood } from '../types'

/** Shows the order's goods in the cloud album, or leads to the micro-shop's own. */
export function albumItem(lines: () => readonly OrderGood[]): MenuItem {
  // `lines` is called only at the tap, so the goods published are those the order has then.
  // Without the right to edit goods, nothing is published.
  async function batchEnableShopPost() {
    if (!checkRight('goodsManEdit')) return
    await publishGoods(lines(), {
      success: '发布成功，赶紧分享相册给客户、下游吧，提升商品曝光~',
    })
  }

  return {
    text: '发布到云相册',
    icon: 'photo-o',
    run: () =>
      showActions([
        { text: '一键发布本单商品', run: batchEnableShopPost },
        { text: '微商城相册', run: () => go('eventmenu.brdShopPhotoAlbum') },
      ]),
  }
}
