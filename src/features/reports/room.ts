import type { Room } from '@/foundation/platform'
import { overviewScreens } from './overviewScreens'
import { profitScreens } from './profit/screens'
import { shiftScreens } from './shifts/screens'

export default {
  screens: { ...overviewScreens, ...profitScreens, ...shiftScreens },
} satisfies Room
