import type { Room } from '@/foundation/platform'
import { ASSEMBLY, assemblyScreens } from './assembly/screens'
import { COUNT, countScreens } from './counts/screens'
import { pickingScreens } from './picking/screens'
import { STOCK_PRINTS } from './print/kinds'
import { queryScreens } from './queries/screens'
import { STORE_IN, STORE_OUT } from './storeDocuments/kinds'
import { storeDocumentScreens } from './storeDocuments/screens'
import { TRANSFER } from './transfers/kind'
import { transferScreens } from './transfers/screens'

export default {
  prints: STOCK_PRINTS,
  documentKinds: [ASSEMBLY, COUNT, TRANSFER, STORE_OUT, STORE_IN],
  screens: {
    ...assemblyScreens,
    ...countScreens,
    ...transferScreens,
    ...storeDocumentScreens,
    ...queryScreens,
    ...pickingScreens,
  },
} satisfies Room
