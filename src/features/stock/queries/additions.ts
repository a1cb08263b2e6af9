/*
 * Adds the parameters of the stock query screens to the platform's `ScreenParams` by declaration
 * merging, so it exists for the type checker alone. The imports make it a module, without which
 * `declare module` would declare the path anew instead of extending it.
 */
import type { NamedGoods } from '@/domain/goods/types/list'
import type { StorageLocation } from '../locations/types'
import type { StockSearchParams, StockWarningParams } from './types'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.stockSearch': StockSearchParams
    'eventmenu.stockWarnList': StockWarningParams
    'eventmenu.serialNoList': object
    'eventmenu.batchQuery': { goodsSn?: string }
    'eventmenu.batchFlow': object
    'eventmenu.goodStoreQuery': {
      goods?: NamedGoods & { storehouseId?: number }
    }
    'eventmenu.goodsStoreRecord': object
    'eventmenu.storageLocationList': object
    'eventmenu.storageLocationDetail': { storageLocationItem: StorageLocation }
  }
}
