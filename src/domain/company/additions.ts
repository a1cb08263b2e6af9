declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.storeHouseList': object
    'eventmenu.storeHouseEdit': { id?: number }
  }
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** A store was added, changed or deleted. */
    stores: undefined
    storehouses: undefined
  }
}

export {}
