import {
  accepted,
  diraServices,
  type Envelope,
  HttpActionConstant,
  type SaveTicket,
  StatusCode,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import type { ClientItem } from '@/domain/goods/types'
import type { CategoryCount, CategoryPrice, SentShare, ShareInfo, SharedGoods } from './types'
import { handleSelectedGoods, type SentGoods } from '../rules/batchPrices'

const COMMODITY = '/admin/shop/wechat/commodity'

export async function getCommodityCategoryCount(): Promise<CategoryCount[]> {
  const reply = await diraServices.post<Envelope<CategoryCount[] | null>>(
    `${COMMODITY}/getCommodityCategoryCount.ac`,
  )
  // A reply that says no lists none, as does an empty one.
  return (reply.statusCode === StatusCode.success && reply.object) || []
}

/** The goods with the prices at which the shop sells them, in the order asked for. */
export async function getGoodsList(spuIds: readonly number[]): Promise<SharedGoods[]> {
  const reply = await diraServices.post<Envelope<Sent<SentGoods>[] | null>>(
    `${COMMODITY}/getCommodityListForShare.ac`,
    { spuIds },
  )
  const goods = (accepted(reply) ?? []).map(handleSelectedGoods)
  const found = new Map(goods.map((each) => [each.spuId, each]))
  return spuIds.flatMap((spuId) => found.get(spuId) ?? [])
}

/** The client categories that have prices of their own. */
export async function getPricedClientItems(): Promise<Pick<ClientItem, 'id' | 'name'>[]> {
  const path = `${HttpActionConstant.ALLCLIENTITEMS}?priceEnable=1`
  const reply = await diraServices.httpCacheGet.get<Sent<ClientItem>[] | null>(path)
  return unlessRefused(reply ?? []).map((sent) => filled({ id: 0, name: '' }, sent))
}

export async function getClientPrices(
  clientItemId: number,
  goodsSns: readonly string[],
): Promise<CategoryPrice[]> {
  const reply = await diraServices.post<Envelope<Sent<CategoryPrice>[] | null>>(
    '/admin/inner/client/item/getClientPriceListJSON.ac',
    { clientItemId, goodsSns },
  )
  return (accepted(reply) ?? []).map((sent) =>
    filled<CategoryPrice>({ goodsSn: '', skuId: 0, price: null }, sent),
  )
}

const BLANK_SHARE: ShareInfo = {
  ...{ commodityQuotationId: '', uuid: '', shareTitle: '', shareImgs: [] },
  ...{ serviceTags: [], shopLogo: '', shopName: '' },
}

/** Keeps the goods with their prices, where the customers' mini program finds them. */
export async function saveShare(share: SentShare, ticket: SaveTicket): Promise<ShareInfo> {
  const { statusCode, content, object } = await diraServices.post<Envelope<Sent<ShareInfo> | null>>(
    `${COMMODITY}/shareCommodityQuotation.ac`,
    share,
    { ticket },
  )
  const reply = { statusCode: object ? statusCode : StatusCode.failure, content, object }
  const info = filled(BLANK_SHARE, accepted(reply, '分享失败'))
  return { ...info, serviceTags: info.serviceTags.filter(Boolean) }
}
