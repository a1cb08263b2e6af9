import type { Room } from '@/foundation/platform'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.accountList': object
    'eventmenu.accountDetailEdit': { id: number }
    'eventmenu.accountEdit': { id?: number }
    'eventmenu.accountItemList': object
    'eventmenu.accountItemEdit': { id?: number }
  }
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    accounts: undefined
    accountItems: undefined
  }
}

const ofAccounts = { right: 'financeManView' } as const

export default {
  screens: {
    'eventmenu.accountList': { load: () => import('./accountList/AccountList.vue'), ...ofAccounts },
    'eventmenu.accountDetailEdit': {
      load: () => import('./accountDetail/AccountDetail.vue'),
      ...ofAccounts,
      needsParams: true,
    },
    'eventmenu.accountEdit': { load: () => import('./accountEdit/AccountEdit.vue'), ...ofAccounts },
    'eventmenu.accountItemList': {
      load: () => import('./accountItems/AccountItemList.vue'),
      ...ofAccounts,
    },
    'eventmenu.accountItemEdit': {
      load: () => import('./accountItems/AccountItemEdit.vue'),
      ...ofAccounts,
    },
  },
} satisfies Room
