import type { SaveKeys } from '@/foundation/core/http'

/** "charge" leaves a draft as well, for which the client is asked to pay. */
export type SavePurpose = 'draft' | 'charge' | 'complete'

interface Attempt {
  purpose: SavePurpose
  /** Changes with whatever a save would send. */
  contents: string
}

/** Where the saving of a document stands between two taps. Its key is kept with its backup. */
export interface SaveStanding<Saved> {
  /** The last attempt. Its answer may have been lost, so the next tap asks what became of it. */
  sent?: Attempt
  /** As the back end has answered it last. */
  draft?: Saved
  /** What the client was asked to pay for, as long as the draft still says the same. */
  charged?: string
}

/**
 * The last attempt has left a draft. `contents` is what the editor holds with the answer, and missing
 * where more was entered meanwhile.
 */
export function savedAsDraft<Saved>(
  { sent, charged }: SaveStanding<Saved>,
  draft: Saved,
  contents?: string,
): SaveStanding<Saved> {
  const isAsCharged = sent && (sent.purpose === 'charge' || sent.contents === charged)
  return { sent, draft, charged: isAsCharged ? contents : undefined }
}

/** What the back end has booked under a document's key. */
export interface Found<Saved> {
  saved: Saved
  isDraft: boolean
}

type Fate<Saved> =
  | { is: 'notBooked' | 'unknown' }
  | { is: 'draft' | 'completed' | 'completedWithoutChanges'; saved: Saved }

/**
 * What became of a document's last attempt, after the back end was asked by its key. `contents` is
 * what the editor holds now.
 */
export function fateOf<Saved>(
  { pendingKey }: SaveKeys,
  found: Found<Saved> | undefined,
  { sent }: SaveStanding<Saved> = {},
  contents?: string,
): Fate<Saved> {
  if (!found) return { is: pendingKey ? 'unknown' : 'notBooked' }
  const { saved, isDraft } = found
  if (isDraft) return { is: 'draft', saved }
  const isAsSent = !sent || sent.contents === contents
  return { is: isAsSent ? 'completed' : 'completedWithoutChanges', saved }
}
