/*
 * Looks up the present stock for pairs of warehouse and goods number, for an endpoint and for
 * other callers of `storedCountsOf`.
 */
import { findGoodsBySn } from '../books/catalogue/read'
import { seenStorehouse } from '../books/scope'
import { readStock } from '../books/stock'
import { type Call, endpoint } from '../frame/area'
import type { Shape } from '../frame/shapes'

export interface WantedCount {
  storehouseId: number
  goodsSn: string
}

export const GOODS_LIST_SHAPE: Shape<WantedCount> = { storehouseId: 'number', goodsSn: 'text' }

/** The stock that an editor checks its lines against before it saves. */
export const storedCountsOf = (call: Call, goodsList: WantedCount[]) =>
  goodsList.flatMap(({ storehouseId, goodsSn }) => {
    // Unknown goods are left out, so the reply can be shorter than the list. Callers match by
    // `serialNo`, such as "3-A100" for warehouse 3.
    const id = findGoodsBySn(call.db, goodsSn)?.id
    if (!id) return []
    const stockOf = readStock(call.db, [id], seenStorehouse(call, storehouseId))
    return { serialNo: `${storehouseId}-${goodsSn}`, ...stockOf(id) }
  })

export const storedCountEndpoint = endpoint(
  '/admin/inner/storehouse/getGoodsListStoredCount.ac',
  (call) => storedCountsOf(call, call.input.jsonList<WantedCount>(GOODS_LIST_SHAPE, 'goodsList')),
)
