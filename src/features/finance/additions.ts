/*
 * Adds the finance screens' parameters to `ScreenParams` and a receipt to `PrintJob`, for the type
 * checker alone. The imports matter beyond their types: they make this a module, and only there
 * does `declare module` extend an existing module instead of declaring a new one.
 */
import type { MoneyReference } from '@/domain/ledger/partyKind'
import type { Named } from '@/domain/ledger/types'
import type { FastReceipt, FlowParams } from './types'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.accountFinanceList': {
      accountId?: number
      /** Goes on to this account's flow at once. */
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
    'eventmenu.cash': object
    'eventmenu.cashHistory': object
    'eventmenu.posManage': object
    'eventmenu.weChatPublic': object
    'eventmenu.financeRecordDetail': { item: MoneyReference }
  }
}

/**
 * The field is optional, so print jobs from elsewhere stay valid without it.
 */
declare module '@/domain/printing/types' {
  interface PrintJob {
    fastReceipt?: FastReceipt
  }
}
