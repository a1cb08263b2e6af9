/*
 * Lists the screens around signing in, the gesture lock, the tutorial and embedded pages, with
 * their parameters. Those marked isOpen can be shown without a signed-in user. Setting and
 * unlocking a gesture share one component but differ here: only unlocking is open.
 */
import type { Screens } from '@/platform'
import type { SubAppEntry } from './navigation/homeTextile'

declare module '@/platform/screens' {
  interface ScreenParams {
    gestureLock: { type: 'set' | 'reset' | 'clear' }
    gestureUnLock: { onUnlocked: () => void }
    tutorial: Record<string, never>
    'eventmenu.sub_saleOrderEdit': SubAppEntry
    'eventmenu.sub_saleOrderDetail': SubAppEntry
    signin: { cellphone?: string; areaCode?: string }
    'eventmenu.commonIFrame': { title?: string; currentUrl: string }
  }
}

/**
 * The two loaders are exported so that startup can fetch the same components ahead of their first
 * use.
 */
export const loadSignIn = () => import('./signIn/SignIn.vue')
export const loadGestureLock = () => import('./gesture/GestureLockScreen.vue')

/**
 * Both order states lead to the same page, which depends on its parameters to tell what to show.
 */
const subAppOrderPage = {
  load: () => import('./navigation/SubAppOrderPage.vue'),
  needsParams: true,
} as const

export const startupScreens = {
  tutorial: { load: () => import('./tutorial/TutorialGuide.vue'), isOpen: true },
  gestureLock: { load: loadGestureLock, needsParams: true },
  gestureUnLock: { load: loadGestureLock, isOpen: true, needsParams: true },
  signin: { load: loadSignIn, isOpen: true },
  'eventmenu.commonIFrame': {
    load: () => import('./commonIFrame/CommonIFrame.vue'),
    // The terms and the privacy policy are read before signing in.
    isOpen: true,
    needsParams: true,
  },
  'eventmenu.sub_saleOrderEdit': subAppOrderPage,
  'eventmenu.sub_saleOrderDetail': subAppOrderPage,
} satisfies Screens
