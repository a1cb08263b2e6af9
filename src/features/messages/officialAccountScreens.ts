import type { Screens } from '@/foundation/platform'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.authorizationProcess': object
  }
}

export const officialAccountScreens = {
  'eventmenu.authorizationProcess': {
    load: () => import('./officialAccount/authorization/AuthorizationProcess.vue'),
    right: 'marketingManagementEdit',
  },
} satisfies Screens
