import type { Room } from '@/foundation/platform'
import { goodsScreens } from './goodsScreens'
import { settingsScreens } from './settingsScreens'

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** The micro-shop's goods: their state, settings, pictures or videos. */
    shopGoods: undefined
  }
}

export default {
  screens: { ...goodsScreens, ...settingsScreens },
} satisfies Room
