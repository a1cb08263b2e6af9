import type { Room } from '@/foundation/platform'
import type { PhonePre } from './phoneForm/usePhoneForm'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    gestureLock: { type: 'set' | 'reset' | 'clear' }
    gestureUnLock: { onUnlocked: () => void }
    tutorial: Record<string, never>
    /** `isSignIn`: she came to register, but the number has an account. */
    signin: { cellphone?: string; areaCode?: string; isSignIn?: boolean }
    /** `isFromEx`: she comes from the demonstration shop. */
    register: { phonePre?: PhonePre | null; isFromEx?: boolean }
    registerOneClick: Record<string, never>
    registerInfo: { phoneNumber: string; type?: 'oneClickRegistration' }
    findPassword: Record<string, never>
    resetPassword: Record<string, never>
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
