import { getUserAccResource } from '@/foundation/core/appContext'
import { remembered } from '@/foundation/core/remembered'
import { type GoodsDraft, skusOf } from '../../rules/draft/goodsDraft'

const wasOnSale = remembered('isOnWechatShopOnsaleStatus_', { for: 'user', as: ['1', '0'] })

/** A new goods item goes on sale in the micro-shop if the last one that this user saved did. */
export const startsOnSale = () => getUserAccResource('commodityManEdit') && wasOnSale.value

export function rememberWechatShopOnsaleStatus(draft: GoodsDraft): void {
  wasOnSale.value = skusOf(draft).some((sku) => sku.wechatShopOnsaleStatus)
}
