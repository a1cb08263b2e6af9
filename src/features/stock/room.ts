import type { Room } from '@/foundation/platform'
import { ASSEMBLY, assemblyScreens } from './assembly/screens'
import { COUNT, countScreens } from './counts/screens'
import { pickingScreens } from './picking/screens'
import { STOCK_PRINTS } from './print/kinds'
import { queryScreens } from './queries/screens'
import { TRANSFER } from './transfers/kind'
import { transferScreens } from './transfers/screens'

export default {
  prints: STOCK_PRINTS,
  documentKinds: [ASSEMBLY, COUNT, TRANSFER],
  screens: {
    ...assemblyScreens,
    ...countScreens,
    ...transferScreens,
    ...queryScreens,
    ...pickingScreens,
  },
} satisfies Room
