/*
 * Registers the import's screens and its menu entry, which opens the recognition page; a component
 * is fetched when its screen first needs it.
 */
import scan from '@phosphor-icons/core/duotone/scan-duotone.svg?raw'
import { purchaseBusiness } from '@/foundation/core/constants/menuType'
import type { Room } from '@/foundation/platform'

/**
 * Both detail states share this component: goToDetailPage opens the first for rows as they came,
 * the New one for rows made by match rules.
 */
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
  // prettier-ignore
  functions: [
    { key: 'AISCANSTOREINORDER', hashValue: '84', name: 'AI入库', hint: '拍供应商单据', drawing: scan, state: 'eventmenu.aiScanStoreInOrder', heading: purchaseBusiness, place: 110 },
  ],
} satisfies Room
