import { RequestError, type SaveKeys, settleTicket } from '@/foundation/core/http'
import { ORDER_STATE } from '../types'
import type { EditorKind, SavedDocument } from './types'

/** Nothing where the document is gone, or the user may not read it. */
export async function findState(kind: Pick<EditorKind, 'getState'>, ordersSn: string) {
  try {
    return await kind.getState(ordersSn)
  } catch (error) {
    if (error instanceof RequestError && error.kind === 'refused') return undefined
    throw error
  }
}

/**
 * What has been booked under a document's key already: by an attempt that lost its answer, before
 * the page was killed, or in another tab. A save's reply does not tell a draft from a completed
 * document, so that is read; where the user may not read it, `wasDraft` holds.
 */
export async function findBooked<Saved extends SavedDocument>(
  kind: EditorKind<Saved>,
  keys: SaveKeys,
  wasDraft = false,
): Promise<{ saved: Saved; isDraft: boolean } | undefined> {
  const outcome = await settleTicket(keys)
  if (!outcome?.booked) return undefined
  const saved = kind.toSaved(outcome.reply)
  const state = await findState(kind, saved.ordersSn)
  return { saved, isDraft: state === undefined ? wasDraft : state === ORDER_STATE.draft }
}
