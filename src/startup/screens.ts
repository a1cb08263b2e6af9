import type { Screens } from '@/platform'

declare module '@/platform/screens' {
  interface ScreenParams {
    'eventmenu.commonIFrame': { title?: string; currentUrl: string }
  }
}

export const startupScreens = {
  'eventmenu.commonIFrame': {
    load: () => import('./commonIFrame/CommonIFrame.vue'),
    // The terms and the privacy policy are read before signing in.
    isOpen: true,
    needsParams: true,
  },
} satisfies Screens
