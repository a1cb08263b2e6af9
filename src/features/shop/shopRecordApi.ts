import { accepted, diraServices, type Envelope, type SaveTicket } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import type { WechatShop } from './settingsTypes'

const PATH = '/admin/shop/wechat/wechatShop'

/** As it is stored: a save sends it back whole. */
export const getWechatShopInfo = async (): Promise<Sent<WechatShop>> =>
  accepted(await diraServices.post<Envelope<WechatShop>>(`${PATH}/getWechatShopInfo.ac`)) ?? {}

/** Answers the record as it is stored now. */
export async function saveWechatShopInfo(shop: Sent<WechatShop>, ticket: SaveTicket) {
  const path = `${PATH}/saveWechatShopInfo.ac`
  return accepted(await diraServices.post<Envelope<WechatShop>>(path, shop, { ticket })) ?? shop
}
