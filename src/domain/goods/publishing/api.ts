import { diraServices, type Envelope, StatusCode } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'

/** Anything that names a SKU: a row of the list, or a line of a document. */
export type Numbered = readonly { goodsSn: string }[]

/** Gives what to tell the user when the cloud says no. */
export function refusalOf(
  { statusCode, content }: Envelope<unknown>,
  failed: string,
): string | undefined {
  if (statusCode === StatusCode.success) return undefined
  return content ? `${failed},${content}` : failed
}

const onPosts = <Payload>(action: string, goods: Numbered, params?: { from?: string }) =>
  diraServices.post<Envelope<Sent<Payload> | null>>(
    `/admin/inner/shoppost/${action}.ac`,
    goods.map(({ goodsSn }) => ({ goodsSn })),
    { params },
  )

export const batchEnableShopPost = (goods: Numbered, from?: string) =>
  onPosts('batchEnableShopPost', goods, { from })

export const batchRefreshPost = (goods: Numbered) =>
  onPosts<{ nofindGoodsSn: string[] }>('batchRefreshPost', goods)

export const batchDisableShopPost = (goods: Numbered) => onPosts('batchDisableShopPost', goods)

export const refreshPost = (goodsSn: string) =>
  diraServices.post<Envelope>('/admin/inner/shoppost/refreshPost.ac', { postGoodsVO: { goodsSn } })

export const commodityPutOnSale = (goodsId: number[]) =>
  diraServices.post<Envelope>('/admin/shop/wechat/commodity/commodityPutOnSale.ac', { goodsId })

export const commodityPutOffSale = (goodsId: number[]) =>
  diraServices.post<Envelope<Sent<{ flashSaleGoodsSnList: string[] }> | null>>(
    '/admin/shop/wechat/commodity/commodityPutOffSale.ac',
    { goodsId },
  )
