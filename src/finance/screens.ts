import type { Screens } from '@/platform'
import type { ReceiptReference } from './receiptApi'

declare module '@/platform/screens' {
  interface ScreenParams {
    'eventmenu.clientDebt': object
    'eventmenu.clientDebtDetail': {
      oppositeSideId: number
      clientName: string
      /** Shown until her balance has been read. */
      clientBanlance?: number
      /** A receipt for this order is opened at once. */
      detailOrdersSn?: string
      createTimeBegin?: number
      createTimeEnd?: number
    }
    'eventmenu.clientDepositRecord': { oppositeSideId: number; clientName: string }
    'eventmenu.financeRecordDetail': { item: ReceiptReference }
  }
}

const ofClient = { right: 'clientFinanceManView', needsParams: true } as const

export const financeScreens = {
  'eventmenu.clientDebt': {
    load: () => import('./clientDebt/ClientDebt.vue'),
    right: 'clientFinanceManView',
  },
  'eventmenu.clientDebtDetail': {
    load: () => import('./ledger/ClientDebtDetail.vue'),
    ...ofClient,
  },
  'eventmenu.clientDepositRecord': {
    load: () => import('./depositRecord/ClientDepositRecord.vue'),
    ...ofClient,
  },
  'eventmenu.financeRecordDetail': {
    load: () => import('./recordDetail/FinanceRecordDetail.vue'),
    ...ofClient,
  },
} satisfies Screens
