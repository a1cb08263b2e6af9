import { findGoodsBySn } from '../books/catalogue/read'
import { readStock } from '../books/stock'
import { endpoint } from '../frame/area'

/** The stock that an editor checks its lines against before it saves. */
export const storedCountEndpoint = endpoint(
  '/admin/inner/storehouse/getGoodsListStoredCount.ac',
  ({ db, input }) =>
    input
      .jsonList<{ storehouseId: number; goodsSn: string }>(
        { storehouseId: 'number', goodsSn: 'text' },
        'goodsList',
      )
      .flatMap(({ storehouseId, goodsSn }) => {
        const id = findGoodsBySn(db, goodsSn)?.id
        if (!id) return []
        return { serialNo: `${storehouseId}-${goodsSn}`, ...readStock(db, [id], storehouseId)(id) }
      }),
)
