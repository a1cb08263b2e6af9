import { isGivenBack } from '@/domain/documents/rules/onlinePays'
import { ORDER_STATE } from '@/domain/documents/types'
import { unlessFailed, withQuery } from '@/foundation/core/http'
import { remembered } from '@/foundation/core/remembered'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { go, goByName, showConfirm, whileHere } from '@/foundation/platform'
import { openLink } from '@/foundation/services/links/links'
import { industryRouter } from '@/foundation/session/industry/industryConfig'
import { getShopOrder } from './api'
import { refundText } from './rules/shopOrders'
import { PURCHASE_MARKET, type ShopOrder } from './types'

const hasAgreed = remembered('isAgreePurchaseMarketProtocol', {
  for: 'device',
  as: ['true', 'false'],
})

/** An order of the purchase market opens only for who has agreed to the merchant's terms. */
export const needsAgreement = ({ originate }: Pick<ShopOrder, 'originate'>) =>
  originate === PURCHASE_MARKET && !hasAgreed.value

export async function showAgreement({ ordersSn }: Pick<ShopOrder, 'ordersSn'>): Promise<void> {
  const site = ServerConfig.currentServer.replace('ex.', 'www.').replace('web.', 'www.')
  const page = `${site}/purchaseMarket/protocol/businessProtocol.html`
  await openLink(withQuery(page, { random: Date.now(), ordersSn }), true)
}

export const goOrder = (order: Pick<ShopOrder, 'ordersSn' | 'originate'>, formPage?: string) =>
  needsAgreement(order)
    ? showAgreement(order)
    : go('eventmenu.brdOrderEdit', { ordersSn: order.ordersSn, formPage })

/** A sale order: a draft in its editor, any other in its detail. */
export const openSale = (ordersSn: string, state?: number | null) =>
  state === ORDER_STATE.draft
    ? goByName(industryRouter.saleEdit, { ordersSn })
    : go('eventmenu.saleDetail', { ordersSn })

/** Asks before orders are sold or sent whose buyers have their money back by now, or soon will. */
export async function confirmRefunded(
  orders: readonly ShopOrder[],
  step: '转单' | '发货' = '转单',
): Promise<boolean> {
  const read = orders.map(async ({ ordersSn, refundStatus }) => {
    const now = await unlessFailed(getShopOrder(ordersSn))
    return { ordersSn, refundStatus: now?.refundStatus || refundStatus }
  })
  const refunded = (await whileHere(Promise.all(read))).filter(isGivenBack)
  if (refunded.length === 0) return true
  const rows = refunded.map(
    ({ ordersSn, refundStatus }) => `${ordersSn} ${refundText(refundStatus)}`,
  )
  const question = `以下订单已退款或正在退款，${step}后需重新收款，是否继续？`
  return showConfirm([question, ...rows].join('\n'), { buttons: ['取消', `继续${step}`] })
}

/** No order can become a sale before the shop's payment settings are changed. */
export async function offerPaymentSettings(reason?: string | null): Promise<void> {
  const buttons = ['关闭', '修改转单配置'] as const
  if (await showConfirm(reason ?? '', { buttons })) await go('eventmenu.brdPaymentSet', {})
}
