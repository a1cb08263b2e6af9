/*
 * Registers the spec list screen, loaded on demand and tied to the right 'goodsManView'.
 */
import type { Screens } from '@/platform'

declare module '@/platform/screens' {
  interface ScreenParams {
    'eventmenu.specList': object
  }
}

export const specScreens = {
  'eventmenu.specList': { load: () => import('./specList/SpecList.vue'), right: 'goodsManView' },
} satisfies Screens
