/*
 * Adds the picking screens with their parameters, and the stale mark for picks, to the platform's
 * types by declaration merging.
 */
import type { PickListParams } from './types'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.storeOutListNew': PickListParams
    'eventmenu.storeOutSaleList': PickListParams
    'eventmenu.pickGoodsMain': { pickingTaskId: number }
  }
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    picks: undefined
  }
}
