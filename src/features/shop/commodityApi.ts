/*
 * Loads a shop commodity in the form that the editor works on, and sends its changes: the record,
 * its pictures and their order, and its video. Both ways of loading end in `toStored`, which turns
 * down a reply without an id. All the writes go through `changed`, which checks the reply and
 * marks the shop's goods as stale. Where the owner of a picture can be a commodity or a goods
 * item, `commodityId` decides which endpoint is called.
 */
import type { VideoRecord } from '@/features/album/types'
import {
  accepted,
  diraServices,
  type Envelope,
  RequestError,
  type SaveTicket,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { markStale } from '@/foundation/platform'
import { COMMODITY } from './goodsApi'
import type { CommodityInfo, CommodityPicture, CommoditySave, StoredCommodity } from './types'

const SPU = '/admin/shop/wechat/v2/commodity'
const VIDEO = '/admin/shop/wechat/video'

/** Names the commodity by its own id, by "goodsSn" and a goods number, or by its goods item. */
export interface CommodityKey {
  brdGoodsId?: number | string
  brdGoodsSpuId?: number
  skuEnable?: boolean
}

/** Pictures are shown by their address, and changed by the id of their relation. */
const toPictures = (sent?: Sent<CommodityPicture>[] | null) =>
  (sent ?? []).flatMap(({ id, url, name, imgId, goodsId }): CommodityPicture[] =>
    id && url
      ? [{ id, url, name: name ?? '', imgId: imgId ?? undefined, goodsId: goodsId ?? undefined }]
      : [],
  )

function toStored(sent?: Sent<CommodityInfo> | null): StoredCommodity {
  const { id } = sent?.commodityVO ?? {}
  // An id of 0 counts as missing too. Failing here lets the rest of the code rely on
  // `commodityVO.id`.
  if (!sent || !id) throw new RequestError('badReply')
  // The reply is spread first, so fields not named here pass through unchanged, and the tidied
  // ones below replace their raw forms.
  return {
    ...sent,
    commodityVO: { ...sent.commodityVO, id },
    goodVideoInfo: filled<Partial<VideoRecord>>({}, sent.goodVideoInfo),
    commodityImgs: toPictures(sent.commodityImgs),
    commoditySkuImgList: toPictures(sent.commoditySkuImgList),
  }
}

export async function getCommodity(key: CommodityKey): Promise<StoredCommodity> {
  const { brdGoodsId, brdGoodsSpuId: spuId, skuEnable } = key
  // "goodsSnA12" gives "A12". A plain id such as 31 does not match, nor does a missing one, which
  // is tested as the word "undefined"; `goodsSn` is then undefined.
  const [, goodsSn] = /^goodsSn(.*)$/.exec(String(brdGoodsId)) ?? []
  // A goods number goes first, even when `skuEnable` is set.
  if (!goodsSn && skuEnable) {
    type Reply = Envelope<{ commodityInfo: CommodityInfo }>
    const path = `${SPU}/getCommodityInfo.ac`
    const reply = await diraServices.postEncode<Reply>(path, undefined, { params: { spuId } })
    return toStored(accepted(reply)?.commodityInfo)
  }
  const params = goodsSn ? { goodsSn } : { goodsId: brdGoodsId }
  const path = `${COMMODITY}/getCommodityInfo.ac`
  const reply = await diraServices.postEncode<Envelope<CommodityInfo>>(path, undefined, { params })
  return toStored(accepted(reply))
}

/** The client categories that may see a commodity. */
export async function getCommodityClientItems(id: number): Promise<number[]> {
  const reply = await diraServices.post<Envelope<{ clientItemId: number }[]>>(
    `${COMMODITY}/getCommodityClientItemList.ac`,
    { id },
  )
  // An entry without an id adds nothing to the list.
  return (accepted(reply) ?? []).flatMap(({ clientItemId }) => clientItemId ?? [])
}

/**
 * Takes a request that is already under way. If it fails, the mark is not set, and lists showing
 * the goods have no reason to reload.
 */
async function changed<Payload>(request: Promise<Envelope<Payload>>) {
  const payload = accepted(await request)
  markStale('shopGoods')
  return payload
}

export const saveCommodity = (commodity: CommoditySave, ticket: SaveTicket) =>
  changed(diraServices.post<Envelope>(`${COMMODITY}/saveCommodity.ac`, commodity, { ticket }))

/** Whose picture it is: a commodity's, or without one the goods item's own. */
export interface PictureOwner {
  spuId?: number
  commodityId?: number
}

type Versioned = Envelope<{ optimisticLockVersion: number }>

/** Gives the id of the relation, and the address under which the shop shows the picture. */
export async function relatePicture({ spuId, commodityId }: PictureOwner, imgId: number) {
  // With both ids given, the commodity wins and `spuId` is not sent.
  const [path, params] = commodityId
    ? [`${COMMODITY}/relateCommodityAlbum.ac`, { goodsId: commodityId, imgId }]
    : [`${SPU}/relateSpuCommodityAlbum.ac`, { spuId, imgId }]
  type Related = Envelope<{ id: number; imgUrl: string }>
  const { id, imgUrl } =
    (await changed(diraServices.post<Related>(path, undefined, { params }))) ?? {}
  // Ordering the pictures later needs this id, so a reply without it is an error. By then the
  // goods are already marked as stale.
  if (!id) throw new RequestError('badReply')
  return { id, imgUrl }
}

/** With `defaultPic`, the picture was the commodity's default one. Gives the new lock version. */
export async function deletePicture(albumId: number, commodityId: number, defaultPic = 'null') {
  // Unless the caller gives a value, `defaultPic` goes out as the text "null", not as a missing
  // parameter.
  const params = { albumId, commodityId, defaultPic }
  const path = `${COMMODITY}/deleteCommodityImgRelate.ac`
  const reply = await changed(diraServices.post<Versioned>(path, undefined, { params }))
  // Undefined means that the reply brought no version; a version of 0 would be passed on.
  return reply?.optimisticLockVersion ?? undefined
}

export async function setDefaultPicture(
  { spuId, commodityId }: PictureOwner,
  { id, url }: CommodityPicture,
) {
  // The two owners name the picture differently: a commodity gets its address as the default, a
  // goods item the id of the picture's relation.
  const request = commodityId
    ? diraServices.post<Versioned>(`${SPU}/setCommodityDefaultPic.ac`, {
        id: commodityId,
        defaultPic: url,
      })
    : diraServices.post<Versioned>(`${SPU}/setSpuCommodityDefaultPic.ac`, { id, spuId })
  return (await changed(request))?.optimisticLockVersion ?? undefined
}

/**
 * The place in the list becomes the order, counted from 0: ids 8, 3 are sent with 0 and 1. Pass
 * all the pictures in their new order, as a part of them would be numbered from 0 again.
 */
export const setPictureOrder = (pictures: readonly { id: number }[]) =>
  changed(
    diraServices.post<Envelope>(
      `${COMMODITY}/setCommodityAlbumShowOrder.ac`,
      pictures.map(({ id }, showOrder) => ({ id, showOrder })),
    ),
  )

/**
 * A video is tied to the goods number, not to the commodity's id. Cancelling takes the same pair
 * as binding, so the bound video's id has to be known then too.
 */
export interface VideoBinding {
  videoId: number
  goodsSn: string
}

export const bindGoodVideo = (binding: VideoBinding) =>
  changed(diraServices.post<Envelope>(`${VIDEO}/bindGoodVideo.ac`, binding))

export const cancelGoodVideo = (binding: VideoBinding) =>
  changed(diraServices.post<Envelope>(`${VIDEO}/cancelGoodVideo.ac`, binding))
