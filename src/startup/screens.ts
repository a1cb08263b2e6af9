import type { Screens } from '@/platform'

declare module '@/platform/screens' {
  interface ScreenParams {
    signin: { cellphone?: string; areaCode?: string }
    'eventmenu.commonIFrame': { title?: string; currentUrl: string }
  }
}

export const startupScreens = {
  signin: { load: () => import('./signIn/SignIn.vue'), isOpen: true },
  'eventmenu.commonIFrame': {
    load: () => import('./commonIFrame/CommonIFrame.vue'),
    // The terms and the privacy policy are read before signing in.
    isOpen: true,
    needsParams: true,
  },
} satisfies Screens
