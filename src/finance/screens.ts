/*
 * Describes the finance screens in two places that must agree: the parameters that each one takes,
 * and the table of how it is loaded and which right it names. The keys are the same in both.
 * `satisfies` checks the table against `Screens` and still keeps its exact type.
 */
import type { Screens } from '@/platform'
import type { ReceiptReference } from './receiptApi'

/**
 * These entries merge into the platform's own interface, so a new screen needs one here as well as
 * in the table below.
 */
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
    'eventmenu.accountList': object
    'eventmenu.accountDetailEdit': { id: number }
    'eventmenu.accountEdit': { id?: number }
    'eventmenu.accountItemList': object
    'eventmenu.accountItemEdit': { id?: number }
  }
}

/**
 * `as const` keeps `needsParams` the literal `true`; otherwise it would widen to `boolean` before
 * it is spread into the table.
 */
const ofClient = { right: 'clientFinanceManView', needsParams: true } as const
const ofAccounts = { right: 'financeManView' }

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
  'eventmenu.accountList': { load: () => import('./accounts/AccountList.vue'), ...ofAccounts },
  'eventmenu.accountDetailEdit': {
    // The `id` of this screen is required, while the other two edit screens can open without one.
    // So `needsParams` stands here and not in `ofAccounts`.
    load: () => import('./accounts/AccountDetailEdit.vue'),
    ...ofAccounts,
    needsParams: true,
  },
  'eventmenu.accountEdit': { load: () => import('./accounts/AccountEdit.vue'), ...ofAccounts },
  'eventmenu.accountItemList': {
    load: () => import('./accountItems/AccountItemList.vue'),
    ...ofAccounts,
  },
  'eventmenu.accountItemEdit': {
    load: () => import('./accountItems/AccountItemEdit.vue'),
    ...ofAccounts,
  },
} satisfies Screens
