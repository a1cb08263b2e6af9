import type { SkuSpecValue } from '@/domain/goods/types'
import { cut } from '@/foundation/core/numbers/exact'
import { parseJson } from '@/foundation/core/text/texts'
import type {
  Commodity,
  CommodityInfo,
  CommodityPicture,
  CommodityPrice,
  CommoditySave,
} from '../types'

/** One SKU of the shop, with its own prices and pictures. Goods without specs have one. */
export interface SkuEntry extends Pick<
  Commodity,
  'soldVolume' | 'factoryPrice' | 'tradePrice' | 'retailPriceFactory'
> {
  commodityId: number
  /** Its id in the catalogue. */
  catalogueId: number
  goodsSn: string
  specValueName: string
  isShelves: boolean
  defaultPic: string
  weight: number | null
  number: number
  optimisticLockVersion: number
  prices: CommodityPrice[]
  imgList: CommodityPicture[]
}

export interface CommodityDraft extends Pick<
  CommodityInfo,
  'commodityVO' | 'goodsVo' | 'unitList' | 'clientItemPriceList'
> {
  skus: SkuEntry[]
  /** Who may see it, while only some client categories may. */
  clientItemIdList: number[]
  /** The pictures of a goods item with specs, beside those of its SKUs. */
  mainPictures: CommodityPicture[]
}

/** "红色/S", in the order of the values' ids. */
export function specValueName(skuProperty = ''): string {
  const values: unknown = parseJson(skuProperty)
  if (!Array.isArray(values)) return ''
  return (values as SkuSpecValue[])
    .sort((one, other) => one.vid - other.vid)
    .map(({ vname }) => vname)
    .join('/')
}

export function toDraft(info: CommodityInfo, clientItemIdList: number[]): CommodityDraft {
  const { commodityVO, goodsVo, unitList, clientItemPriceList, commodityImgs } = info
  const toEntry = (commodity: Commodity): SkuEntry => ({
    commodityId: commodity.id,
    catalogueId: commodity.goodsId,
    goodsSn: commodity.goodsSn,
    specValueName: specValueName(commodity.skuProperty),
    isShelves: commodity.isOnSale === 1,
    defaultPic: commodity.defaultPic,
    weight: commodity.weight,
    number: commodity.number,
    soldVolume: commodity.soldVolume,
    factoryPrice: commodity.factoryPrice,
    tradePrice: commodity.tradePrice,
    retailPriceFactory: commodity.retailPriceFactory,
    optimisticLockVersion: commodity.optimisticLockVersion,
    prices: info.commodityOnSalePriceList.filter(({ goodsId }) => goodsId === commodity.id),
    imgList: goodsVo.skuEnable
      ? info.commoditySkuImgList.filter(({ goodsId }) => goodsId === commodity.id)
      : commodityImgs,
  })
  return {
    ...{ commodityVO, goodsVo, unitList, clientItemPriceList, clientItemIdList },
    skus: (goodsVo.skuEnable ? info.commoditySkuList : [commodityVO]).map(toEntry),
    mainPictures: goodsVo.skuEnable ? commodityImgs : [],
  }
}

export function toSave(draft: CommodityDraft): CommoditySave {
  const { commodityVO, clientItemIdList, unitList, skus } = draft
  const { id, name, description, minimum, restrictionQuantity, restrictionPeriod } = commodityVO
  const { isBest, isHot, isNew, visibleLevel, deliveryFeeTempletId, isDeliveryFee } = commodityVO
  return {
    commodityVO: {
      ...{ id, name, description, minimum, restrictionQuantity, restrictionPeriod },
      ...{ isBest, isHot, isNew, visibleLevel, deliveryFeeTempletId, isDeliveryFee },
    },
    clientItemIdList,
    unitList: unitList.map(({ unitId, onSale }) => ({ unitId, onSale })),
    commoditySkuList: skus.map((sku) => ({
      id: sku.commodityId,
      isOnSale: sku.isShelves ? 1 : 0,
      weight: sku.weight,
      optimisticLockVersion: sku.optimisticLockVersion,
    })),
    commodityOnSalePriceList: skus.flatMap(({ prices }) =>
      prices.map(({ goodsId, unitId, price, marketPrice }) => ({
        ...{ goodsId, unitId, price, marketPrice },
      })),
    ),
  }
}

type Checked = [value: number | null, problem?: string]

const cutQuantity = (value: number, places: number) => Math.max(0, cut(value, places))

/** What becomes of a minimum quantity that was just typed. */
export function validateMinimum(typed: number | null, limit: number | null, places = 0): Checked {
  const minimum = typed ?? 0
  if (minimum < 0) return [0, '起订量须大于等于0']
  if (limit && minimum > limit) return [0, '起订量须小于等于限购量']
  return [cutQuantity(minimum, places)]
}

/** The same for a purchase limit, which may be left empty. */
export function validateRestrictionQuantity(
  limit: number | null,
  minimum: number,
  places = 0,
): Checked {
  if (limit == null) return [null]
  if (limit < 1) return [null, '限购量须大于等于1']
  if (minimum > 0 && limit < minimum) return [null, '限购量须大于等于起订量']
  return [cutQuantity(limit, places)]
}

/** Gives one unit of all SKUs the same sale price. An empty price or 0 changes nothing. */
export function goodSingleEditBatch(skus: SkuEntry[], unitId?: number, typed?: number): void {
  const price = cutQuantity(typed ?? 0, 2)
  if (!price) return
  for (const row of skus.flatMap(({ prices }) => prices)) {
    if (row.unitId === unitId) row.price = price
  }
}
