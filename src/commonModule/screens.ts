/*
 * Declares the scanner pairing screen, which takes no parameters and is loaded on demand.
 */
import type { Screens } from '@/platform'

declare module '@/platform/screens' {
  interface ScreenParams {
    'eventmenu.scaner': Record<string, never>
  }
}

export const commonScreens = {
  'eventmenu.scaner': { load: () => import('./bluetooth/pairing/BluetoothScaner.vue') },
} satisfies Screens
