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
