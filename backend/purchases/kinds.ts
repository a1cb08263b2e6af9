import type { Right } from '@/foundation/core/constants/rights'

export type PurchaseKind = 'purchase' | 'purchaseReturn'

export const RIGHTS = {
  purchase: { view: 'purchase', edit: 'purchaseOrderEdit', print: 'purchaseOrderPrint' },
  purchaseReturn: {
    view: 'purchaseRejectOrderView',
    edit: 'purchaseRejectOrderEdit',
    print: 'purchaseRejectOrderPrint',
  },
} as const satisfies Record<PurchaseKind, Record<string, Right>>

/** The books keep what the shop pays below 0; the app shows both kinds' amounts above 0. */
export const signOf = (kind: string) => (kind === 'purchase' ? -1 : 1)
