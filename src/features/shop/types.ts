import type { Flag } from '@/domain/goods/types'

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
