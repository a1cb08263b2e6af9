import type { Room } from '@/foundation/platform'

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
