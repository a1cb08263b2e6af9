import { parseSkuProperty, specText } from '@/domain/goods/rules/skuName'
import { cut } from '@/foundation/core/numbers/exact'
import { isOn, toFlag } from '@/foundation/core/numbers/flags'
import { withIds } from '@/foundation/core/http/identified'
import type { Sent } from '@/foundation/core/http/sent'
import type {
  CategoryPrice,
  Commodity,
  CommodityPicture,
  CommodityPrice,
  CommoditySave,
  CommodityUnit,
  SentWith,
  StoredCommodity,
} from '../types'

/** One SKU of the shop, with its own prices and pictures. Goods without specs have one. */
export interface SkuEntry extends Sent<
  Pick<
    Commodity,
    | 'soldVolume'
    | 'factoryPrice'
    | 'tradePrice'
    | 'retailPriceFactory'
    | 'weight'
    | 'number'
    | 'optimisticLockVersion'
  >
> {
  commodityId: number
  /** Its id in the catalogue. */
  catalogueId?: number | null
  specValueName: string
  /** Absent when the back end did not say. */
  isShelves?: boolean
  defaultPic: string
  prices: Sent<CommodityPrice>[]
  imgList: CommodityPicture[]
}

export interface CommodityDraft extends Pick<StoredCommodity, 'commodityVO'> {
  goodsVo: NonNullable<StoredCommodity['goodsVo']>
  unitList: Sent<CommodityUnit>[]
  clientItemPriceList: Sent<CategoryPrice>[]
  skus: SkuEntry[]
  /** Who may see it, while only some client categories may. Absent until it is known. */
  clientItemIdList?: number[]
  /** The pictures of a goods item with specs, beside those of its SKUs. */
  mainPictures: CommodityPicture[]
}

/** "红色/S", in the order of the values' ids. */
export const specValueName = (skuProperty?: string | null) =>
  specText(parseSkuProperty(skuProperty).sort((one, other) => one.vid - other.vid))

/**
 * One for each unit. Where none was told a price can be typed, and it is saved only then.
 * A price without a unit is that of the main one. The barcode of an only unit may stand in the record.
 */
function pricesOf(
  { id: goodsId, barCode }: SentWith<Commodity, 'id'>,
  told: Sent<CommodityPrice>[] | null | undefined,
  units: Sent<CommodityUnit>[],
): Sent<CommodityPrice>[] {
  const own = told?.filter((price) => price.goodsId === goodsId) ?? []
  if (units.length < 2) {
    const [only = { goodsId }, ...others] = own
    return [{ ...only, barCode: only.barCode || barCode }, ...others]
  }
  const mainUnit = units.find(({ main }) => isOn(main)) ?? units[0]
  const ofUnits = own.map((price) => ({ ...price, unitId: price.unitId ?? mainUnit?.unitId }))
  const offered = units.map(
    ({ unitId }) => ofUnits.find((price) => price.unitId === unitId) ?? { goodsId, unitId },
  )
  return [...new Set([...offered, ...ofUnits])]
}

export function toDraft(info: StoredCommodity, clientItemIdList?: number[]): CommodityDraft {
  const { commodityVO, commodityImgs } = info
  const goodsVo = info.goodsVo ?? {}
  const unitList = info.unitList ?? []
  const toEntry = (commodity: SentWith<Commodity, 'id'>): SkuEntry => {
    const { id, goodsId, skuProperty, isOnSale, defaultPic } = commodity
    const { soldVolume, factoryPrice, tradePrice, retailPriceFactory } = commodity
    const { weight, number, optimisticLockVersion } = commodity
    return {
      commodityId: id,
      catalogueId: goodsId,
      specValueName: specValueName(skuProperty),
      soldVolume,
      factoryPrice,
      tradePrice,
      retailPriceFactory,
      weight,
      number,
      optimisticLockVersion,
      defaultPic: defaultPic ?? '',
      isShelves: isOn(isOnSale),
      prices: pricesOf(commodity, info.commodityOnSalePriceList, unitList),
      imgList: goodsVo.skuEnable
        ? info.commoditySkuImgList.filter((picture) => picture.goodsId === id)
        : commodityImgs,
    }
  }
  return {
    commodityVO,
    goodsVo,
    clientItemIdList,
    unitList,
    clientItemPriceList: info.clientItemPriceList ?? [],
    skus: (goodsVo.skuEnable ? withIds(info.commoditySkuList) : [commodityVO]).map(toEntry),
    mainPictures: goodsVo.skuEnable ? commodityImgs : [],
  }
}

export function toSave(draft: CommodityDraft): CommoditySave {
  const { commodityVO, clientItemIdList, unitList, skus } = draft
  const { id, name, description, minimum, restrictionQuantity, restrictionPeriod } = commodityVO
  const { isBest, isHot, isNew, visibleLevel, deliveryFeeTempletId, isDeliveryFee } = commodityVO
  return {
    commodityVO: {
      id,
      name,
      description,
      minimum,
      restrictionQuantity,
      restrictionPeriod,
      isBest,
      isHot,
      isNew,
      visibleLevel,
      deliveryFeeTempletId,
      isDeliveryFee,
    },
    clientItemIdList,
    // A unit that cannot be switched does not tell whether it is sold: it is.
    unitList: unitList.flatMap(({ unitId, onSale }) =>
      onSale == null ? [] : [{ unitId, onSale }],
    ),
    commoditySkuList: skus.map(({ commodityId, isShelves, weight, optimisticLockVersion }) => ({
      id: commodityId,
      isOnSale: toFlag(isShelves),
      weight,
      optimisticLockVersion,
    })),
    commodityOnSalePriceList: skus.flatMap(({ prices }) =>
      prices
        .filter(({ price, marketPrice }) => price != null || marketPrice != null)
        .map(({ goodsId, unitId, price, marketPrice }) => ({
          goodsId,
          unitId,
          price,
          marketPrice,
        })),
    ),
  }
}

type Checked = [value: number | null, problem?: string]

const cutQuantity = (value: number, places: number) => Math.max(0, cut(value, places))

/** What becomes of a minimum quantity that was just typed. */
export function validateMinimum(typed?: number | null, limit?: number | null, places = 0): Checked {
  const minimum = typed ?? 0
  if (minimum < 0) return [0, '起订量须大于等于0']
  if (limit && minimum > limit) return [0, '起订量须小于等于限购量']
  return [cutQuantity(minimum, places)]
}

/** The same for a purchase limit, which may be left empty. */
export function validateRestrictionQuantity(
  limit?: number | null,
  minimum?: number | null,
  places = 0,
): Checked {
  if (limit == null) return [null]
  if (limit < 1) return [null, '限购量须大于等于1']
  if (minimum && limit < minimum) return [null, '限购量须大于等于起订量']
  return [cutQuantity(limit, places)]
}

/** Gives one unit of all SKUs the same sale price. An empty price or 0 changes nothing. */
export function goodSingleEditBatch(skus: SkuEntry[], unitId?: number, typed?: number): void {
  const price = cutQuantity(typed ?? 0, 2)
  if (!price) return
  for (const row of skus.flatMap(({ prices }) => prices)) {
    if ((row.unitId ?? undefined) === unitId) row.price = price
  }
}
