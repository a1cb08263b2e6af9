import { defineWindow } from '@/foundation/platform'
import type { DocumentKind } from '../kinds'

const openWindow = defineWindow(() => import('./OrderNotes.vue'))

/** The notes that colleagues have left on a saved order. Settles when the window is closed. */
export const openOrderNotes = (ordersSn: string, kind: DocumentKind) =>
  openWindow({ ordersSn, kind })
