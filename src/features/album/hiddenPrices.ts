import { diraServices, type Envelope } from '@/foundation/core/http'

/** A shared picture cannot be called back, so a reply without the shop's settings hides them too. */
export async function hidesPrices(): Promise<boolean> {
  const { object } = await diraServices.post<
    Envelope<{ wechatShopBaseConfigVO: { priceHideSwitch: number | boolean } }>
  >('/admin/shop/wechat/wechatShop/getWechatShopBaseConfig.ac')
  const hiding = object?.wechatShopBaseConfigVO?.priceHideSwitch
  return hiding == null || Boolean(Number(hiding))
}
