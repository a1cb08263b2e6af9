import { MEMBER_ORDER_STATE } from '@/features/shopOrders/types'
import type { Database } from '../frame/database'

const SOLD = `
  SELECT total(unitQuantity) FROM memberOrderLines
  JOIN memberOrderRows AS orders ON orders.id = orderId JOIN skus ON skus.id = goodsId
  WHERE promotionType = 'flashSale' AND goodsSn = :goodsSn AND unitId = :unitId
    AND orders.createTime BETWEEN :beginTime AND :endTime
    AND orders.state != ${MEMBER_ORDER_STATE.cancelled}
    AND memberId = coalesce(:memberId, memberId)`

/** How many of a unit the buyers have taken at its price in that flash sale, or only one of them. */
export const flashSoldOf = (
  db: Database,
  { beginTime, endTime }: { beginTime: number; endTime: number },
  { goodsSn, unitId }: { goodsSn: string; unitId?: number | null },
  memberId?: number,
): number =>
  db.value<number>(SOLD, { goodsSn, unitId: unitId ?? 0, beginTime, endTime, memberId }) ?? 0
