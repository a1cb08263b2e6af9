import type { Room } from '@/foundation/platform'
import { STOCK_PRINTS } from './print/kinds'

export default {
  prints: STOCK_PRINTS,
  screens: {},
} satisfies Room
