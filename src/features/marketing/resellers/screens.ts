/*
 * Ties two reseller screens to components that are loaded on demand and to the right each asks
 * for; the order detail also needs parameters.
 */
import { getUserAccResource } from '@/foundation/core/appContext'
import type { Screens } from '@/foundation/platform'
import { RESELLER_RIGHTS } from './rights'

/**
 * Access to the first screen is worked out on each call, not at import.
 */
export const resellerScreens = {
  'eventmenu.brdDistribution': {
    load: () => import('./ResellerScreen.vue'),
    // Either of its halves is reason enough to come.
    right: () =>
      getUserAccResource(RESELLER_RIGHTS.ruleView) ? undefined : RESELLER_RIGHTS.listView,
  },
  'eventmenu.brdDistributionDetail': {
    load: () => import('./orderDetail/ResellerOrderDetail.vue'),
    right: RESELLER_RIGHTS.listView,
    needsParams: true,
  },
} satisfies Screens
