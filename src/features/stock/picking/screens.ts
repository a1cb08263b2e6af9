/*
 * Maps the menu entries of picking to components that load when asked for; both store-out lists
 * open the same one.
 */
import type { Room } from '@/foundation/platform'

const pickList = () => import('./pickList/PickList.vue')

export const pickingScreens = {
  'eventmenu.storeOutListNew': { load: pickList, right: 'storeOutOrderView' },
  'eventmenu.storeOutSaleList': { load: pickList },
  'eventmenu.pickGoodsMain': { load: () => import('./pickTask/PickTask.vue'), needsParams: true },
} satisfies Room['screens']
