import type { Screens } from '@/foundation/platform'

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
