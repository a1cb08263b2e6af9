import { findGoodsBySn } from '../books/catalogue/read'
import { readStock } from '../books/stock'
import { endpoint } from '../frame/area'
import type { Database } from '../frame/database'
import type { Shape } from '../frame/shapes'

export interface WantedCount {
  storehouseId: number
  goodsSn: string
}

export const GOODS_LIST_SHAPE: Shape<WantedCount> = { storehouseId: 'number', goodsSn: 'text' }

/** The stock that an editor checks its lines against before it saves. */
export const storedCountsOf = (db: Database, goodsList: WantedCount[]) =>
  goodsList.flatMap(({ storehouseId, goodsSn }) => {
    const id = findGoodsBySn(db, goodsSn)?.id
    if (!id) return []
    return { serialNo: `${storehouseId}-${goodsSn}`, ...readStock(db, [id], storehouseId)(id) }
  })

export const storedCountEndpoint = endpoint(
  '/admin/inner/storehouse/getGoodsListStoredCount.ac',
  ({ db, input }) => storedCountsOf(db, input.jsonList<WantedCount>(GOODS_LIST_SHAPE, 'goodsList')),
)
