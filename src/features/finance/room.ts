import type { Room } from '@/foundation/platform'
import type { ReceiptReference } from '@/domain/ledger/receiptApi'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.financeRecordDetail': { item: ReceiptReference }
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
