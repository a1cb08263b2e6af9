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
      right({ item: { businessSn } }) {
        if (businessSn.includes('JZ')) return 'financeManView'
        return businessSn.includes('FK') ? 'supplierFinanceManView' : 'clientFinanceManView'
      },
      needsParams: true,
    },
  },
} satisfies Room
