import type { Room } from '@/foundation/platform'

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
