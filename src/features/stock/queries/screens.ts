/*
 * Maps the screen names of the stock queries to their components and the right each one asks for.
 * The components are imported inside functions, so their code is loaded only when a screen is
 * opened.
 */
import type { Room } from '@/foundation/platform'

const right = 'goodsStoredView'

/**
 * The satisfies check compares the entries with Room but keeps the exact keys, which a type
 * annotation would widen.
 */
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
    // This screen shows the goods of one location, so it cannot open without parameters.
    load: () => import('../locations/LocationGoods.vue'),
    right: 'storehouseMan',
    needsParams: true,
  },
} satisfies Room['screens']
