import type { Room } from '@/foundation/platform'
import type { MoneyReference } from '@/domain/ledger/partyKind'
import type { Named } from '@/domain/ledger/types'
import type { FlowParams } from './types'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.accountFinanceList': {
      accountId?: number
      /** Goes on to this account's flow at once. @awaitsCaller */
      toAccountFinanceRecord?: {
        accountId: number
        accountName: string
        beginTime?: number
        endTime?: number
      }
    }
    'eventmenu.accountFinanceRecord': FlowParams
    /** `accounts` is the one that the money leaves. */
    'eventmenu.accountTransfer': { accounts?: Named }
    'eventmenu.proxyCollection': object
    'eventmenu.financeRecordDetail': { item: MoneyReference }
  }
}

export default {
  screens: {
    'eventmenu.accountFinanceList': {
      load: () => import('./summary/AccountFinanceList.vue'),
      right: 'financeManView',
    },
    'eventmenu.accountFinanceRecord': {
      load: () => import('./flow/AccountFinanceRecord.vue'),
      right: 'financeManView',
    },
    'eventmenu.accountTransfer': {
      load: () => import('./transfers/AccountTransfer.vue'),
      right: 'financeManChargeEdit',
    },
    'eventmenu.proxyCollection': {
      load: () => import('./proxy/ProxyCollection.vue'),
      right: 'proxyAccountCashView',
    },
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
