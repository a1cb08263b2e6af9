import { OrderType } from '@/foundation/core/constants/orderType'
import type { Room } from '@/foundation/platform'
import type { Client, ClientPointRule, ClientTag } from './types'

export interface ClientEditParams {
  /** The client to change. Without it, one is added. */
  id?: number
  /** What a new client is called at first. */
  name?: string
  /** Hears of the saved client once the editor has been left. */
  onSaved?: (client: Client) => unknown
}

interface ClientDetailParams {
  id: number
  /** The tab to begin with, where the detail has tabs. */
  tabKey?: number
  lastBusinessTime?: number
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    /** With a tag, the list starts filtered by it. */
    'eventmenu.clientList': { tag?: ClientTag }
    'eventmenu.clientDetail': ClientDetailParams
    'eventmenu.newClientDetail': ClientDetailParams
    'eventmenu.clientEdit': ClientEditParams
    'eventmenu.clientLabel': Record<string, never>
    'eventmenu.clientPointList': Record<string, never>
    /** A new rule is stored already, and is deleted again when it is left unsaved. */
    'eventmenu.clientPointEdit': { rule: ClientPointRule; others: ClientPointRule[]; isNew?: true }
    'eventmenu.intelligentCard': object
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
    'eventmenu.clientDepositRecord': {
      oppositeSideId: number
      clientName: string
      /** As in her ledger. */
      clientBanlance?: number
    }
  }
}

const ofHerMoney = { right: 'clientFinanceManView', needsParams: true } as const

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
      load: () => import('./pointRules/ClientPointEdit.vue'),
      right: 'marketingManagement',
      needsParams: true,
    },
    'eventmenu.intelligentCard': { load: () => import('./card/IntelligentCard.vue') },
    'eventmenu.clientDebt': {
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
      load: async () => (await import('./fromContacts')).clientsFromContacts,
    },
  ],
  prints: [
    {
      orderType: OrderType.clientDebtBilling,
      loadSample: async () => (await import('./print/clientPrints')).layOutSampleStatement,
    },
    {
      orderType: OrderType.receiptOrder,
      loadDocument: async (sn, job) =>
        (await import('./print/clientPrints')).loadReceipt(sn, job.oppositeSideId),
      loadSample: async () => (await import('./print/clientPrints')).loadSampleReceipt(),
    },
  ],
} satisfies Room
