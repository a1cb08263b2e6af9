import { undoesOthers, withOwnChanges } from '@/foundation/core/collections/records'
import { RequestError } from '@/foundation/core/http'
import { showConfirm } from './windows/dialogs'

const QUESTION = '您改的内容，同事刚刚也改过。继续保存，将以您填写的为准。'

/** What was last sent from a form, by the record as that has opened it. */
const sentFrom = new WeakMap<object, object>()

/**
 * Lays this user's changes over the record as it is stored now, so that a colleague's stay. Where both
 * have changed the same, only one can: she is asked, and nothing is saved when she thinks better of it.
 */
export async function keepBoth<Stored extends object>(
  stored: Stored,
  opened: NoInfer<Partial<Stored>>,
  edited: NoInfer<Partial<Stored>>,
  groups: readonly (readonly (keyof Stored & string)[])[] = [],
): Promise<Stored> {
  const isAsked = undoesOthers<Stored>(stored, opened, edited, groups, sentFrom.get(opened))
  if (isAsked && !(await showConfirm(QUESTION, { buttons: ['取消', '继续保存'] })))
    throw new RequestError('dropped')
  sentFrom.set(opened, { ...edited })
  return withOwnChanges<Stored>(stored, opened, edited, groups)
}
