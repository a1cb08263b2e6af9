import type { Room } from '@/foundation/platform'
import { cardScreens } from './cardScreens'
import { crowdScreens } from './crowdScreens'

export default {
  screens: {
    ...cardScreens,
    ...crowdScreens,
  },
} satisfies Room
