import type { Room } from '@/foundation/platform'
import type { Supplier } from './types'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.supplierList': object
    'eventmenu.supplierDetail': { id: number }
    'eventmenu.supplierEdit': {
      /** The supplier to change. Without it, one is added. */
      id?: number
      /** What a new supplier is called at first. */
      name?: string
      /** Hears of the saved supplier once the editor has been left. */
      onSaved?: (supplier: Supplier) => unknown
    }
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
    'eventmenu.supplierList': {
      load: () => import('./supplierList/SupplierList.vue'),
      right: 'purchase',
    },
    'eventmenu.supplierDetail': {
      load: () => import('./supplierDetail/SupplierDetail.vue'),
      right: 'purchase',
      needsParams: true,
    },
    'eventmenu.supplierEdit': {
      load: () => import('./supplierEdit/SupplierEdit.vue'),
      right: 'purchase',
    },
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
  contactImports: [
    {
      type: 'supplier',
      right: 'purchase',
      listState: 'eventmenu.supplierList',
      load: async () => (await import('./fromContacts')).suppliersFromContacts,
    },
  ],
} satisfies Room
