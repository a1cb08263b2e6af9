import { diraServices, type Envelope, StatusCode } from '@/foundation/core/http'

/** The ids of those that are not on sale in the micro-shop. None when that cannot be found out. */
export async function checkGoodsList(goodsSns: string[]): Promise<number[]> {
  if (goodsSns.length === 0) return []
  const path = '/admin/shop/wechat/commodity/checkIsCommodityGoods.ac'
  const reply = await diraServices
    .post<Envelope<number[] | null>>(path, goodsSns)
    .catch(() => undefined)
  return (reply?.statusCode === StatusCode.success && reply.object) || []
}
