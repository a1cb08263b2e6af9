import { ifFound, type SaveKeys, settleTicket } from '@/foundation/core/http'
import { showAlert } from '@/foundation/platform'
import { ORDER_STATE } from '../types'
import { fateOf, type Found } from './saveStanding'
import type { EditorKind, SavedDocument } from './types'

/** Another copy of the document may have gone on under the next key, so each is asked about. */
async function settleAllKeys(keys: SaveKeys) {
  for (;;) {
    const { ownKey } = keys
    const outcome = await settleTicket(keys)
    if (keys.ownKey === ownKey) return outcome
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
): Promise<Found<Saved> | undefined> {
  const outcome = await settleAllKeys(keys)
  if (!outcome?.booked) return undefined
  const saved = kind.toSaved(outcome.reply)
  const standing = await ifFound(kind.getStanding(saved.ordersSn))
  return { saved, isDraft: standing ? standing.state === ORDER_STATE.draft : wasDraft }
}

/** Before the same goods are rung up anew: tells what became of the last attempt, unless it failed. */
export async function tellOfLastAttempt(
  { document }: EditorKind,
  keys: SaveKeys,
  found: Found<SavedDocument> | undefined,
): Promise<void> {
  const { name } = document.texts
  const fate = fateOf(keys, found)
  if (fate.is === 'unknown')
    await showAlert(`无法确认上次提交的${name}是否已保存成功，请先查看记录，再决定是否重新开单。`)
  if ('saved' in fate)
    await showAlert(`上次提交的${name} ${fate.saved.ordersSn} 已保存成功，无需重新开单。`)
}
