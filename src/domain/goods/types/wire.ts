import type { Flag, GoodsExtra, MediaItem, SkuDetail, SpuDetail } from '.'
import type { GoodsListRow } from './list'

/** A picture's address stands under either name. */
type WireMedia = MediaItem & { imgUrl: string }

export interface MediaLists {
  goodsAlbumList: WireMedia[]
  goodsVideoList: WireMedia[]
}

/** When there is no such SKU, `goodsVO` is null and `content` says so. */
export type SkuReply = SkuDetail & { content: string }

export interface SpuReply {
  spuQueryVO: SpuDetail['spuQueryVO']
  goodsSkuList: (SkuReply & MediaLists)[]
  skuQueryDTO: { goodsExtraVOList: GoodsExtra[] }
}

export type ListedGoods = Omit<GoodsListRow, 'picture'> & {
  spuImgUrl: string
  imagine: string
  postStatus: Flag
}
