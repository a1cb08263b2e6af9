import type { Room } from '@/foundation/platform'
import { STOCK_PRINTS } from './print/kinds'
import { TRANSFER } from './transfers/kind'
import { transferScreens } from './transfers/screens'

export default {
  prints: STOCK_PRINTS,
  documentKinds: [TRANSFER],
  screens: { ...transferScreens },
} satisfies Room
