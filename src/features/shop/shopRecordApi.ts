import { accepted, diraServices, type Envelope, type SaveTicket } from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { BLANK_CONFIG } from './api'
import type { WechatShop } from './settingsTypes'

const BLANK: WechatShop = {
  ...{ shopName: '', deliveryType: 1, showDeliveryType: '', storehouseIds: [] },
  ...{ shareTitle: '', description: '', shareImg: '', shortShareLink: '' },
  wechatShopBaseConfigVO: BLANK_CONFIG,
}

function toShop(sent?: Sent<WechatShop> | null): WechatShop {
  const shop = filled(BLANK, sent)
  return { ...shop, wechatShopBaseConfigVO: filled(BLANK_CONFIG, shop.wechatShopBaseConfigVO) }
}

const PATH = '/admin/shop/wechat/wechatShop'
type Reply = Envelope<Sent<WechatShop> | null>

export const getWechatShopInfo = async () =>
  toShop(accepted(await diraServices.post<Reply>(`${PATH}/getWechatShopInfo.ac`)))

/** Answers the record as it is stored. */
export const saveWechatShopInfo = async (shop: WechatShop, ticket?: SaveTicket) =>
  toShop(
    accepted(await diraServices.post<Reply>(`${PATH}/saveWechatShopInfo.ac`, shop, { ticket })),
  )
