/*
 * Registers the warehouse list and editor screens, each loaded by a dynamic import and tied to the
 * `storehouseMan` right, plus one menu entry. The entry's `state` repeats the list screen's key,
 * so the two must change together.
 */
import warehouse from '@phosphor-icons/core/duotone/warehouse-duotone.svg?raw'
import { storeInfo } from '@/foundation/core/constants/menuType'
import type { Room } from '@/foundation/platform'

export default {
  screens: {
    'eventmenu.storeHouseList': {
      load: () => import('./storehouses/StorehouseList.vue'),
      right: 'storehouseMan',
    },
    'eventmenu.storeHouseEdit': {
      load: () => import('./storehouses/StorehouseEdit.vue'),
      right: 'storehouseMan',
    },
  },
  // prettier-ignore
  functions: [
    { key: 'STOREHOUSEMGMT', hashValue: '57', name: '仓库管理', hint: '各个仓库', drawing: warehouse, state: 'eventmenu.storeHouseList', heading: storeInfo, place: 520 },
  ],
} satisfies Room
