import type { LineStore } from '@/domain/lines/store/lineStore'
import { unlessFailed } from '@/foundation/core/http'
import { ANONYMOUS_TERMS } from '../rules/pricing'
import {
  clientAllowUseCoupon,
  type ClientPricing,
  getClientPricing,
  withoutClient,
} from '../pricingApi'
import { getClient, getClientBanlance } from '@/features/clients/api'
import type { SaleClient } from '../types'

export const ANONYMOUS_CLIENT: SaleClient = { val: 0, text: '' }

/** Her balance and her credit, which a save reads afresh. */
export async function getClientStanding(clientId: number) {
  const [balance, record] = await Promise.all([
    getClientBanlance(clientId),
    clientId > 0 ? getClient(clientId) : undefined,
  ])
  return { ...balance, record }
}

/**
 * All that an order knows of its client. It is replaced as a whole, so nothing outlives her. An order
 * may open without her standing.
 */
export type ClientFacts = Partial<Awaited<ReturnType<typeof getClientStanding>>> &
  ClientPricing & { mayUseCoupons: boolean }

interface Circumstances {
  ordersSn?: string
  /** The limited-time discount, where it is known at this moment. */
  running?: { activityId?: number }
  canLackStanding?: boolean
}

export async function getClientFacts(
  clientId: number,
  store: LineStore,
  circumstances: Circumstances,
): Promise<ClientFacts> {
  const { ordersSn, running, canLackStanding } = circumstances
  const goods = store.loadedGoods
  const asked = getClientStanding(clientId)
  const [standing, pricing, mayUseCoupons] = await Promise.all([
    canLackStanding ? unlessFailed(asked) : asked,
    getClientPricing(clientId, goods, running),
    clientAllowUseCoupon(clientId, ordersSn),
  ])
  // Goods that a page or a scan has brought meanwhile would be left without her prices.
  if (store.loadedGoods.length > goods.length) return getClientFacts(clientId, store, circumstances)
  return { ...standing, ...pricing, mayUseCoupons }
}

export const NO_CLIENT_FACTS: ClientFacts = {
  banlance: 0,
  score: 0,
  record: undefined,
  terms: ANONYMOUS_TERMS,
  offers: withoutClient,
  pointRules: { usePointAsDiscount: false, usePointAsCash: false },
  mayUseCoupons: false,
}
