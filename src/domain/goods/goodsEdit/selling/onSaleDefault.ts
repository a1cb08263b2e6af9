import { getUserAccResource } from '@/foundation/core/appContext'
import { userKey } from '@/foundation/core/accountStore'
import { localStore } from '@/foundation/core/keyValueStore'
import { type GoodsDraft, skusOf } from '../../rules/draft/goodsDraft'

const key = () => userKey('isOnWechatShopOnsaleStatus_')

/** A new goods item goes on sale in the micro-shop if the last one that this user saved did. */
export const startsOnSale = () =>
  getUserAccResource('commodityManEdit') && localStore.get(key()) === '1'

export function rememberWechatShopOnsaleStatus(draft: GoodsDraft): void {
  localStore.set(key(), skusOf(draft).some((sku) => sku.wechatShopOnsaleStatus) ? '1' : '0')
}
