import type { Room } from '@/foundation/platform'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.supplierAcc': object
    'eventmenu.supplierDebtDetail': {
      oppositeSideId: number
      supplierName: string
      /** Shown until it has been read. */
      balance?: number
    }
  }
}

export default {
  screens: {
    'eventmenu.supplierAcc': {
      load: () => import('./debts/SupplierDebt.vue'),
      right: 'supplierFinanceManView',
    },
    'eventmenu.supplierDebtDetail': {
      load: () => import('./ledger/SupplierDebtDetail.vue'),
      right: 'supplierFinanceManView',
      needsParams: true,
    },
  },
} satisfies Room
