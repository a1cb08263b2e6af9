import type { Flag } from '@/domain/goods/types'
import {
  accepted,
  diraServices,
  type Envelope,
  type FormFields,
  pageOf,
  type RowsPage,
  unlessRefused,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import type { MinimumCounts } from './rules/minimum'
import type { LabelFlag, ShopGoodsRow } from './types'

export const COMMODITY = '/admin/shop/wechat/commodity'
const LIST = `${COMMODITY}/commodityListJSON.ac?goodsUnion=y&searchMode=1`

const BLANK_ROW: ShopGoodsRow = {
  goodsSn: '',
  defaultGoodsSn: '',
  goodsName: '',
  defaultPic: '',
  imgUrl: '',
  spuImgUrl: '',
  commoditySkuList: [],
  categoryId: 0,
  categoryIds: [],
}

/** `records` counts the rows of all pages. */
export type ShopGoodsPage = RowsPage<ShopGoodsRow> & { records: number }

export async function getShopGoods(conditions: FormFields): Promise<ShopGoodsPage> {
  const reply = unlessRefused(
    await diraServices.postArrParamEncode<ShopGoodsPage>(LIST, conditions),
  )
  const page = pageOf(reply, ({ commoditySkuList, ...row }) => ({
    ...filled(BLANK_ROW, row),
    commoditySkuList: (commoditySkuList ?? []).flatMap(({ price }) =>
      price == null ? [] : { price },
    ),
  }))
  return { ...page, records: reply.records ?? 0 }
}

/** Whether some of these goods, not yet on sale, will be delivered by weight. Without ids, of all. */
export async function countsWeight(spuIds?: number[]): Promise<boolean> {
  const reply = await diraServices.post<Envelope<number>>(
    `${COMMODITY}/getRelationDeliveryCommodityCount.ac`,
    { isOnSale: 0, setDeliveryTemplateStatus: 1, spuIds },
  )
  return reply.statusCode === 1 && !!reply.object
}

/** 0 takes them off, 1 puts them on sale, 2 takes their parts in `synType` from the catalogue. */
export type ListingState = 0 | 1 | 2

const LISTING_PATHS = {
  0: `${COMMODITY}/commodityPutOffSaleBySpu.ac`,
  1: `${COMMODITY}/commodityPutOnSaleBySpu.ac`,
  2: `${COMMODITY}/synCommodityBySpu.ac`,
}

/** Gives what the back end tells of a success, which may be a partial one. */
async function changed(path: string, body?: object): Promise<string> {
  const reply = await diraServices.post<Envelope>(path, body)
  accepted(reply)
  return reply.content ?? ''
}

export const changeListing = (state: ListingState, spuIds: number[], synType?: string) =>
  changed(LISTING_PATHS[state], { spuIds, synType })

/** The catalogue's ids of all goods that are on sale or not, or of all that the shop knows. */
export async function getAllGoodsIds(isOnSale?: 0 | 1): Promise<number[]> {
  const reply = await diraServices.post<Envelope<{ goodsId: number[] }>>(
    `${COMMODITY}/getAllQueryIdList.ac`,
    isOnSale === undefined ? {} : { isOnSale },
  )
  return accepted(reply)?.goodsId ?? []
}

export const synchroniseGoods = (goodsId: number[], synType: string) =>
  changed(`${COMMODITY}/synCommodity.ac`, { goodsId, synType })

export const openAllCommodityUnit = () => changed(`${COMMODITY}/openAllCommodityUnit.ac`)

export const openPartCommodityUnit = (spuIds: number[]) =>
  changed(`${COMMODITY}/openPartCommodityUnitBySpu.ac`, { spuIds })

export const setLabel = (spuIds: number[], label: LabelFlag, isSet: Flag) =>
  changed(`${COMMODITY}/batchUpdateCommodityLabelBySpu.ac`, { spuIds, [label]: isSet })

export const setGoodsType = (spuIds: number[], isVirtual: number) =>
  changed(`${COMMODITY}/batchUpdateCommodityIsVirtual.ac`, { spuIds, isVirtual })

export interface Visibility {
  visibleLevel: number
  clientItemIdList: number[]
}

export const setVisibility = (spuIds: number[], visibility: Visibility) =>
  changed(`${COMMODITY}/batchUpdateVisibleLevelBySpu.ac`, {
    ...visibility,
    spuIds,
    operateType: 1,
  })

export interface UnknownGoods {
  spuIds: number[]
  names: string[]
}

/**
 * Those of the goods that the shop does not know yet, or `true` when it knows them all. Nothing when
 * the reply does not say.
 */
export async function getUnknownGoods(spuIds: number[]): Promise<UnknownGoods | true | undefined> {
  type Missing = { lstNotUploadGoodsSpuIds: number[]; goodsNameList: string[] }
  const reply = await diraServices.post<Envelope<Missing | true>>(
    `${COMMODITY}/checkSelectGoodsExistCommodityVO.ac`,
    { spuIds },
  )
  const object = accepted(reply)
  if (object === true || !object) return object ?? undefined
  const { lstNotUploadGoodsSpuIds: missing, goodsNameList } = object
  return missing && goodsNameList ? { spuIds: missing, names: goodsNameList } : undefined
}

/** Makes the goods known to the shop. */
export const registerGoods = (spuIds: number[]) =>
  changed(`${COMMODITY}/goodsPutOnSaleBatch`, { spuIds })

export const setFreight = (spuIds: number[], templetId: number) =>
  changed(`${COMMODITY}/setDeliverytempletBatchBySpu.ac`, {
    deliveryFeeTempletId: templetId,
    spuIds,
    isDeliveryFee: templetId ? 1 : 0,
    isAll: 0,
    unCheckGoodsWeight: true,
  })

const NO_COUNTS: MinimumCounts = {
  totalCount: 0,
  pickGoodsNum: 0,
  pickGoodsSkuNum: 0,
  flashSaleGoodsNum: 0,
  neverOnSaleNum: 0,
}

async function setMinimum(path: string, body: object): Promise<MinimumCounts> {
  const reply = await diraServices.post<Envelope<MinimumCounts>>(path, body)
  return filled(NO_COUNTS, accepted(reply, '设置起订量任务失败'))
}

export const setBatchMinimum = (spuIds: number[], initOrderNum: number) =>
  setMinimum(`${COMMODITY}/batchUpdateMinimumBySpu.ac`, { spuIds, initOrderNum })

/** Changes the next 100 goods items of all. */
export const setMinimumOfPage = (page: number, initOrderNum: number) =>
  setMinimum(`${COMMODITY}/batchUpdateAllMinimum.ac`, { page, initOrderNum })

/** Batches that the user gives out as one go to the back end in portions of this size. */
export const GOODS_AT_ONCE = 100
