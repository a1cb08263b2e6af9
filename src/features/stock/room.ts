import type { Room } from '@/foundation/platform'
import { COUNT, countScreens } from './counts/screens'
import { STOCK_PRINTS } from './print/kinds'
import { TRANSFER } from './transfers/kind'
import { transferScreens } from './transfers/screens'

export default {
  prints: STOCK_PRINTS,
  documentKinds: [COUNT, TRANSFER],
  screens: { ...countScreens, ...transferScreens },
} satisfies Room
