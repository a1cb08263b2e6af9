/*
 * Fetches the base configuration of the shop; a reply without one gives an empty object, so
 * callers meet missing fields rather than a missing record.
 */
import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import type { WechatShopBaseConfig } from './types'

export async function getWechatShopBaseConfig(): Promise<Sent<WechatShopBaseConfig>> {
  const reply = await diraServices.post<Envelope<{ wechatShopBaseConfigVO: WechatShopBaseConfig }>>(
    '/admin/shop/wechat/wechatShop/getWechatShopBaseConfig.ac',
  )
  return accepted(reply)?.wechatShopBaseConfigVO ?? {}
}
