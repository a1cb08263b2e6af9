import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import type { WechatShopBaseConfig } from './types'

export const BLANK_CONFIG: WechatShopBaseConfig = {
  storeNumberScale: 100,
  storeNumberAddition: 0,
  lstShopBindStorehouse: [],
  commodityLabelMap: '',
  autoTransferOrderStatus: 0,
  autoSynCommoditySwitch: 0,
  priceHideSwitch: 0,
}

export async function getWechatShopBaseConfig(): Promise<WechatShopBaseConfig> {
  const reply = await diraServices.post<
    Envelope<Sent<{ wechatShopBaseConfigVO: WechatShopBaseConfig }> | null>
  >('/admin/shop/wechat/wechatShop/getWechatShopBaseConfig.ac')
  return filled(BLANK_CONFIG, accepted(reply)?.wechatShopBaseConfigVO)
}
