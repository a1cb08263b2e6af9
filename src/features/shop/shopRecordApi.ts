import {
  accepted,
  diraServices,
  type Envelope,
  type RequestOptions,
  type SaveTicket,
  unlessFailed,
} from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import type { WechatShop } from './settingsTypes'

const PATH = '/admin/shop/wechat/wechatShop'

/** As it is stored: a save sends it back whole. */
export async function getWechatShopInfo(options?: RequestOptions): Promise<Sent<WechatShop>> {
  const path = `${PATH}/getWechatShopInfo.ac`
  return accepted(await diraServices.post<Envelope<WechatShop>>(path, undefined, options)) ?? {}
}

/** For whoever only shows or shares it: an empty record where it cannot be read. */
export const getShownShop = async (): Promise<Sent<WechatShop>> =>
  (await unlessFailed(getWechatShopInfo({ ignoreError: true }))) ?? {}

export async function saveWechatShopInfo(shop: Sent<WechatShop>, ticket: SaveTicket) {
  const path = `${PATH}/saveWechatShopInfo.ac`
  accepted(await diraServices.post<Envelope<WechatShop>>(path, shop, { ticket }))
}
