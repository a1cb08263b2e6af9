import type { Screens } from '@/foundation/platform'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.marketingCenter': object
    'eventmenu.salePeopleDetail': { id: number; name: string }
  }
}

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
