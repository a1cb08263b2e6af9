import type { Room } from '@/foundation/platform'
import type { MoneyReference } from '@/domain/ledger/partyKind'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.financeRecordDetail': { item: MoneyReference }
  }
}

export default {
  screens: {
    'eventmenu.financeRecordDetail': {
      load: () => import('./recordDetail/FinanceRecordDetail.vue'),
      right: 'clientFinanceManView',
      needsParams: true,
    },
  },
} satisfies Room
