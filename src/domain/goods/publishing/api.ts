import {
  diraServices,
  type Envelope,
  HttpActionConstant,
  ifAccepted,
  pageOf,
  type RowsPage,
  StatusCode,
  unlessFailed,
  unlessRefused,
} from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'

/** Anything that names a SKU: a row of the list, or a line of a document. */
export type Numbered = readonly { goodsSn: string }[]

/** Gives what to tell the user when the cloud says no. */
export function refusalOf(
  { statusCode, content }: Sent<Envelope<unknown>>,
  failed: string,
): string | undefined {
  if (statusCode === StatusCode.success) return undefined
  return content ? `${failed},${content}` : failed
}

const onPosts = <Payload>(action: string, goods: Numbered, params?: { from?: string }) =>
  diraServices.post<Envelope<Payload>>(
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
  diraServices.post<Envelope<{ flashSaleGoodsSnList: string[] }>>(
    '/admin/shop/wechat/commodity/commodityPutOffSale.ac',
    { goodsId },
  )

/** The micro-shop's goods item that a catalogue goods belongs to; nothing when it was never there. */
export async function getLinkedCommodity(goodsSn: string) {
  type Found = { commodityVO: { id: number; spuId: number; name: string } }
  const reply = await unlessFailed(
    diraServices.postEncode<Envelope<Found>>(
      '/admin/shop/wechat/commodity/getCommodityInfo.ac',
      undefined,
      { params: { goodsSn }, ignoreError: true },
    ),
  )
  return ifAccepted(reply)?.commodityVO ?? undefined
}

/** Whether new goods of the micro-shop are delivered by weight. When it is not known, they are not. */
export async function isWeightDeliveryTemp(): Promise<boolean> {
  type Row = { deliveryFeeTempletVO: { isDefault: number; templateType: number } }
  const reply = await unlessFailed(
    diraServices.httpCacheGet
      .get<RowsPage<Row>>(HttpActionConstant.BRDGOODSDELIVERYFEELIST, { ignoreError: true })
      .then(unlessRefused),
  )
  const usual = pageOf(reply).rows.find((row) => row.deliveryFeeTempletVO?.isDefault === 1)
  return usual?.deliveryFeeTempletVO?.templateType === 2
}
