import { diraServices, type Envelope, StatusCode } from '@/foundation/core/http'

/** Gives what to tell the user when the cloud says no. */
function refusalOf({ statusCode, content }: Envelope, failed: string): string | undefined {
  if (statusCode === StatusCode.success) return undefined
  return content ? `${failed},${content}` : failed
}

export async function batchEnableShopPost(lines: readonly { goodsSn: string }[]) {
  const reply = await diraServices.post<Envelope>(
    '/admin/inner/shoppost/batchEnableShopPost.ac',
    lines.map(({ goodsSn }) => ({ goodsSn })),
    // The cloud spells it so.
    { params: { from: 'purchasOrder' } },
  )
  return refusalOf(reply, '批量发布相册失败')
}

/** The ids of those that are not on sale in the micro-shop. None when that cannot be found out. */
export async function checkGoodsList(goodsSns: string[]): Promise<number[]> {
  if (goodsSns.length === 0) return []
  const path = '/admin/shop/wechat/commodity/checkIsCommodityGoods.ac'
  const reply = await diraServices
    .post<Envelope<number[] | null>>(path, goodsSns)
    .catch(() => undefined)
  return (reply?.statusCode === StatusCode.success && reply.object) || []
}

export async function commodityPutOnSale(goodsId: number[]) {
  const path = '/admin/shop/wechat/commodity/commodityPutOnSale.ac'
  return refusalOf(await diraServices.post<Envelope>(path, { goodsId }), '上架商品失败')
}

export async function getGoodsImgs(goodsId: number): Promise<string[]> {
  const { rows } = await diraServices.post<{ rows?: { url?: string | null }[] | null }>(
    '/admin/inner/goods/album/goodsImgs.ac',
    undefined,
    { params: { goodsId } },
  )
  return (rows ?? []).flatMap(({ url }) => url || [])
}
