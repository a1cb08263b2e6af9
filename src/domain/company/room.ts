import type { Room } from '@/foundation/platform'
import { hideUnusedEntrances } from './entrances'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.storeHouseList': object
    'eventmenu.storeHouseEdit': { id?: number }
  }
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    storehouses: undefined
  }
}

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
