import {
  accepted,
  diraServices,
  type Envelope,
  HttpActionConstant,
  ifAccepted,
  listOf,
  RequestError,
  type SaveTicket,
  StatusCode,
} from '@/foundation/core/http'
import { withIds } from '@/foundation/core/http/identified'
import { filled } from '@/foundation/core/http/sent'
import type { ClientItem } from '@/domain/goods/types'
import type { CategoryCount, CategoryPrice, SentShare, ShareInfo, SharedGoods } from './types'
import { handleSelectedGoods, type SentGoods } from '../rules/batchPrices'

const COMMODITY = '/admin/shop/wechat/commodity'

export async function getCommodityCategoryCount(): Promise<CategoryCount[]> {
  const reply = await diraServices.post<Envelope<CategoryCount[]>>(
    `${COMMODITY}/getCommodityCategoryCount.ac`,
  )
  // A reply that says no lists none, as does an empty one.
  return (ifAccepted(reply) ?? []).map((count) => filled<CategoryCount>({}, count))
}

/** The goods with the prices at which the shop sells them, in the order asked for. */
export async function getGoodsList(spuIds: readonly number[]): Promise<SharedGoods[]> {
  const reply = await diraServices.post<Envelope<SentGoods[]>>(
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
  const reply = await diraServices.httpCacheGet.get<ClientItem[]>(path)
  // Prices are asked for by the category's id.
  return withIds(listOf(reply))
}

export async function getClientPrices(
  clientItemId: number,
  goodsSns: readonly string[],
): Promise<CategoryPrice[]> {
  const reply = await diraServices.post<Envelope<CategoryPrice[]>>(
    '/admin/inner/client/item/getClientPriceListJSON.ac',
    { clientItemId, goodsSns },
  )
  return (accepted(reply) ?? []).map((sent) =>
    filled<CategoryPrice>({ goodsSn: '', skuId: 0 }, sent),
  )
}

const BLANK_SHARE = {
  uuid: '',
  shareTitle: '',
  shareImgs: [],
  serviceTags: [],
  shopLogo: '',
  shopName: '',
}

/** Keeps the goods with their prices, where the customers' mini program finds them. */
export async function saveShare(share: SentShare, ticket: SaveTicket): Promise<ShareInfo> {
  const { statusCode, content, object } = await diraServices.post<Envelope<ShareInfo>>(
    `${COMMODITY}/shareCommodityQuotation.ac`,
    share,
    { ticket },
  )
  const reply = { statusCode: object ? statusCode : StatusCode.failure, content, object }
  const sent = accepted(reply, '分享失败')
  // Without it the card would open nothing.
  const commodityQuotationId = sent?.commodityQuotationId
  if (!commodityQuotationId) throw new RequestError('badReply')
  const info = filled<ShareInfo>({ ...BLANK_SHARE, commodityQuotationId }, sent)
  return { ...info, serviceTags: info.serviceTags.filter(Boolean) }
}
