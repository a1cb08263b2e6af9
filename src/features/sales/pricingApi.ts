import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import {
  type ClientTerms,
  type GoodsEntry,
  GOODSPOINTSTATUS,
  type PriceOffer,
} from '@/domain/lines/rules/types'
import type {
  ActivityPrice,
  ApplicableCoupon,
  ConsumePointRate,
  CouponQuery,
  PointCashRule,
  PointRules,
} from './types'

const postWithQuery = <Reply>(path: string, params: object) =>
  diraServices.post<Reply>(path, undefined, { params })

interface PointRateReply {
  clientPointConfigs?: { type: number; state: number }[]
  clientPointAmount?: PointCashRule
  consumePointRate?: ConsumePointRate
}

async function getCustomerPointRate(clientId: number): Promise<PointRules> {
  if (clientId <= 0) return { usePointAsDiscount: false, usePointAsCash: false }
  const { object: rate } = await postWithQuery<Envelope<PointRateReply | undefined>>(
    '/admin/consumerpoint/rate/queryCustomerPointRate.ac',
    { clientId },
  )
  const isOn = (type: number) =>
    rate?.clientPointConfigs?.some((scheme) => scheme.type === type && scheme.state === 1) ?? false
  return {
    usePointAsDiscount: isOn(1),
    usePointAsCash: isOn(2),
    clientPointAsCashConfigs: isOn(2) ? rate?.clientPointAmount : undefined,
    consumePointRate: rate?.consumePointRate,
  }
}

/** The limited-time discount that is running at the counter. */
async function getActivityId(): Promise<number | undefined> {
  const reply = await diraServices.postEncode<{ rows?: { id: number }[] }>(
    '/admin/inner/marketing/activityRecordListJSON.ac?status=3&synOfflineStore=1',
  )
  return reply.rows?.[0]?.id
}

/** Asked anew each time, as a discount may begin or end while an order is open. */
async function getActivityPrices(goods: readonly GoodsEntry[]) {
  const activityId = goods.length > 0 ? await getActivityId() : undefined
  if (!activityId) return []
  const reply = await diraServices.postArrParamEncode<Envelope<ActivityPrice[] | undefined>>(
    '/admin/inner/marketing/getGoodsActivityPriceList.ac',
    { activityId, goodIds: goods.map((entry) => entry.goodId) },
  )
  return (reply.object ?? []).map((price) => ({ ...price, activityId }))
}

type ClientDiscount = Pick<ClientTerms, 'discount' | 'clientPointDiscount'>

async function getClientDiscount(id: number): Promise<ClientDiscount> {
  if (id <= 0) return {}
  const reply = await diraServices.post<ClientDiscount & Envelope>(
    '/admin/inner/client/getClientDiscount.ac',
    String(id),
  )
  if (reply.statusCode !== undefined) accepted(reply)
  return { discount: reply.discount, clientPointDiscount: reply.clientPointDiscount }
}

async function getClientWithPrices(id: number, goods: readonly GoodsEntry[]) {
  if (id <= 0 || goods.length === 0) return []
  const reply = await diraServices.postArrParamEncode<
    { goodsPricesList?: PriceOffer[] } & Envelope
  >('/admin/inner/client/getClientWithPrices.ac', {
    id,
    goodsSnArr: goods.map((entry) => entry.goodsSn),
  })
  if (reply.statusCode !== undefined) accepted(reply)
  return reply.goodsPricesList ?? []
}

export interface ClientPricing {
  terms: ClientTerms
  offers: PriceOffer[]
  pointRules: PointRules
}

/** What `store.setClient` needs to price these goods for a client, or for none with id 0. */
export async function getClientPricing(
  clientId: number,
  goods: readonly GoodsEntry[],
): Promise<ClientPricing> {
  const [clientDiscount, goodsPricesList, activityPrices, pointRules] = await Promise.all([
    getClientDiscount(clientId),
    getClientWithPrices(clientId, goods),
    getActivityPrices(goods),
    getCustomerPointRate(clientId),
  ])
  const own = new Map(goodsPricesList.map((row) => [`${row.unitId} ${row.goodsSn}`, row]))
  const offers = goods
    .flatMap((entry) => entry.unitList)
    .map(({ goodId, goodsSn, unitId, tradePrice }): PriceOffer => {
      const activity = activityPrices.find(
        (price) => price.goodsId === goodId && (!unitId || price.unitId === unitId),
      )
      return {
        ...{ goodsSn, unitId, tradePrice, clientPointState: GOODSPOINTSTATUS.OFF },
        ...own.get(`${unitId} ${goodsSn}`),
        activityId: activity?.activityId,
        activityDiscount: activity?.activityDiscount,
      }
    })
  const { usePointAsDiscount } = pointRules
  return {
    terms: { clientId, ...clientDiscount, usePointAsDiscount },
    offers,
    pointRules,
  }
}

/** The client's coupons measured against the lines, or with `couponCode` only that one. */
export async function getGoodsApplyCoupon(query: CouponQuery, { ignoreError = false } = {}) {
  const reply = await diraServices.post<Envelope<ApplicableCoupon[] | undefined>>(
    '/admin/coupon/getGoodsApplyCoupon.ac',
    query,
    { ignoreError },
  )
  return accepted(reply) ?? []
}

/** When the back end cannot be asked, the coupons are offered and the look-up decides. */
export async function clientAllowUseCoupon(clientId: number, orderSn?: string): Promise<boolean> {
  if (clientId <= 0) return false
  return diraServices
    .post<Envelope<boolean>>('/admin/coupon/clientAllowUseCoupon.ac', undefined, {
      params: { clientId, orderSn },
      ignoreError: true,
    })
    .then(
      (reply) => Boolean(reply.object),
      () => true,
    )
}
