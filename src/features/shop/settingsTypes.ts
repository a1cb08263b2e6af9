import type { Flag } from '@/domain/goods/types'
import type { WechatShopBaseConfig } from './types'

/** The micro-shop's own record. A save sends it whole. */
export interface WechatShop {
  shopName: string
  /** How goods reach the customer: 0 both ways, 1 by express, 2 picked up by herself. */
  deliveryType: number
  /** The offered ways, 1 or 2, each followed by a semicolon. */
  showDeliveryType: string
  /** The warehouses that the shop sells from. */
  storehouseIds: number[]
  shareTitle: string
  description: string
  shareImg: string
  shortShareLink: string
  wechatShopBaseConfigVO: WechatShopBaseConfig
}

export interface ShopBanner {
  /** Absent until it is saved. */
  id?: number
  title: string
  type: string
  /** "onlyShow" leads nowhere. */
  typeValue: string
  /** 1 comes first. */
  showOrder: number
  createTime: number
  cid: number
  /** Begins with "//". */
  imageUrl: string
}

export interface ShopNotice {
  /** 0 until it is saved. */
  id: number
  title: string
  /** HTML. */
  content: string
  /** 1 shows it to buyers, 2 does not. */
  state: number
}

export interface ServiceTag {
  /** 0 until it is saved. */
  id: number
  name: string
}

/** Where buyers send goods back to. */
export interface ReturnAddress {
  id: number | ''
  sellerRecipientName: string
  sellerCellphone: string
  sellerRecipientProvincesId: number | ''
  sellerRecipientCityId: number | ''
  sellerRecipientCountyId: number | ''
  /** The names of the three, joined. */
  sellerRecipientArea: string
  sellerToPoint: string
  optimisticLockVersion?: number
}

/** Where a shop order goes that was paid in this way at this store. Store 0 is the public one. */
export interface StorePayConfig {
  storeId: number
  payType: number
  storehouseId: number | null
  accountId: number | null
}

type Defaults<Method extends string> = Record<
  `${Method}DefaultStorehouseId` | `${Method}DefaultAccountId`,
  number | null
>

/** `wechatShopPayConfigVO` */
export interface ShopPayConfig
  extends Defaults<'cod'>, Defaults<'wxpay'>, Defaults<'wechatQrcode'>, Defaults<'balance'> {
  id: number
  codSwitch: Flag
  auditCodPaymentSwitch: Flag
  codPaymentTip: string
  alipaySwitch: Flag
  wxpaySwitch: Flag
  wechatQrcodeTransferSwitch: Flag
  balanceSwitch: Flag
  lstStorePayConfig: StorePayConfig[]
}

/** One day's orders in the micro-shop. */
export interface DayOfOrders {
  number: number
  amount: number
}

/** What the chat service keeps of the shop. Members that the app does not know go back unchanged. */
export interface ImUserRecord {
  timUserList?: { tzUserId?: number | null; status?: number | null }[] | null
  iconUrl?: string | null
}

export interface VisitRecord {
  clientId?: number | null
  clientName?: string | null
  /** Missing or 0 for a guest. */
  memberId?: number | string | null
  nickName?: string | null
  cellphone?: string | null
  accessSource?: string | null
  /** 1 when the client has been deleted. */
  isDelete?: number | null
  visitTime?: string | null
  /** 1 when she may visit the micro-shop and the album. */
  viewShopState?: number | null
}

export interface VisitReply {
  /** By day, the latest first. */
  timeSlsMap?: Record<string, VisitRecord[]> | null
  allNumber?: number | null
  queryAllNumber?: number | null
  todayNumber?: number | null
  todayTouristNumber?: number | null
}
