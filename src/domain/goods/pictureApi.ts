/*
 * Fetches picture addresses from the album, for one goods or a whole item, through one shared
 * request.
 */
import { diraServices } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'

async function getPictureUrls(action: string, params: object): Promise<string[]> {
  const path = `/admin/inner/goods/album/${action}.ac`
  type Reply = Sent<{ rows: { url: string }[] }>
  const { rows } = await diraServices.post<Reply>(path, undefined, { params })
  // A missing list gives an empty array, and rows with an empty or missing `url` are dropped.
  return (rows ?? []).flatMap(({ url }) => url || [])
}

export const getGoodsImgs = (goodsId: number) => getPictureUrls('goodsImgs', { goodsId })

/** Those of a goods item with specs. */
export const getSpuImgs = (spuId: number) => getPictureUrls('spuImgs', { spuId })
