import type { Room } from '@/foundation/platform'
import type { StorageLocation } from '../locations/types'
import type { NamedGoods } from '@/domain/goods/pickers'
import type { StockWarningParams } from './types'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.stockSearch': object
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

const right = 'goodsStoredView'

export const queryScreens = {
  'eventmenu.stockSearch': { load: () => import('./stockSearch/StockSearch.vue'), right },
  'eventmenu.stockWarnList': { load: () => import('./stockWarnings/StockWarnings.vue'), right },
  'eventmenu.serialNoList': { load: () => import('./serialNos/SerialNoList.vue') },
  'eventmenu.batchQuery': { load: () => import('./batchStock/BatchStock.vue'), right },
  'eventmenu.batchFlow': { load: () => import('./batchFlow/BatchFlow.vue'), right },
  'eventmenu.goodStoreQuery': { load: () => import('../journal/StockJournal.vue'), right },
  'eventmenu.goodsStoreRecord': { load: () => import('../journal/JournalSettings.vue'), right },
  'eventmenu.storageLocationList': {
    load: () => import('../locations/LocationList.vue'),
    right: 'storehouseMan',
  },
  'eventmenu.storageLocationDetail': {
    load: () => import('../locations/LocationGoods.vue'),
    right: 'storehouseMan',
    needsParams: true,
  },
} satisfies Room['screens']
