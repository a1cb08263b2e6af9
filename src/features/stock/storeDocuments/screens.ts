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

/** Whoever may store goods out or in reaches what waits, so the back end judges who sees that. */
export const storeDocumentScreens = {
  'eventmenu.storeOutList': list,
  'eventmenu.storeInList': list,
  'eventmenu.storeOutOrderEdit': editor,
  'eventmenu.storeInOrderEdit': editor,
  'eventmenu.storeOutOrderDetail': detail,
  'eventmenu.storeInOrderDetail': detail,
} satisfies Room['screens']
