import type { Room } from '@/foundation/platform'
import type { PickListParams } from './types'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.storeOutListNew': PickListParams
    'eventmenu.storeOutSaleList': PickListParams
    'eventmenu.pickGoodsMain': { pickingTaskId: number }
  }
}

const pickList = () => import('./pickList/PickList.vue')

export const pickingScreens = {
  'eventmenu.storeOutListNew': { load: pickList, right: 'storeOutOrderView' },
  'eventmenu.storeOutSaleList': { load: pickList },
  'eventmenu.pickGoodsMain': { load: () => import('./pickTask/PickTask.vue'), needsParams: true },
} satisfies Room['screens']
