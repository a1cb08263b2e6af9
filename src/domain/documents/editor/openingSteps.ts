import { RequestError } from '@/foundation/core/http'
import { toDayjs } from '@/foundation/core/time/dates'
import type { Backup } from './backup'
import type { SavedDocument } from './types'

/** The document that a backup holds changes to, unless it has been deleted or saved again since. */
export async function loadUnchanged<Loaded extends { order: SavedDocument }>(
  { ordersSn, optimisticLockVersion }: NonNullable<Backup['saved']>,
  load: (ordersSn: string) => Promise<Loaded>,
): Promise<Loaded | undefined> {
  try {
    const loaded = await load(ordersSn)
    return loaded.order.optimisticLockVersion === optimisticLockVersion ? loaded : undefined
  } catch (error) {
    if (error instanceof RequestError && error.kind === 'refused') return undefined
    throw error
  }
}

/** A new document that was for the day on which it was begun is for today now. */
export function restoredHeader({ header, keptAt, saved }: Backup, now: number): Backup['header'] {
  const movesToToday = !saved && toDayjs(keptAt).isSame(header.businessTime, 'day')
  return movesToToday ? { ...header, businessTime: now } : header
}
