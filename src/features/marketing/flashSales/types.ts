/** One unit on sale, or for goods with specs one SKU in one unit. */
export interface FlashSaleGoods {
  goodsSn: string
  name: string
  flashSaleId?: number | null
  price?: number
  flashPrice?: number
  /** How many are offered. */
  quantity?: number
  /** None for goods without a unit. */
  unitId?: number | null
  spuId?: number
  /** The JSON text of the SKU's spec values. */
  skuProperty?: string
}

/** A flash sale as the cloud sends and takes it. What it did not send is left out of a save. */
export interface FlashSale {
  id?: number
  name: string
  beginTime?: number
  endTime?: number
  /** How many a customer may buy; 0 for no limit. */
  restrictionQuantity?: number
  /** 1 not online, 2 online, 3 running, 4 over, 5 stopped; none before the first save. */
  state?: number
  goodsSn: string
  /** Of goods with specs. */
  goodsSnList?: string[]
  searchMode?: number
  optimisticLockVersion?: number
  flashSaleGoodsList: FlashSaleGoods[]
  /** An older form of the goods, which is not sent back. */
  flashSaleGoodsVO?: unknown
  commodityVO?: { id?: number; unit?: string }
  /** 1 takes it offline when everything is sold. */
  autoOffline?: number
  /** 0 for free shipping. */
  deliveryFeeTempletId?: number
  totalRemainQuantity?: number
}

/** A unit of goods without specs, as the picker lists it. */
export interface FlashUnit {
  goodsSn: string
  unitId?: number | null
  unitName: string
  price?: number
  tradePrice?: number
  rate?: number
  flashPrice?: number
}

/** A goods item as the picker lists it. */
export interface FlashGoodsRow {
  goodsId?: number
  spuId?: number
  goodsSn: string
  commodityName: string
  defaultPic: string
  skuEnable?: number
  spuOnSale?: number
  isOnSale?: number
  isFlashSaleGoods?: number
  unit: string
  salesVolume?: number
  skuInfoList: { goodsSn: string; tradePrice?: number }[]
  unitInfoList: FlashUnit[]
}

export interface FlashSku extends FlashSaleGoods {
  unitName: string
  main?: number
  isOnSale?: number
}

export interface FlashSpec {
  id: number
  name: string
  propertyValueList: { id: number; name: string }[]
}

export interface FlashSpuDetail {
  spuPropertyList: FlashSpec[]
  goodsUnits: { unitId?: number | null; unitName: string }[]
  flashSaleGoods: FlashSku[]
}

/** What the flash sale's poster, card and link are made of. */
export interface FlashPromotion {
  wxaqrcodeUrl?: string
  brdShortShareLink?: string
  name?: string
  defaultPic?: string
  shopName?: string
  shopLogo?: string
  shortShareLink?: string
  lowestFlashGoodsPrice?: number
  retailPriceArea?: number
  flashSaleGoodsCount?: number
  /** The `id` 0 stands for free shipping. */
  deliveryFeeTempletVO?: { id?: number | null } | null
}
