import type { ApplicableCoupon, OrderHeader } from '@/features/sales/types'
import { add, divide, multiply, wholeTimes } from '../books/amounts'
import { type ClientRow, pointRuleOf } from '../books/clients'
import { type DocumentRow, STATE, type StoredDocument } from '../books/types'
import type { Database } from '../frame/database'
import { refuse } from '../frame/replies'
import { goodsOfCoupon } from '../lines/coupons'
import { activityPrices, runningActivities } from '../lines/discounts'
import { readPointGoods } from '../lines/offers'

type Coupon = Omit<ApplicableCoupon, 'isCanUse' | 'shortage'> & { minConsume: number }

/**
 * The client's coupons for an order of those lines, the best usable one first. What was ended by the
 * shop still serves those who have it.
 */
export function applicableCoupons(
  db: Database,
  order: { clientId?: number; ordersSn?: string; lines: Omit<Sale['lines'][number], 'unitId'>[] },
): ApplicableCoupon[] {
  const sql = `
    SELECT couponId, couponCode, couponName, minConsume, benifitAmount, validEnd
    FROM clientCoupons JOIN coupons ON coupons.id = couponId
    WHERE clientId = :clientId AND coalesce(
      (SELECT ordersSn = :ordersSn FROM documents
        WHERE clientId = :clientId AND promotionId = couponId AND state = 2),
      isUseOfflineStore AND :now BETWEEN validBegin AND validEnd)
    ORDER BY benifitAmount DESC`
  const { clientId, ordersSn = '', lines } = order
  return db
    .all<Coupon>(sql, { clientId, ordersSn, now: Date.now() })
    .map((coupon) => {
      const goodsIds = goodsOfCoupon(db, coupon.couponId)
      const counted = lines.filter(({ goodsId }) => goodsIds?.includes(goodsId) ?? true)
      const shortage = Math.max(add(coupon.minConsume, -amountOf(counted)), 0)
      return { ...coupon, shortage, isCanUse: shortage === 0 }
    })
    .sort((one, other) => Number(other.isCanUse) - Number(one.isCanUse))
}

export interface Sale {
  order: OrderHeader
  client: ClientRow | undefined
  lines: { goodsId: number; unitId: number; trueAmount: number }[]
  /** The order as it was before this save. */
  stored: DocumentRow | undefined
}

export const amountOf = (lines: { trueAmount: number }[]) =>
  add(...lines.map((line) => line.trueAmount))

function couponAmount(db: Database, { order, client, lines, stored }: Sale): number {
  if (!order.promotionId) return 0
  const query = { clientId: client?.id, ordersSn: stored?.ordersSn, lines }
  const coupon = applicableCoupons(db, query).find(({ couponId }) => couponId === order.promotionId)
  if (!coupon) refuse('优惠券已使用或已失效，请重新选择')
  return coupon.isCanUse ? coupon.benifitAmount : refuse('未达满减金额')
}

type Bought = Pick<Sale, 'client' | 'lines'>

function amountTakingPoints(db: Database, { client, lines }: Bought): number {
  const goodsIds = lines.map((line) => line.goodsId)
  const takesPoints = readPointGoods(db, client, goodsIds)
  const discounted = activityPrices(db, runningActivities(db)[0]?.id, goodsIds)
  const isDiscounted = ({ goodsId, unitId }: Sale['lines'][number]) =>
    discounted.some((row) => row.goodsId === goodsId && row.unitId === unitId)
  return amountOf(lines.filter((line) => takesPoints(line.goodsId) && !isDiscounted(line)))
}

type PointRule = NonNullable<ReturnType<typeof pointRuleOf>>

const pointsFor = (paid: number, { consumeAmount, pointIncome }: PointRule): number =>
  consumeAmount && wholeTimes(paid, consumeAmount) * pointIncome

/** The points that returned goods have earned: none for what coupon and points paid of their sale. */
export function pointsEarnedBy(db: Database, returned: Bought, sale?: StoredDocument): number {
  const { client } = returned
  const rule = pointRuleOf(db, client)
  if (!rule) return 0
  const amount = amountTakingPoints(db, returned)
  const sold = sale && amountTakingPoints(db, { client, lines: sale.lines })
  if (!sold) return pointsFor(amount, rule)
  const paid = Math.max(add(sold, -sale.couponPromotionAmount, -sale.promotionAmount), 0)
  return pointsFor(divide(multiply(amount, paid), sold), rule)
}

/** What coupon and points pay of a sale, and what it does to the client's points. */
export function settlePromotions(db: Database, sale: Sale) {
  const { order, client, stored } = sale
  const { promotionAmount } = order
  const couponPromotionAmount = couponAmount(db, sale)
  const rule = pointRuleOf(db, client)
  if (promotionAmount > 0 && !rule?.cashState) refuse('该客户不能使用积分抵现')
  if (!client || !rule) return { couponPromotionAmount, promotionAmount, scoreChange: 0 }

  const payable = Math.max(add(amountTakingPoints(db, sale), -couponPromotionAmount), 0)
  if (promotionAmount > payable) refuse('积分抵现金额超出可抵现的金额')
  const spent = promotionAmount && wholeTimes(multiply(promotionAmount, rule.point), rule.amount)
  const countsAlready = stored?.state === STATE.booked && stored.clientId === client.id
  if (spent > Math.max(client.score - (countsAlready ? stored.scoreChange : 0), 0)) {
    refuse('客户积分不足')
  }
  const earned = pointsFor(add(payable, -promotionAmount), rule)
  return { couponPromotionAmount, promotionAmount, scoreChange: earned - spent }
}
