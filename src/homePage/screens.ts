import type { Screens } from '@/platform'

declare module '@/platform/screens' {
  interface ScreenParams {
    'eventmenu.main': { isAutoLogin?: boolean; firstLogin?: boolean; isFromRegister?: boolean }
  }
}

export const homeScreens = {
  'eventmenu.main': { load: () => import('./main/HomeMain.vue') },
} satisfies Screens
