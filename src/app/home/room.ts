import type { Room } from '@/foundation/platform'
import HomeMain from './main/HomeMain.vue'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.main': { isAutoLogin?: boolean; firstLogin?: boolean; isFromRegister?: boolean }
    'eventmenu.mainUserDefined': object
  }
}

export default {
  screens: {
    // Nearly every start ends here, so home comes with the app and not on demand.
    'eventmenu.main': { load: async () => ({ default: HomeMain }) },
    'eventmenu.mainUserDefined': { load: () => import('./functions/AllFunctions.vue') },
  },
} satisfies Room
