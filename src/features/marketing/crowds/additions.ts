declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.marketingCenter': object
    'eventmenu.salePeopleDetail': { id: number; name: string }
  }
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** A client crowd was saved, reset or deleted. */
    crowds: undefined
  }
}

export {}
