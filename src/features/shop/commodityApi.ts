import type { VideoRecord } from '@/features/album/types'
import { accepted, diraServices, type Envelope, type SaveTicket } from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { markStale } from '@/foundation/platform'
import { COMMODITY } from './goodsApi'
import type {
  CategoryPrice,
  Commodity,
  CommodityInfo,
  CommodityPicture,
  CommodityPrice,
  CommoditySave,
  CommodityUnit,
} from './types'

const SPU = '/admin/shop/wechat/v2/commodity'
const VIDEO = '/admin/shop/wechat/video'

/** Names the commodity by its own id, by "goodsSn" and a goods number, or by its goods item. */
export interface CommodityKey {
  brdGoodsId?: number | string
  brdGoodsSpuId?: number
  skuEnable?: boolean
}

const BLANK: Commodity = {
  ...{ id: 0, goodsId: 0, spuId: 0, goodsSn: '', name: '', description: '', isOnSale: 0 },
  ...{ defaultPic: '', optimisticLockVersion: 0, minimum: 0, restrictionQuantity: null },
  ...{ restrictionPeriod: 0, weight: null, number: 0, barCode: '' },
  ...{ visibleLevel: 0, deliveryFeeTempletId: null, isDeliveryFee: 0, isVirtual: 0 },
  ...{ isBest: 0, isHot: 0, isNew: 0 },
}

const BLANK_PRICE: CommodityPrice = {
  ...{ goodsId: 0, price: 0, marketPrice: null, barCode: null, salesVolume: 0 },
}
const BLANK_PICTURE: CommodityPicture = { id: 0, imgId: 0, url: '', name: '' }

const all = <Row extends object>(blank: Row, sent?: Sent<Row>[] | null) =>
  (sent ?? []).map((row) => filled<Row>(blank, row))

function toInfo(sent?: Sent<CommodityInfo> | null): CommodityInfo {
  const goodsVo = { id: 0, spuId: 0, skuEnable: 0, skuSysAttrEnable: 0 } as const
  return {
    commodityVO: filled(BLANK, sent?.commodityVO),
    goodsVo: filled<CommodityInfo['goodsVo']>(goodsVo, sent?.goodsVo),
    unitList: all<CommodityUnit>({ unitName: '', main: 0, onSale: 0 }, sent?.unitList),
    clientItemPriceList: all<CategoryPrice>(
      { goodsId: 0, clientItemId: 0, price: 0 },
      sent?.clientItemPriceList,
    ),
    commodityImgs: all(BLANK_PICTURE, sent?.commodityImgs),
    goodVideoInfo: filled<Partial<VideoRecord>>({}, sent?.goodVideoInfo),
    commoditySkuList: all(BLANK, sent?.commoditySkuList),
    commodityOnSalePriceList: all(BLANK_PRICE, sent?.commodityOnSalePriceList),
    commoditySkuImgList: all(BLANK_PICTURE, sent?.commoditySkuImgList),
  }
}

export async function getCommodity(key: CommodityKey): Promise<CommodityInfo> {
  const { brdGoodsId, brdGoodsSpuId: spuId, skuEnable } = key
  const [, goodsSn] = /^goodsSn(.*)$/.exec(String(brdGoodsId)) ?? []
  if (!goodsSn && skuEnable) {
    type Reply = Envelope<Sent<{ commodityInfo: CommodityInfo }> | null>
    const path = `${SPU}/getCommodityInfo.ac`
    const reply = await diraServices.postEncode<Reply>(path, undefined, { params: { spuId } })
    return toInfo(accepted(reply)?.commodityInfo)
  }
  const params = goodsSn ? { goodsSn } : { goodsId: brdGoodsId }
  const path = `${COMMODITY}/getCommodityInfo.ac`
  const reply = await diraServices.postEncode<Envelope<Sent<CommodityInfo> | null>>(
    path,
    undefined,
    { params },
  )
  return toInfo(accepted(reply))
}

/** The client categories that may see a commodity. */
export async function getCommodityClientItems(id: number): Promise<number[]> {
  const reply = await diraServices.post<Envelope<Sent<{ clientItemId: number }>[] | null>>(
    `${COMMODITY}/getCommodityClientItemList.ac`,
    { id },
  )
  return (accepted(reply) ?? []).flatMap(({ clientItemId }) => clientItemId ?? [])
}

async function changed<Payload>(request: Promise<Envelope<Payload>>): Promise<Payload> {
  const payload = accepted(await request)
  markStale('shopGoods')
  return payload
}

export const saveCommodity = (commodity: CommoditySave, ticket: SaveTicket) =>
  changed(diraServices.post<Envelope>(`${COMMODITY}/saveCommodity.ac`, commodity, { ticket }))

/** Whose picture it is: a commodity's, or without one the goods item's own. */
export interface PictureOwner {
  spuId: number
  commodityId?: number
}

type Versioned = Envelope<{ optimisticLockVersion?: number | null } | null>

export async function relatePicture({ spuId, commodityId }: PictureOwner, imgId: number) {
  const [path, params] = commodityId
    ? [`${COMMODITY}/relateCommodityAlbum.ac`, { goodsId: commodityId, imgId }]
    : [`${SPU}/relateSpuCommodityAlbum.ac`, { spuId, imgId }]
  type Reply = Envelope<{ id?: number | null } | null>
  return (await changed(diraServices.post<Reply>(path, undefined, { params })))?.id ?? 0
}

/** With `defaultPic`, the picture was the commodity's default one. Gives the new lock version. */
export async function deletePicture(albumId: number, commodityId: number, defaultPic = 'null') {
  const params = { albumId, commodityId, defaultPic }
  const path = `${COMMODITY}/deleteCommodityImgRelate.ac`
  const reply = await changed(diraServices.post<Versioned>(path, undefined, { params }))
  return reply?.optimisticLockVersion ?? undefined
}

export async function setDefaultPicture(
  { spuId, commodityId }: PictureOwner,
  { id, url }: CommodityPicture,
) {
  const request = commodityId
    ? diraServices.post<Versioned>(`${SPU}/setCommodityDefaultPic.ac`, {
        id: commodityId,
        defaultPic: url,
      })
    : diraServices.post<Versioned>(`${SPU}/setSpuCommodityDefaultPic.ac`, { id, spuId })
  return (await changed(request))?.optimisticLockVersion ?? undefined
}

export const setPictureOrder = (pictures: readonly { id: number }[]) =>
  changed(
    diraServices.post<Envelope>(
      `${COMMODITY}/setCommodityAlbumShowOrder.ac`,
      pictures.map(({ id }, showOrder) => ({ id, showOrder })),
    ),
  )

export interface VideoBinding {
  videoId: number
  goodsSn: string
}

export const bindGoodVideo = (binding: VideoBinding) =>
  changed(diraServices.post<Envelope>(`${VIDEO}/bindGoodVideo.ac`, binding))

export const cancelGoodVideo = (binding: VideoBinding) =>
  changed(diraServices.post<Envelope>(`${VIDEO}/cancelGoodVideo.ac`, binding))
