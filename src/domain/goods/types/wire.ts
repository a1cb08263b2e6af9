import type { Sent } from '@/foundation/core/http/sent'
import type { Flag, GoodsExtra, GoodsVO, MediaItem, SkuDetail, SpuDetail } from '.'
import type { GoodsListRow } from './list'

export type SentMedia = Sent<MediaItem & { imgUrl: string }>

export interface MediaLists {
  goodsAlbumList?: SentMedia[] | null
  goodsVideoList?: SentMedia[] | null
}

export type SentSku = Sent<Omit<SkuDetail, 'goodsVO' | 'goodsExtraVO'>> & {
  /** Null when there is no such SKU, and `content` then says so. */
  goodsVO?: Sent<GoodsVO> | null
  goodsExtraVO?: Sent<GoodsExtra> | null
  content?: string
}

export interface SentSpu {
  spuQueryVO?: Sent<SpuDetail['spuQueryVO']> | null
  goodsSkuList?: (SentSku & MediaLists)[] | null
  skuQueryDTO?: Sent<{ goodsExtraVOList: GoodsExtra[] }> | null
}

export type SentListRow = Sent<
  Omit<GoodsListRow, 'picture'> & { spuImgUrl: string; imagine: string; postStatus: Flag }
>
