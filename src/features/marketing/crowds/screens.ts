/*
 * Maps the crowd list and the crowd detail to components loaded on demand, both behind the same
 * right.
 */
import type { Screens } from '@/foundation/platform'

export const crowdScreens = {
  'eventmenu.marketingCenter': {
    load: () => import('./crowdList/CrowdList.vue'),
    right: 'marketingManagement',
  },
  'eventmenu.salePeopleDetail': {
    load: () => import('./crowdDetail/CrowdDetail.vue'),
    right: 'marketingManagement',
    needsParams: true,
  },
} satisfies Screens
