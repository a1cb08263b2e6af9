import { offered } from '@/foundation/platform'
import type { GoodsListRow } from './types/list'

export interface GoodsToShare {
  /** One of its SKUs. The sheet reads all else from the back end. */
  goodsId: number
  /** The whole goods item with its specs is meant, not this SKU alone. */
  skuEnable?: boolean
  /**
   * From the goods editor, for a share that needs the goods published first: it turns its album and
   * shop switches on, and no second editor opens. With `withTip` its album tip may show.
   */
  publishInPlace?(withTip: boolean): unknown
  /** The sheet has put the goods on sale in the micro-shop. Goods are marked stale already. */
  onListed?(): unknown
}

/** The ways to share a goods item, which the album brings. Each ends when its share has. */
export interface GoodsSharing {
  selectShareGoods(goods: GoodsToShare): Promise<void>
  /** Its pictures, to order, to make posters of and to send. */
  shareGoodsPic(goods: GoodsListRow): Promise<void>
  /** The link to its page in the micro-shop. */
  shareGoodsLink(goodsId: number): Promise<void>
}

export const goodsSharing = async () => offered('goodsSharing')[0]?.()

/** Opens the share sheet. */
export const shareGoods = async (goods: GoodsToShare) =>
  (await goodsSharing())?.selectShareGoods(goods)
