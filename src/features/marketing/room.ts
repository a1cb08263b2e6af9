import type { Room } from '@/foundation/platform'
import { crowdScreens } from './crowdScreens'

export default {
  screens: { ...crowdScreens },
} satisfies Room
