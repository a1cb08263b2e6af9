/*
 * Registers the supplier screens, the import from contacts and two functions with the platform,
 * each screen and the import with the right it asks for. The views and the import are fetched by
 * dynamic import when their load is called, so they need not be loaded with this table. The state
 * names are the ones passed to go elsewhere and must be changed together with those calls.
 */
import handCoins from '@phosphor-icons/core/duotone/hand-coins-duotone.svg?raw'
import truck from '@phosphor-icons/core/duotone/truck-duotone.svg?raw'
import { supplierInfo } from '@/foundation/core/constants/menuType'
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
      // It is not marked as needing params, because the list opens it with none for a new
      // supplier.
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
      // Loaders of screens hand over the whole module, this one the function itself.
      load: async () => (await import('./fromContacts')).suppliersFromContacts,
    },
  ],
  // prettier-ignore
  functions: [
    { key: 'SUPPLIERMGMT', hashValue: '15', name: '供应商管理', hint: '电话、折扣', drawing: truck, state: 'eventmenu.supplierList', heading: supplierInfo, place: 120 },
    { key: 'SUPPLIERACC', hashValue: '16', name: '供应商对账', hint: '查账、付货款', drawing: handCoins, state: 'eventmenu.supplierAcc', heading: supplierInfo, place: 130 },
  ],
} satisfies Room
