import type { ApplicableCoupon, OrderHeader } from '@/features/sales/types'
import { add, divide, multiply, wholeTimes } from '../books/amounts'
import { type ClientRow, pointRuleOf } from '../books/clients'
import { returnedLines } from '../books/documents'
import { type DocumentLine, type DocumentRow, STATE, type StoredDocument } from '../books/types'
import type { Database } from '../frame/database'
import { refuse } from '../frame/replies'
import { goodsOfCoupon } from '../lines/coupons'
import { activityPrices, runningActivities } from '../lines/discounts'
import { readPointGoods } from '../lines/offers'

type SoldLine = Pick<DocumentLine, 'goodsId' | 'unitId' | 'trueAmount' | 'isDiscounted'>

type Coupon = Omit<ApplicableCoupon, 'isCanUse' | 'shortage'> & { minConsume: number }

/**
 * The client's coupons for an order of those lines, the best usable one first. What was ended by the
 * shop still serves those who have it.
 */
export function applicableCoupons(
  db: Database,
  order: {
    clientId?: number
    ordersSn?: string
    lines: Pick<SoldLine, 'goodsId' | 'trueAmount'>[]
  },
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
      // Without a threshold it still asks for some of its goods.
      const least = Math.max(coupon.minConsume, 0.01)
      const shortage = Math.max(add(least, -amountOf(counted)), 0)
      return { ...coupon, shortage, isCanUse: shortage === 0 }
    })
    .sort((one, other) => Number(other.isCanUse) - Number(one.isCanUse))
}

export interface Sale {
  order: OrderHeader
  client: ClientRow | undefined
  lines: SoldLine[]
  /** The order as it was before this save. */
  stored: DocumentRow | undefined
}

interface Amounts {
  lines: Pick<SoldLine, 'trueAmount'>[]
}

export const amountOf = (lines: Amounts['lines']) => add(...lines.map((line) => line.trueAmount))

/** Whether a sold order that is being changed stays the same sale: only its remark, say, is another. */
export const isAsSold = ({ order, client, lines, stored }: Omit<Sale, 'lines'> & Amounts) =>
  stored?.state === STATE.booked &&
  stored.clientId === client?.id &&
  stored.promotionId === (order.promotionId || null) &&
  stored.totalAmount === amountOf(lines)

/** Notes which goods are under a limited-time discount: now, or when they were sold. */
export function withDiscounts<Line extends Pick<SoldLine, 'goodsId' | 'unitId'>>(
  db: Database,
  lines: Line[],
  sale?: StoredDocument,
): (Line & Pick<SoldLine, 'isDiscounted'>)[] {
  const goodsIds = lines.map((line) => line.goodsId)
  const discounted =
    sale?.lines.filter((line) => line.isDiscounted) ??
    activityPrices(db, runningActivities(db)[0]?.id, goodsIds)
  return lines.map((line) => {
    const isDiscounted = discounted.some(
      ({ goodsId, unitId }) => goodsId === line.goodsId && unitId === line.unitId,
    )
    return { ...line, isDiscounted: isDiscounted ? 1 : 0 }
  })
}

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
  return amountOf(lines.filter((line) => takesPoints(line.goodsId) && !line.isDiscounted))
}

type PointRule = NonNullable<ReturnType<typeof pointRuleOf>>

const pointsFor = (paid: number, { consumeAmount, pointIncome }: PointRule): number =>
  consumeAmount && wholeTimes(paid, consumeAmount) * pointIncome

/** The points that returned goods have earned: none for what coupon and points paid of their sale. */
function pointsEarnedBy(db: Database, returned: Bought, sale?: StoredDocument): number {
  const { client } = returned
  const rule = pointRuleOf(db, client)
  if (!rule) return 0
  const amount = amountTakingPoints(db, returned)
  const sold = sale && amountTakingPoints(db, { client, lines: sale.lines })
  if (!sold) return pointsFor(amount, rule)
  const paid = Math.max(add(sold, -sale.couponPromotionAmount, -sale.promotionAmount), 0)
  return pointsFor(divide(multiply(amount, paid), sold), rule)
}

type ReturnedLine = Omit<SoldLine, 'isDiscounted'>

/** What of those lines can be the sale's: no goods that it did not have, and no more than they came to. */
function amountOfSale(sale: StoredDocument, lines: ReturnedLine[]): number {
  const amountOfGoods = (all: ReturnedLine[], id: number) =>
    amountOf(all.filter(({ goodsId }) => goodsId === id))
  const goodsIds = [...new Set(sale.lines.map(({ goodsId }) => goodsId))]
  return add(
    ...goodsIds.map((id) => Math.min(amountOfGoods(lines, id), amountOfGoods(sale.lines, id))),
  )
}

/**
 * What goods that come back do to their client's points: those that they earned go, and their part of
 * those that their sale has cost returns. Several returns do what a single one would, and all of a
 * sale's goods undo what it did.
 */
export function pointsOfReturn(
  db: Database,
  client: ClientRow | undefined,
  returned: ReturnedLine[],
  sale?: StoredDocument,
): number {
  const earnedBy = (lines: ReturnedLine[]) =>
    pointsEarnedBy(db, { client, lines: withDiscounts(db, lines, sale) }, sale)
  if (!sale) return -earnedBy(returned)
  const sold = amountOf(sale.lines)
  const spent = earnedBy(sale.lines) - sale.scoreChange
  const changeBy = (lines: ReturnedLine[]) =>
    (sold && wholeTimes(multiply(spent, amountOfSale(sale, lines)), sold)) - earnedBy(lines)
  const earlier = returnedLines(db, sale.id)
  return changeBy([...earlier, ...returned]) - changeBy(earlier)
}

/** What coupon and points pay of a sale, and what it does to the client's points. */
export function settlePromotions(db: Database, sale: Sale) {
  const { order, client, stored } = sale
  const { promotionAmount } = order
  const couponPromotionAmount = couponAmount(db, sale)
  if (stored && isAsSold(sale) && promotionAmount === stored.promotionAmount) {
    return { couponPromotionAmount, promotionAmount, scoreChange: stored.scoreChange }
  }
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
