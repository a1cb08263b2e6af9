import type { Room } from '@/foundation/platform'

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
