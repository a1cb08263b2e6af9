import { defineWindow } from '@/foundation/platform'
import { type OrderKind, SALE } from '../orderKinds'

const openWindow = defineWindow(() => import('./OrderNotes.vue'))

/** The notes that colleagues have left on a saved order. Settles when the window is closed. */
export const openOrderNotes = (ordersSn: string, kind: OrderKind = SALE) =>
  openWindow({ ordersSn, kind })
