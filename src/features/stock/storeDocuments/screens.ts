/*
 * Ties the names of the store document screens to components loaded on demand and to the right
 * each asks for. Out and in share the same three components, so a component can tell its direction
 * only by the screen's name.
 */
import { getUserAccResource } from '@/foundation/core/appContext'
import type { Room } from '@/foundation/platform'

const list = { load: () => import('./storeList/StoreList.vue') }

const editor = { load: () => import('./storeEdit/StoreEdit.vue'), needsParams: true as const }

const detail = { load: () => import('./storeDetail/StoreDetail.vue'), needsParams: true as const }

/** Whoever may store goods out or in reaches what waits; the back end judges what else she sees. */
const out = {
  // Worked out when asked. Undefined names no further right, for whoever may approve.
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
