/*
 * Talks to the back end about goods and their pictures: a search by photo, a paged list of goods
 * with pictures, and the calls that check, upload and refresh pictures by goods number. Both lists
 * of goods pass through toPictureGoods, which fills the gaps in what was sent, so that screens get
 * one shape. The calls for goods numbers send the bare array as their body.
 */
import { offeredName, salePriceOf } from '@/domain/goods/rules/offeredGoods'
import { parseSkuProperty, specText } from '@/domain/goods/rules/skuName'
import { spuNameOf } from '@/domain/lines/rules/specTree'
import { AppContext } from '@/foundation/core/appContext'
import {
  accepted,
  diraServices,
  type Envelope,
  type OptionListPage,
  pageOf,
  StatusCode,
  unlessFailed,
  unlessRefused,
} from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { joinFacts } from '@/foundation/core/text/texts'
import type { ListPage } from '@/foundation/widgets'
import type { ImageGoodsQuery, PictureGoods, SearchResult } from './pictureTypes'

type SentGoods = PictureGoods & { name: string; skuProperty: string }

const PATH = '/admin/inner/goods/searchimage'

/**
 * Keeps a missing price missing. Number(null) is 0, so without the test an unpriced item would
 * seem to cost nothing.
 */
const priceOf = (sent?: number | null) => (sent == null ? undefined : Number(sent))

/**
 * Texts and lists fall back to empty values, while ids and prices stay undefined, so a reader can
 * tell "not sent" from a real 0. A spuName that is empty or missing is made from the offered name
 * and the SKU property.
 */
function toPictureGoods(sent: Sent<SentGoods>): PictureGoods {
  const name = offeredName(sent)
  const skuProperty = sent.skuProperty ?? undefined
  return {
    goodId: sent.goodId ?? undefined,
    goodsSn: sent.goodsSn ?? '',
    unitId: sent.unitId ?? undefined,
    spuName: sent.spuName || spuNameOf({ name, skuProperty }),
    specs: joinFacts(specText(parseSkuProperty(skuProperty)), sent.specs),
    imagine: sent.imagine ?? '',
    categoryIds: sent.categoryIds ?? [],
    batchEnable: Number(sent.batchEnable) === 1 ? 1 : 0,
    tradePrice: salePriceOf(sent),
    skuMinTradePrice: priceOf(sent.skuMinTradePrice),
    skuMaxTradePrice: priceOf(sent.skuMaxTradePrice),
    searchImageStatus: sent.searchImageStatus ?? undefined,
  }
}

/** `region` is the part of the picture that matters, as "x1,x2,y1,y2". */
export async function searchGoodsByImage(imgUrl: string, region: string): Promise<SearchResult> {
  const path = `${PATH}/searchGoodsByImage.ac`
  const reply = await diraServices.postEncode<Envelope<SentGoods[]>>(path, { imgUrl, region })
  return { goodsList: (accepted(reply) ?? []).map(toPictureGoods), content: reply.content ?? '' }
}

/** One page of the goods that have pictures. */
export async function getImageGoods(
  { bland, categoryId, searchImageStatus, ...query }: ImageGoodsQuery,
  page: number,
  pageSize: number,
): Promise<ListPage<PictureGoods>> {
  type Reply = OptionListPage<SentGoods>
  // The status is compared with '' and not tested for truth, because 0 is a real choice: 0 is sent
  // as a filter, and '' leaves the field out.
  const reply = await diraServices.postEncode<Reply>('/admin/inner/goods/es/searchGoods.ac', {
    ...query,
    page,
    pageSize,
    storehouseId: -1,
    isOnlyShowImageGoods: 1,
    categoryIdsStr: categoryId ?? '',
    blandId: bland?.id ?? '',
    ...(searchImageStatus !== '' && { searchImageStatus }),
    dimensions: AppContext.industryConfig.showGoodsSn ? 'number,name,code' : 'name,code',
  })
  return pageOf(unlessRefused(reply), toPictureGoods)
}

/** Has the index look at these goods again. It answers why it would not, if it says so. */
export async function refreshEsByGoodsSns(goodsSns: string[]): Promise<string | undefined> {
  const path = `${PATH}/refreshEsByGoodsSns.ac`
  const reply = await unlessFailed(
    diraServices.post<Envelope>(path, goodsSns, { ignoreError: true }),
  )
  // Only a reply with the failure status and a content gives a reason. No reply at all counts as
  // nothing to tell, so undefined does not prove that the refresh was done.
  return reply?.statusCode === StatusCode.failure ? (reply.content ?? undefined) : undefined
}

/**
 * An accepted reply without data becomes an empty list, which callers read as "no goods lack a
 * picture".
 */
async function sendGoodsSns(action: string, goodsSns: string[]): Promise<string[]> {
  const reply = await diraServices.post<Envelope<{ goodsSn: string }[]>>(
    `${PATH}/${action}`,
    goodsSns,
  )
  return (accepted(reply, '图片上传失败！') ?? []).map(({ goodsSn }) => goodsSn ?? '')
}

/** Both answer the numbers of the goods that have no picture. */
export const checkGoodsImages = (goodsSns: string[]) =>
  sendGoodsSns('checkGoodsImages.ac', goodsSns)
export const uploadGoodsImages = (goodsSns: string[]) =>
  sendGoodsSns('uploadGoodsImages.ac', goodsSns)
