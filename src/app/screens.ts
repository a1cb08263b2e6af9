import { commonScreens } from '@/commonModule/screens'
import { homeScreens } from '@/homePage/screens'
import type { Screens } from '@/platform'
import { startupScreens } from '@/startup/screens'

export const allScreens: Required<Screens> = {
  ...commonScreens,
  ...startupScreens,
  ...homeScreens,
}
