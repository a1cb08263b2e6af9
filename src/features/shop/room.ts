import type { Room } from '@/foundation/platform'
import { goodsScreens } from './goodsScreens'
import { settingsScreens } from './settingsScreens'

export default {
  screens: { ...goodsScreens, ...settingsScreens },
} satisfies Room
