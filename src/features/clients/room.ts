/*
 * Declares what the client feature adds to the app: its screens with the rights they need, the
 * import from contacts, the printable papers and the entries of the function menu. Components and
 * print code are imported inside functions, so they load on first use rather than with this table.
 */
import identificationCard from '@phosphor-icons/core/duotone/identification-card-duotone.svg?raw'
import notebook from '@phosphor-icons/core/duotone/notebook-duotone.svg?raw'
import users from '@phosphor-icons/core/duotone/users-duotone.svg?raw'
import { baseMarketing, clientInfo } from '@/foundation/core/constants/menuType'
import { OrderType } from '@/foundation/core/constants/orderType'
import type { Room } from '@/foundation/platform'

/**
 * Shared by the two ledger screens that show one client's money; `as const` keeps the right a
 * literal type.
 */
const ofHerMoney = { right: 'clientFinanceManView', needsParams: true } as const

/**
 * `listState` and each `state` under `functions` repeat a key of `screens`, so renaming a screen
 * means changing them too.
 */
export default {
  screens: {
    'eventmenu.clientList': {
      load: () => import('./clientList/ClientList.vue'),
      right: 'clientView',
    },
    'eventmenu.clientDetail': {
      load: () => import('./clientDetail/ClassicClientDetail.vue'),
      right: 'clientView',
      needsParams: true,
    },
    'eventmenu.newClientDetail': {
      load: () => import('./clientDetail/TabbedClientDetail.vue'),
      right: 'clientView',
      needsParams: true,
    },
    'eventmenu.clientEdit': {
      load: () => import('./clientEdit/ClientEdit.vue'),
      // One screen serves both adding and editing: with an id it takes the right to edit, without
      // one the right to add.
      right: ({ id }) => (id ? 'clientEdit' : 'clientAdd'),
    },
    'eventmenu.clientLabel': {
      load: () => import('./tags/ClientLabel.vue'),
      right: 'clientTagView',
    },
    'eventmenu.clientPointList': {
      load: () => import('./pointRules/ClientPointList.vue'),
      right: 'marketingManagement',
    },
    'eventmenu.clientPointEdit': {
      // Needs its params because the rule and the other rules are handed over by the list.
      load: () => import('./pointRules/ClientPointEdit.vue'),
      right: 'marketingManagement',
      needsParams: true,
    },
    'eventmenu.intelligentCard': { load: () => import('./card/IntelligentCard.vue') },
    'eventmenu.clientDebt': {
      // Takes no params, unlike the detail screen below, as it is also opened straight from the
      // function menu.
      load: () => import('./debts/ClientDebt.vue'),
      right: 'clientFinanceManView',
    },
    'eventmenu.clientDebtDetail': {
      load: () => import('./ledger/ClientDebtDetail.vue'),
      ...ofHerMoney,
    },
    'eventmenu.clientDepositRecord': {
      load: () => import('./deposits/ClientDepositRecord.vue'),
      ...ofHerMoney,
    },
  },
  contactImports: [
    {
      type: 'client',
      right: 'clientAdd',
      listState: 'eventmenu.clientList',
      // Gives the function itself, not its result; the caller runs it.
      load: async () => (await import('./fromContacts')).clientsFromContacts,
    },
  ],
  prints: [
    {
      orderType: OrderType.clientDebtBilling,
      // Already a layout function, so it is handed over uncalled.
      loadSample: async () => (await import('./print/clientPrints')).layOutSampleStatement,
    },
    {
      orderType: OrderType.receiptOrder,
      // The id of the other side lets loadReceipt read the record itself when the printing reply
      // tells no amount.
      loadDocument: async (sn, job) =>
        (await import('./print/clientPrints')).loadReceipt(sn, job.oppositeSideId),
      // Called here, unlike the sample statement, because the sample receipt has to be fetched
      // first.
      loadSample: async () => (await import('./print/clientPrints')).loadSampleReceipt(),
    },
  ],
  // prettier-ignore
  functions: [
    { key: 'CLIENTMGMT', hashValue: '30', name: '客户管理', hint: '电话、地址', drawing: users, state: 'eventmenu.clientList', heading: clientInfo, place: 220 },
    { key: 'CLIENTMACC', hashValue: '31', name: '客户对账', hint: '查账、收欠款', drawing: notebook, state: 'eventmenu.clientDebt', heading: clientInfo, place: 230 },
    { key: 'INTELLIGENTCARD', hashValue: '46', name: '智能名片', hint: '分享我的名片', drawing: identificationCard, state: 'eventmenu.intelligentCard', heading: baseMarketing, place: 380 },
  ],
} satisfies Room
