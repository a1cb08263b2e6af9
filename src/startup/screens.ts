import type { Screens } from '@/platform'

declare module '@/platform/screens' {
  interface ScreenParams {
    gestureLock: { type: 'set' | 'reset' | 'clear' }
    gestureUnLock: { onUnlocked: () => void }
    signin: { cellphone?: string; areaCode?: string }
    'eventmenu.commonIFrame': { title?: string; currentUrl: string }
  }
}

const loadGestureLock = () => import('./gesture/GestureLockScreen.vue')

export const startupScreens = {
  gestureLock: { load: loadGestureLock, needsParams: true },
  gestureUnLock: { load: loadGestureLock, isOpen: true, needsParams: true },
  signin: { load: () => import('./signIn/SignIn.vue'), isOpen: true },
  'eventmenu.commonIFrame': {
    load: () => import('./commonIFrame/CommonIFrame.vue'),
    // The terms and the privacy policy are read before signing in.
    isOpen: true,
    needsParams: true,
  },
} satisfies Screens
