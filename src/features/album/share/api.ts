/*
 * Talks to the server for the album's share features: media, share texts, discounts, shop items,
 * mini program codes and poster templates. Replies are brought to a full shape with `filled` or
 * defaults, so callers need not check for absent lists. Requests fall into two kinds: those a
 * share depends on go through `accepted` or are read directly, while extras go through `ifGiven`
 * and come back as nothing when refused or failed. Company and user come from `AppContext` at the
 * time of each call.
 */
import { AppContext } from '@/foundation/core/appContext'
import { getDmsDocument } from '@/foundation/core/commonDataInterface'
import {
  accepted,
  diraServices,
  type Envelope,
  givenFields,
  ifAccepted,
  StatusCode,
  unlessFailed,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { isDevelopment, isEX, ServerConfig } from '@/foundation/core/serverConfig'
import { sentPicture } from '@/foundation/services/pictures/addresses'
import type { PosterTemplate } from '@/foundation/services/posters/shopPosters'
import { getBrdMiniProgramState } from '@/foundation/services/sharing/miniPrograms'
import type { HandedVideo, PostPicture } from '../types'
import type { AlbumSummary, Discounts, ShareInfo, ShopItem, SkuPicture } from './types'

const COMMODITY = '/admin/shop/wechat/commodity'
const QUIET = { ignoreError: true }

/**
 * A function and not a constant, because the company may be set or changed after this module is
 * loaded.
 */
const cid = () => AppContext.mainCompany?.id
const salerId = () => AppContext.mainUserConfig?.userId
/**
 * Names the current user in a header, on top of the quiet option.
 */
const creditedToUser = () => ({ ...QUIET, headers: { accSalerIdKey: String(salerId()) } })

/** For what a share can do without. */
const ifGiven = async <Payload>(request: Promise<Envelope<Payload>>) =>
  ifAccepted(await unlessFailed(request))

export async function getShareMedia(owner: { goodsId: number } | { spuId: number }) {
  // The key that `owner` carries picks the action and is also the query parameter sent, so the two
  // cannot disagree.
  const action = 'spuId' in owner ? 'goodsMediasBySpu' : 'goodsMedias'
  const reply = await diraServices.post<{
    goodsAlbumList: (PostPicture & { url: string })[]
    goodsVideoList: HandedVideo[]
    albumSpuVOList: SkuPicture[]
  }>(`/admin/inner/goods/${action}.ac`, undefined, { params: owner })
  // A share takes one video, so the rest are dropped.
  const [video] = reply.goodsVideoList ?? []
  // The server's `url` serves as the default for `imgUrl`.
  return {
    pictures: (reply.goodsAlbumList ?? []).map((sent) =>
      filled<PostPicture>({ imgUrl: sent.url ?? '' }, sent),
    ),
    video: video && filled<HandedVideo>({}, video),
    skuPictures: (reply.albumSpuVOList ?? []).map((sent) =>
      filled<SkuPicture>({ goodsSn: '', imgUrl: '' }, sent),
    ),
  }
}

export async function isAnySkuOnSale(spuId: number): Promise<boolean> {
  const reply = await diraServices.get<
    Envelope<{ skuQueryDTO: { goodsExtraVOList: { wechatShopOnsaleStatus: number }[] } }>
  >('/admin/inner/v2/goods/getSpuDetail.ac', { params: { spuId } })
  // A detail without SKUs counts as not on sale.
  const extras = accepted(reply)?.skuQueryDTO?.goodsExtraVOList ?? []
  return extras.some((extra) => extra.wechatShopOnsaleStatus === 1)
}

/**
 * Both sale flags start at 0, so goods whose flags are missing are treated as not on sale by
 * `readListing`.
 */
const BLANK_INFO: ShareInfo = {
  isPutOnSale: 0,
  isSpuPutOnSale: 0,
  shareTitle: '',
  description: '',
  shareImg: '',
  shareImgRaw: '',
  shareLink: '',
  shortShareLink: '',
  shopLogo: '',
  shopName: '',
}

/** With `failure`, a reply without the information is told in those words and not in its own. */
export async function getGoodsShareInfo(
  goods: { goodsId: number; spuId?: number },
  failure?: string,
): Promise<ShareInfo> {
  const path = `${COMMODITY}/getGoodsShareInfo.ac`
  const { statusCode, content, object } = await diraServices.postEncode<Envelope<ShareInfo>>(
    path,
    givenFields(goods),
  )
  // The status is kept only if the information came along; otherwise it becomes 0, whatever the
  // server said. That way a reply marked as successful but empty does not pass for a good one.
  const reply = { statusCode: object ? statusCode : 0, content: failure ?? content, object }
  return filled(BLANK_INFO, accepted(reply, '获取分享数据失败'))
}

/** Gives what to tell the user when the cloud says no. */
export async function putGoodsOnSale(goodsId: number): Promise<string | undefined> {
  const reply = await diraServices.postEncode<Envelope>(`${COMMODITY}/putGoodsOnSale.ac`, {
    goodsId,
  })
  // `||` and not `??`, so an empty message also gives way to the general one and the caller gets a
  // text to show. Undefined stands for success, so a truthy result means failure.
  return reply.statusCode === StatusCode.success ? undefined : reply.content || '上架失败'
}

export async function getAlbumSummary(goodsSn: string): Promise<AlbumSummary | undefined> {
  const path = '/admin/inner/goods/album/getGoodsShopPostInfo.ac'
  const sent = await ifGiven(diraServices.postEncode<Envelope<AlbumSummary>>(path, { goodsSn }))
  return sent && filled<AlbumSummary>({}, sent)
}

/** Nothing for goods without a post. */
export async function getGoodsPostInfo(goodsSn: string) {
  const { object } = await diraServices.post<
    Envelope<{
      postVO: { id: number; content: string; imgUrl: string }
      postGoodsVO: { goodsName: string }
    }>
  >('/admin/inner/shoppost/getGoodsPostInfo.ac', undefined, { params: { goodsSn } })
  // The post's id decides: a reply may carry an object and still have no post.
  if (!object?.postVO?.id) return undefined
  const { id, content, imgUrl } = object.postVO
  // A post without text is titled by its goods, and by an empty string if that name is missing
  // too.
  return { id, imgUrl, title: content || (object.postGoodsVO?.goodsName ?? '') }
}

export async function getDiscounts(goodsId: number): Promise<Discounts> {
  const path = `${COMMODITY}/getGoodsDiscountInfo.ac`
  // Discounts are an extra: when they cannot be read, both flags stay false and the share goes on.
  const sent = await ifGiven(diraServices.postEncode<Envelope<Discounts>>(path, { goodsId }, QUIET))
  return filled<Discounts>({ hasMemberDiscount: false, hasPointDiscount: false }, sent)
}

function shopFront(): string {
  const server = ServerConfig.currentServer.replace('/zel', '')
  return isDevelopment()
    ? server.replace('ex.', 'dev.').replace('web.', 'dev.')
    : server.replace('ex.', 'www.').replace('web.', '')
}

export async function getItemInfo(commodityId: number): Promise<ShopItem> {
  // The shop front is another host than the usual server, hence the full address. The id travels
  // in the query although the request is a POST.
  const address = `${shopFront()}/zsm/mall/${cid()}/getItemInfo.ac?id=${commodityId}`
  const sent = accepted(await diraServices.fullPathHttpPost<Envelope<ShopItem>>(address))
  // The lists are never undefined, so `readListing` can pass `imgUrl` on as it is.
  return {
    commodityVO: filled<ShopItem['commodityVO']>({}, sent?.commodityVO),
    imgUrl: sent?.imgUrl ?? [],
    lstCoupon: sent?.lstCoupon ?? [],
    deliveryFeeTempletVO: sent?.deliveryFeeTempletVO,
  }
}

const kindOfMiniProgram = async (version?: string) =>
  (await getBrdMiniProgramState({ version })) ? 'deposit' : 'common'

/** The address of a picture. */
export async function getAlbumCodeUrl(): Promise<string> {
  const kind = await kindOfMiniProgram('2.1.0')
  // The time makes each address new, so a cached picture of the code is not reused.
  return `${ServerConfig.cvoServer}/zsm/shoppost/${kind}/${cid()}/createwxaqrcode.ac?${Date.now()}`
}

/**
 * Refusal, failure and a reply without `base64` all end as undefined, so callers have one case to
 * handle.
 */
async function askForCode(address: string, options: typeof QUIET) {
  type Code = Envelope<{ base64: string }>
  const code = await ifGiven(diraServices.fullPathHttpPost<Code>(address, undefined, options))
  return code?.base64 ? sentPicture(code.base64) : undefined
}

/** A data URL, if there is a code. */
export async function getGoodsCode(commodityId: number): Promise<string | undefined> {
  // No code is asked for here, and posters have to do without one.
  if (isEX()) return undefined
  const mall = `${ServerConfig.currentServer.replace('/zel', '/zsm')}/mall/${cid()}`
  const item = `item/${await kindOfMiniProgram()}/${commodityId}`
  return askForCode(`${mall}/${item}/createWxaQrcodeBase64.ac`, creditedToUser())
}

/** Likewise. */
export function getShopCode(isOwn: boolean): Promise<string | undefined> {
  // The user goes in the query for both kinds of shop. The own one also gets the header, from
  // `creditedToUser`.
  const action = `createWxaQrcodeBase64.ac?salerId=${salerId()}`
  return isOwn
    ? askForCode(`${ServerConfig.cloudServer}/push/wxa/shop/zel/${action}`, creditedToUser())
    : askForCode(`${ServerConfig.currentServer}/admin/shop/wechat/wechatShop/${action}`, QUIET)
}

/** In their order. None when they cannot be read. */
export async function getBrdPhotoAlbumModal(): Promise<PosterTemplate[]> {
  const published = getDmsDocument<{ imgList?: Partial<PosterTemplate>[] }>('brdPhotoAlbumModal')
  // A document that cannot be read becomes undefined and thus an empty list, not an error.
  const document = await published.catch(() => undefined)
  // Templates without a picture are dropped before sorting. One without `showOrder` counts as 0
  // and so stands before those with a positive order.
  return (document?.imgList ?? [])
    .map((sent) => filled<PosterTemplate>({ showOrder: 0, backgroundUrl: '' }, sent))
    .filter((template) => template.backgroundUrl)
    .sort((one, other) => one.showOrder - other.showOrder)
}
