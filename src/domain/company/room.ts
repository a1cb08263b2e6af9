import type { Room } from '@/foundation/platform'
import { hideUnusedEntrances } from './entrances'

export default {
  afterLogin: [hideUnusedEntrances],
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
} satisfies Room
