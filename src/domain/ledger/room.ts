/*
 * Registers the ledger's screens with the platform: the parameters each takes, the right it needs
 * and the component it loads on demand. The names in `ScreenParams` and under `screens` must
 * match.
 */
import type { Room } from '@/foundation/platform'

declare module '@/foundation/platform/screens' {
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
  }
}

/**
 * Both screens of a single client need her id and name, so they cannot be opened without
 * parameters. `as const` keeps the right a literal type.
 */
const ofClient = { right: 'clientFinanceManView', needsParams: true } as const

export default {
  screens: {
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
  },
} satisfies Room
