import { getUserAccResource } from '@/foundation/core/appContext'
import type { Room } from '@/foundation/platform'

export interface StoreListParams {
  orderNo?: string
  /** With any status the list opens on the done documents. */
  status?: number | null
  clientObj?: { id: number; clientName: string }
}

export interface StoreDetailParams {
  orderNo: string
  /** 9 for a revoked pending document. */
  status?: number
  /** Whom a store-out serves. The document itself may not say. */
  clientId?: number
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.storeOutList': StoreListParams
    'eventmenu.storeInList': StoreListParams
    'eventmenu.storeOutOrderEdit': { orderNo: string }
    'eventmenu.storeInOrderEdit': { orderNo: string }
    'eventmenu.storeOutOrderDetail': StoreDetailParams
    'eventmenu.storeInOrderDetail': StoreDetailParams
  }
}

const list = { load: () => import('./storeList/StoreList.vue') }
const editor = { load: () => import('./storeEdit/StoreEdit.vue'), needsParams: true as const }
const detail = { load: () => import('./storeDetail/StoreDetail.vue'), needsParams: true as const }

/** Whoever may store goods out or in reaches what waits; the back end judges what else she sees. */
const out = {
  right: () =>
    getUserAccResource('storeOutOrderApproval') ? undefined : ('storeOutOrderView' as const),
}
const into = {
  right: () =>
    getUserAccResource('storeInOrderApproval') ? undefined : ('storeInOrderView' as const),
}

export const storeDocumentScreens = {
  'eventmenu.storeOutList': { ...list, ...out },
  'eventmenu.storeInList': { ...list, ...into },
  'eventmenu.storeOutOrderEdit': { ...editor, ...out },
  'eventmenu.storeInOrderEdit': { ...editor, ...into },
  'eventmenu.storeOutOrderDetail': { ...detail, ...out },
  'eventmenu.storeInOrderDetail': { ...detail, ...into },
} satisfies Room['screens']
