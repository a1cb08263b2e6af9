import type { Room } from '@/foundation/platform'
import type { ThirdPartyImport } from './types'

interface PaperParams {
  thirdPartyImport: ThirdPartyImport
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.aiScanStoreInOrder': Record<string, never>
    /** `isUpdate`: the result screen is open already, and reads the paper again by the new rules. */
    'eventmenu.aiScanStoreInOrderRuler': PaperParams & { isUpdate?: boolean }
    'eventmenu.aiScanStoreInOrderDetails': PaperParams
    'eventmenu.aiScanStoreInOrderDetailsNew': PaperParams
  }
}

const result = { load: () => import('./result/ImportResult.vue'), needsParams: true } as const

export default {
  screens: {
    'eventmenu.aiScanStoreInOrder': { load: () => import('./scan/RecognitionPage.vue') },
    'eventmenu.aiScanStoreInOrderRuler': {
      load: () => import('./ruler/MatchRules.vue'),
      needsParams: true,
    },
    'eventmenu.aiScanStoreInOrderDetails': result,
    'eventmenu.aiScanStoreInOrderDetailsNew': result,
  },
} satisfies Room
