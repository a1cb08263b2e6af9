/*
 * Reads marketplace orders and their lines for the other modules. An order comes from a view with
 * its shop's details and derived flags, and its lines are then read by the order's id, each with
 * its link to the company's goods or null.
 */
import type {
  EshopConsignee,
  EshopOrderLine,
  EshopOrderRow,
} from '@/features/shopOrders/marketplace/types'
import type { Database } from '../../frame/database'
import { refuse } from '../../frame/replies'

/** An order as it is stored, with what its shop and its sale order tell of it. */
export type StoredOrder = Omit<Required<EshopOrderRow>, 'eshopOrderDtList' | `consignee${string}`> &
  Required<Omit<EshopConsignee, 'orderId'>> & {
    eshopId: number
    storehouseId: number | null
    accountId: number | null
    documentId: number | null
  }

/**
 * An unknown id is refused here, so callers can use the result without a check.
 */
export const readEshopOrder = (db: Database, id: number) =>
  db.get<StoredOrder>('SELECT * FROM eshopOrderRows WHERE id = ?', id) ?? refuse('订单不存在')

type StoredLine = Omit<Required<EshopOrderLine>, 'eshopGoodsMapVO'> & {
  innerGoodsKey: string | null
}

/**
 * The left join keeps lines that have no link yet. The link's primary key allows at most one
 * match, so no line is doubled.
 */
const LINES = `
  SELECT line.id, line.thirdGoodsId, line.thirdGoodsSkuid, goodsName, skuProperties, picPath,
    quantity, price, innerGoodsKey
  FROM eshopOrderLines AS line JOIN eshopOrders ON eshopOrders.id = orderId
  LEFT JOIN eshopGoodsMaps AS map ON map.eshopId = eshopOrders.eshopId
    AND map.thirdGoodsId = line.thirdGoodsId AND map.thirdGoodsSkuid = line.thirdGoodsSkuid
  WHERE orderId = ? ORDER BY line.id`

export const readLines = (db: Database, { id, eshopId }: StoredOrder): Required<EshopOrderLine>[] =>
  db.all<StoredLine>(LINES, id).map(({ innerGoodsKey, ...line }) => {
    const { thirdGoodsId, thirdGoodsSkuid } = line
    const map = innerGoodsKey ? { eshopId, innerGoodsKey, thirdGoodsId, thirdGoodsSkuid } : null
    return { ...line, eshopGoodsMapVO: map }
  })
