import {
  accepted,
  diraServices,
  type Envelope,
  isRequestFailure,
  objectOf,
  pageOf,
  type RowsPage,
  unlessFailed,
  unlessRefused,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { isOn } from '@/foundation/core/numbers/flags'
import { toastShow } from '@/foundation/platform'
import { unitKeyOf } from '@/domain/lines/rules/lines'
import type { GoodsKey } from '@/domain/lines/rules/policy'
import type { GoodsUnitRow } from '@/domain/lines/rules/types'
import { type ClientOffer, type ClientTerms, GOODSPOINTSTATUS } from './rules/pricing'
import type {
  ApplicableCoupon,
  ConsumePointRate,
  CouponQuery,
  PointCashRule,
  PointRules,
} from './types'
import { groupBy } from '@/foundation/core/collections/collections'

const postWithQuery = <Reply>(path: string, params: object) =>
  diraServices.post<Reply>(path, undefined, { params })

interface PointRateReply {
  clientPointConfigs: { type: number; state: number }[]
  clientPointAmount: PointCashRule
  consumePointRate: ConsumePointRate
}

/** Her prices depend on them, so they must be known. */
async function getCustomerPointRate(clientId: number): Promise<PointRules> {
  if (clientId <= 0) return { usePointAsDiscount: false, usePointAsCash: false }
  const path = '/admin/consumerpoint/rate/queryCustomerPointRate.ac'
  const { object: rate } = await postWithQuery<Envelope<PointRateReply>>(path, { clientId })
  const hasScheme = (type: number) =>
    rate?.clientPointConfigs?.some(
      (scheme) => Number(scheme.type) === type && isOn(scheme.state),
    ) ?? false
  const { point, amount } = rate?.clientPointAmount ?? {}
  const { consumeAmount, pointIncome } = rate?.consumePointRate ?? {}
  return {
    usePointAsDiscount: hasScheme(1),
    usePointAsCash: hasScheme(2),
    clientPointAsCashConfigs: hasScheme(2) && point && amount ? { point, amount } : undefined,
    consumePointRate: consumeAmount && pointIncome ? { consumeAmount, pointIncome } : undefined,
  }
}

/** The limited-time discount that is running at the counter. */
async function getActivityId(): Promise<number | undefined> {
  const path = '/admin/inner/marketing/activityRecordListJSON.ac?status=3&synOfflineStore=1'
  const reply = await diraServices.postEncode<RowsPage<{ id: number }>>(path)
  return pageOf(unlessRefused(reply)).rows[0]?.id ?? undefined
}

async function getActivityPrices(activityId: number | undefined, goods: readonly GoodsKey[]) {
  if (!activityId || goods.length === 0) return []
  const reply = await diraServices.postArrParamEncode<
    Envelope<{ goodsId: number; unitId: number; activityDiscount: number | '' }[]>
  >('/admin/inner/marketing/getGoodsActivityPriceList.ac', {
    activityId,
    goodIds: goods.map(({ goodId }) => goodId),
  })
  return objectOf(reply) ?? []
}

function tellOfNoActivityPrices(error: unknown): undefined {
  if (!isRequestFailure(error)) throw error
  toastShow('没有取到限时折扣，请核对价格')
}

type ClientDiscount = Pick<ClientTerms, 'discount' | 'clientPointDiscount'>

async function getClientDiscount(id: number): Promise<ClientDiscount> {
  if (id <= 0) return {}
  const { discount, clientPointDiscount } = unlessRefused(
    await diraServices.post<ClientDiscount>('/admin/inner/client/getClientDiscount.ac', String(id)),
  )
  return { discount: figureOf(discount), clientPointDiscount: figureOf(clientPointDiscount) }
}

export interface ClientPriceRow extends Omit<ClientOffer, 'activityId' | 'activityDiscount'> {
  goodsSn: string
  unitId?: number
  tradePrice?: number
}

async function getClientWithPrices(id: number, goods: readonly GoodsKey[]) {
  if (id <= 0 || goods.length === 0) return []
  const reply = await diraServices.postArrParamEncode<{ goodsPricesList: ClientPriceRow[] }>(
    '/admin/inner/client/getClientWithPrices.ac',
    { id, goodsSnArr: goods.map(({ goodsSn }) => goodsSn) },
  )
  return unlessRefused(reply).goodsPricesList ?? []
}

/** The cloud says "not set" with null and with an empty text. 0 is a figure. */
const figureOf = (sent: number | '' | null | undefined) =>
  sent === '' || sent === null || sent === undefined ? undefined : Number(sent)

export type ClientOffers = (unit: GoodsUnitRow) => ClientOffer & { tradePrice?: number }

/** Takes a former client's prices off a line. The limited-time discount is everybody's, and stays. */
export const withoutClient: ClientOffers = () => ({
  clientItemPrice: undefined,
  clientPrice: undefined,
  clientTruePrice: undefined,
  clientPointState: GOODSPOINTSTATUS.OFF,
})

/** The client's own prices and the limited-time discounts of these goods, asked side by side. */
export async function getClientOffers(
  client: { clientId: number; activityId?: number | Promise<number | undefined> },
  goods: readonly GoodsKey[],
): Promise<ClientOffers> {
  const running = Promise.resolve(client.activityId)
  const [ownRows, activityId, activityRows] = await Promise.all([
    getClientWithPrices(client.clientId, goods),
    unlessFailed(running),
    running.then((id) => getActivityPrices(id, goods)).catch(tellOfNoActivityPrices),
  ])
  const ownOf = groupBy(ownRows, (row) => row.goodsSn)
  const activityOf = groupBy(activityRows ?? [], (row) => row.goodsId)
  return ({ goodId, goodsSn, unitId, tradePrice }) => {
    // Goods without units have one price.
    const isOfUnit = (row: { unitId?: number | null }) =>
      !unitKeyOf(unitId) || row.unitId === unitId
    const own = ownOf.get(goodsSn)?.find(isOfUnit)
    const activityDiscount = figureOf(activityOf.get(goodId)?.find(isOfUnit)?.activityDiscount)
    return {
      tradePrice: figureOf(own?.tradePrice) ?? tradePrice,
      clientItemPrice: figureOf(own?.clientItemPrice),
      clientPrice: figureOf(own?.clientPrice),
      clientTruePrice: figureOf(own?.clientTruePrice),
      clientPointState: figureOf(own?.clientPointState) ?? GOODSPOINTSTATUS.OFF,
      // Where it is not known, a line keeps the limited-time discount that it has.
      ...(activityRows && {
        activityId: activityDiscount === undefined ? undefined : activityId,
        activityDiscount,
      }),
    }
  }
}

export interface ClientPricing {
  terms: ClientTerms
  offers: ClientOffers
  pointRules: PointRules
}

/**
 * What `setClient` needs to price these goods for a client, or for none with id 0. Unless it is known
 * at this moment, the limited-time discount is asked for: one may begin or end while an order is open.
 */
export async function getClientPricing(
  clientId: number,
  goods: readonly GoodsKey[],
  known?: { activityId?: number },
): Promise<ClientPricing> {
  const running = known ? Promise.resolve(known.activityId) : getActivityId()
  const [clientDiscount, activityId, offers, pointRules] = await Promise.all([
    getClientDiscount(clientId),
    unlessFailed(running),
    getClientOffers({ clientId, activityId: running }, goods),
    getCustomerPointRate(clientId),
  ])
  const { usePointAsDiscount } = pointRules
  return {
    terms: { clientId, ...clientDiscount, usePointAsDiscount, activityId },
    offers,
    pointRules,
  }
}

const BLANK_COUPON = {
  couponId: 0,
  couponCode: '',
  couponName: '',
  benifitAmount: 0,
  isCanUse: false,
  shortage: 0,
}

/** The client's coupons measured against the lines, or with `couponCode` only that one. */
export async function getGoodsApplyCoupon(query: CouponQuery, { ignoreError = false } = {}) {
  const reply = await diraServices.post<Envelope<ApplicableCoupon[]>>(
    '/admin/coupon/getGoodsApplyCoupon.ac',
    query,
    { ignoreError },
  )
  return (accepted(reply) ?? []).map((sent): ApplicableCoupon => {
    const coupon = filled<ApplicableCoupon>(BLANK_COUPON, sent)
    return { ...coupon, couponName: coupon.couponName || '优惠券' }
  })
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

const COUPON_GOODS_AT_ONCE = 500

export interface ApplicableGoods {
  goodsId?: number
  goodsSn: string
}

/** The goods that a coupon is for. None of them means all. */
export async function getApplyCouponGoods(page: number, couponId: number) {
  const reply = await diraServices.get<RowsPage<ApplicableGoods>>(
    '/admin/coupon/getApplyCouponGoods.ac',
    { params: { pageSize: COUPON_GOODS_AT_ONCE, couponId, page } },
  )
  return pageOf(unlessRefused(reply), (row) => filled<ApplicableGoods>({ goodsSn: '' }, row))
}
