import type { Room } from '@/foundation/platform'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    gestureLock: { type: 'set' | 'reset' | 'clear' }
    gestureUnLock: { onUnlocked: () => void }
    tutorial: Record<string, never>
    signin: { cellphone?: string; areaCode?: string }
  }
}

export const loadSignIn = () => import('./signIn/SignIn.vue')
export const loadGestureLock = () => import('./gesture/GestureLockScreen.vue')

export default {
  screens: {
    tutorial: { load: () => import('./tutorial/TutorialGuide.vue'), isOpen: true },
    gestureLock: { load: loadGestureLock, needsParams: true },
    gestureUnLock: { load: loadGestureLock, isOpen: true, needsParams: true },
    signin: { load: loadSignIn, isOpen: true },
  },
} satisfies Room
