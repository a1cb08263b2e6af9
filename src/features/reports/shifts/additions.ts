declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.changeShifts': object
    'eventmenu.trainReconciliation': object
  }
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** A shift was taken over or handed over. */
    shifts: undefined
  }
}

export {}
