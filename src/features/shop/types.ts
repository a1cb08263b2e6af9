import type { Flag } from '@/domain/goods/types'
import type { Sent } from '@/foundation/core/http/sent'
import type { VideoRecord } from '../album/types'

/** A store that the micro-shop serves, with the warehouses that it sells from. 0 is the public one. */
export interface ShopStore {
  storeId: number
  storeSelectable: Flag
  storehouseIds: number[]
}

/** `wechatShopBaseConfigVO`: what the micro-shop's screens and orders go by. */
export interface WechatShopBaseConfig {
  /** The shop shows this share of the real stock, in per cent, and then adds `storeNumberAddition`. */
  storeNumberScale: number
  storeNumberAddition: number
  lstShopBindStorehouse: ShopStore[]
  /** JSON text of the names and pictures of the three goods labels. */
  commodityLabelMap: string
  /** Shop orders become sale orders by themselves. */
  autoTransferOrderStatus: Flag
  /** The shop's goods follow the catalogue by themselves. */
  autoSynCommoditySwitch: Flag
  priceHideSwitch: Flag
}

/** What a customer pays for delivery. */
export interface DeliveryFeeTemplet {
  /** Absent before it is saved. */
  id?: number
  templetName: string
  /** New goods of the shop take it. */
  isDefault: Flag
  /** 1 charges by piece, 2 by weight. The list of choices does not say it. */
  templateType?: number
}

export interface FreightProvince {
  provinceId: number
  areaName: string
  areaType: number
  isSelected?: boolean
}

/** The first rule of a template holds everywhere, each later one in its provinces. */
export interface FreightRule {
  initNumber: number
  initFee: number
  continuedNumber: number
  continuedFee: number
  freeAmountEnable: Flag
  /** An order of this amount is delivered free. */
  freeAmount?: number
  deliveryFeeTempletItemAreaList: FreightProvince[]
}

export interface SavedTemplet {
  deliveryFeeTempletVO: DeliveryFeeTemplet
  deliveryFeeTempletItemList: FreightRule[]
}

export type LabelFlag = 'isBest' | 'isHot' | 'isNew'

/** A goods item as the shop's list shows it. `goodsId` is the catalogue's, `commodityId` the shop's. */
export interface ShopGoodsRow extends Partial<Record<LabelFlag, Flag>> {
  goodsId?: number
  spuId?: number
  /** Absent while the goods were never in the shop. */
  commodityId?: number
  isOnSale?: Flag
  skuEnable?: Flag
  goodsSn: string
  /** The number that stands for goods with specs. */
  defaultGoodsSn: string
  goodsName: string
  defaultPic: string
  number?: number
  visibleLevel?: number
  commoditySkuList: { price: number }[]
  /** The pictures of a single SKU and of goods with specs. */
  imgUrl: string
  spuImgUrl: string
  /** The first of its categories; -1 for goods without one. */
  categoryId: number
  categoryIds: number[]
  /** None is free shipping. */
  deliveryFeeTempletId?: number
}

/** What the shop sells: a SKU of the catalogue, with an `id` of its own. */
export interface Commodity extends Record<LabelFlag, Flag> {
  id: number
  /** Of the catalogue, as is `spuId`. */
  goodsId: number
  spuId: number
  goodsSn: string
  name: string
  description: string
  skuProperty?: string
  isOnSale: Flag
  defaultPic: string
  optimisticLockVersion: number
  minimum: number
  /** None means no limit. */
  restrictionQuantity: number | null
  /** The period that the limit counts in: 0 for ever, 1 a day, 2 a week, 3 a month. */
  restrictionPeriod: number
  weight: number | null
  number: number
  barCode: string
  /** How many the shop has sold. */
  soldVolume?: number
  /** What the catalogue has: the purchase price, where the user may see it, and two sale prices. */
  factoryPrice?: number
  tradePrice?: number
  retailPriceFactory?: number
  visibleLevel: number
  /** None, with `isDeliveryFee` 0, is free shipping. */
  deliveryFeeTempletId: number | null
  isDeliveryFee: Flag
  isVirtual: Flag
}

export interface CommodityUnit {
  /** Absent while the goods have no main unit. */
  unitId?: number
  unitName: string
  main: Flag
  /** The shop sells it. Told only where units can be switched; without it, it does. */
  onSale?: Flag
}

/** What the shop asks for a unit. `goodsId` is the commodity's. */
export interface CommodityPrice {
  goodsId: number
  /** Absent for goods with a single unit. */
  unitId?: number
  price: number
  marketPrice: number | null
  barCode: string | null
  /** What can be sold, in main units. */
  salesVolume: number
}

export interface CommodityPicture {
  /** Of its relation to the commodity; `imgId` is the picture's. */
  id: number
  imgId?: number
  url: string
  name: string
  /** The commodity's id; absent for a main picture. */
  goodsId?: number
}

/** A category's price in the catalogue, whose SKU `goodsId` is. */
export interface CategoryPrice {
  goodsId: number
  unitId?: number
  clientItemId: number
  price: number
}

/** A commodity with all that its editor shows. The lists of SKUs belong to goods with specs. */
export interface CommodityInfo {
  commodityVO: Commodity
  goodsVo: { id: number; spuId: number; skuEnable: Flag; skuSysAttrEnable: Flag }
  unitList: CommodityUnit[]
  clientItemPriceList: CategoryPrice[]
  commodityImgs: CommodityPicture[]
  goodVideoInfo: Partial<VideoRecord>
  commoditySkuList: Commodity[]
  commodityOnSalePriceList: CommodityPrice[]
  commoditySkuImgList: CommodityPicture[]
}

/** What the back end told of a commodity. Whatever it left out is unknown. */
export type StoredCommodity = SentWith<
  Omit<CommodityInfo, 'commodityVO'>,
  'goodVideoInfo' | 'commodityImgs' | 'commoditySkuImgList'
> & { commodityVO: SentWith<Commodity, 'id'> }

/** A record of which only these members are sure. */
export type SentWith<Row, Sure extends keyof Row> = Sent<Omit<Row, Sure>> & Pick<Row, Sure>

type SavedCommodity = Pick<
  Commodity,
  | LabelFlag
  | 'id'
  | 'name'
  | 'description'
  | 'minimum'
  | 'restrictionQuantity'
  | 'restrictionPeriod'
  | 'visibleLevel'
  | 'deliveryFeeTempletId'
  | 'isDeliveryFee'
>

/**
 * What the editor saves. Whatever `commodityVO` holds is true of all SKUs of the goods. A member that
 * is missing stays as it is stored.
 */
export interface CommoditySave {
  commodityVO: SentWith<SavedCommodity, 'id'>
  clientItemIdList?: number[]
  unitList: Sent<Pick<CommodityUnit, 'unitId' | 'onSale'>>[]
  commoditySkuList: SentWith<
    Pick<Commodity, 'id' | 'isOnSale' | 'weight' | 'optimisticLockVersion'>,
    'id'
  >[]
  commodityOnSalePriceList: Sent<
    Pick<CommodityPrice, 'goodsId' | 'unitId' | 'price' | 'marketPrice'>
  >[]
}
