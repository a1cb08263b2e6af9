/*
 * Registers the account screens and one menu function with the platform. Each screen's component
 * is a dynamic import, so its code is fetched only when `load` is called.
 */
import wallet from '@phosphor-icons/core/duotone/wallet-duotone.svg?raw'
import { financeStatistics } from '@/foundation/core/constants/menuType'
import type { Room } from '@/foundation/platform'

/**
 * Spread into every screen below, so all of them ask for the same right.
 */
const ofAccounts = { right: 'financeManView' } as const

export default {
  screens: {
    'eventmenu.accountList': { load: () => import('./accountList/AccountList.vue'), ...ofAccounts },
    'eventmenu.accountDetailEdit': {
      // This screen cannot do without an id, whereas the edit screens open without one to create a
      // record.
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
  // prettier-ignore
  functions: [
    { key: 'ACCOUNTLIST', hashValue: '64', name: '结算账户', hint: '现金、银行', drawing: wallet, state: 'eventmenu.accountList', heading: financeStatistics, place: 830 },
  ],
} satisfies Room
