import { withQuery } from '@/foundation/core/http'
import { localStore } from '@/foundation/core/keyValueStore'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { go } from '@/foundation/platform'
import { openLink } from '@/foundation/services/links/links'
import { PURCHASE_MARKET, type ShopOrder } from './types'

const AGREED = 'isAgreePurchaseMarketProtocol'

/** Opens an order. One of the purchase market shows the merchant's agreement until she has agreed. */
export async function goOrder(
  { ordersSn, originate }: Pick<ShopOrder, 'ordersSn' | 'originate'>,
  formPage?: string,
): Promise<void> {
  if (originate !== PURCHASE_MARKET || localStore.get(AGREED) === 'true') {
    await go('eventmenu.brdOrderEdit', { ordersSn, formPage })
    return
  }
  const site = ServerConfig.currentServer.replace('ex.', 'www.').replace('web.', 'www.')
  const page = `${site}/purchaseMarket/protocol/businessProtocol.html`
  await openLink(withQuery(page, { random: Date.now(), ordersSn }), true)
}
