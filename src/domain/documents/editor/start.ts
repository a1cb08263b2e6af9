import type { Backup } from './backup'

/** What an editor is opened on: nothing yet, the lines of another document, or a saved one. */
export type Start = { is: 'new' } | { is: 'copy' } | { is: 'saved'; ordersSn: string }

export function startOf(ordersSn?: string, copied?: unknown): Start {
  if (ordersSn) return { is: 'saved', ordersSn }
  return { is: copied ? 'copy' : 'new' }
}

/**
 * Whether the user is asked about this unsaved work before she begins. A copy would give way to it, so
 * she is asked with the next new document, unless somebody may have paid for it.
 */
export function isOffered({ saved, isCharged }: Partial<Backup>, start: Start): boolean {
  if (start.is === 'saved') return saved?.ordersSn === start.ordersSn
  return start.is === 'new' || !!isCharged
}
