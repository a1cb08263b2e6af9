import type { Screens } from '@/platform'
import HomeMain from './main/HomeMain.vue'

declare module '@/platform/screens' {
  interface ScreenParams {
    'eventmenu.main': { isAutoLogin?: boolean; firstLogin?: boolean; isFromRegister?: boolean }
  }
}

export const homeScreens = {
  // Nearly every start ends here, so home comes with the app and not on demand.
  'eventmenu.main': { load: async () => ({ default: HomeMain }) },
} satisfies Screens
