import type { Screens } from '@/foundation/platform'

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

/** One shift hands its goods to the next. */
export const shiftScreens = {
  'eventmenu.changeShifts': {
    load: () => import('./changeShifts/ChangeShifts.vue'),
    right: 'sale',
  },
  'eventmenu.trainReconciliation': {
    load: () => import('./reconciliation/TrainReconciliation.vue'),
    right: 'sale',
  },
} satisfies Screens
