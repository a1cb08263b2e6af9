/*
 * Maps the names of the entry screens to dynamic imports, so that a component is fetched when its
 * load is called. The satisfies clause checks the table against Room while keeping the literal
 * screen names in its type.
 */
import type { Room } from '@/foundation/platform'

/**
 * Exported so that runApp can load this screen ahead of need.
 */
export const loadSignIn = () => import('./signIn/SignIn.vue')

/**
 * One component serves both gestureLock and gestureUnLock, which differ here only in isOpen.
 */
export const loadGestureLock = () => import('./gesture/GestureLockScreen.vue')

export default {
  screens: {
    tutorial: { load: () => import('./tutorial/TutorialGuide.vue'), isOpen: true },
    gestureLock: { load: loadGestureLock, needsParams: true },
    gestureUnLock: { load: loadGestureLock, isOpen: true, needsParams: true },
    signin: { load: loadSignIn, isOpen: true },
    register: { load: () => import('./registration/RegisterByCode.vue'), isOpen: true },
    registerOneClick: { load: () => import('./registration/RegisterOneClick.vue'), isOpen: true },
    registerInfo: {
      load: () => import('./registration/RegisterInfo.vue'),
      isOpen: true,
      needsParams: true,
    },
    findPassword: { load: () => import('./recovery/FindPassword.vue'), isOpen: true },
    resetPassword: { load: () => import('./recovery/ResetPassword.vue'), isOpen: true },
  },
} satisfies Room
