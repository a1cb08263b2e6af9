import type { SavedDocument } from './types'

/** The answer to a further save may tell only what is new: the document still has its number. */
export function stillNamed<Saved extends SavedDocument>(
  answer: Saved,
  { id = 0, ordersSn = '' }: Partial<SavedDocument> = {},
): Saved {
  return { ...answer, id: answer.id || id, ordersSn: answer.ordersSn || ordersSn }
}
