import type { Right } from '@/foundation/core/constants/rights'
import {
  accepted,
  diraServices,
  givenFields,
  StatusCode,
  type Envelope,
  type SaveTicket,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { keepBoth, showConfirm, toastShow, withSpinner } from '@/foundation/platform'

export interface Named {
  id: number
  name: string
}

/** An entry as it is edited; a new one has no `id`. */
export type Draft<Entry extends Named> = Omit<Entry, 'id'> & { id?: number; name: string }

/** A list of named entries that the company keeps, and that other records refer to. */
export interface Dictionary<Entry extends Named> {
  /** What titles and messages call an entry. */
  noun: string
  /** The right that changing it needs. */
  right: Right
  blank: Draft<Entry>
  paths: { save: string; delete: string }
  /** All entries, from the cached lists. */
  read(): Promise<Entry[]>
  /** Asks whether the draft's name is free. Without it, the list of all entries tells. */
  nameCheck?: { path: string; form: (draft: Draft<Entry>) => object }
  texts: { nameMissing?: string; nameTaken: string; inUse: string }
  /** The cached lists that show it. */
  cachedLists: string[]
  onChanged?(): void
}

export const MAX_NAME_LENGTH = 30

/** Also for whoever makes entries on the way, such as with a goods item. */
export function markChanged({
  cachedLists,
  onChanged,
}: Pick<Dictionary<Named>, 'cachedLists' | 'onChanged'>): void {
  cachedLists.forEach(diraServices.httpCacheGet.remove)
  onChanged?.()
}

/** Runs a request that may have changed the dictionary, even when its answer is lost. */
export async function changing<Entry extends Named, Reply>(
  dictionary: Dictionary<Entry>,
  request: Promise<Reply>,
): Promise<Reply> {
  try {
    return await request
  } finally {
    markChanged(dictionary)
  }
}

async function isNameTaken<Entry extends Named>(
  { nameCheck, read, cachedLists }: Dictionary<Entry>,
  draft: Draft<Entry>,
): Promise<boolean> {
  if (nameCheck) {
    const form = givenFields(nameCheck.form(draft))
    const reply = await diraServices.postEncode<{ isValid: boolean }>(nameCheck.path, form)
    return reply.isValid === false
  }
  cachedLists.forEach(diraServices.httpCacheGet.remove)
  return (await read()).some(({ id, name }) => name === draft.name && id !== draft.id)
}

async function findNameProblem<Entry extends Named>(
  dictionary: Dictionary<Entry>,
  draft: Draft<Entry>,
  ticket?: SaveTicket,
) {
  const { texts } = dictionary
  if (!draft.name) return texts.nameMissing ?? '请填写名称！'
  if (draft.name.length > MAX_NAME_LENGTH) return '字符长度过长！'
  // The name may be taken by this very entry, saved by an attempt whose answer was lost.
  if (ticket?.pendingKey) return undefined
  if (!(await isNameTaken(dictionary, draft))) return undefined
  // Whoever took the name may be missing from the cached lists.
  dictionary.cachedLists.forEach(diraServices.httpCacheGet.remove)
  return texts.nameTaken
}

/** A colleague may have changed the entry since it was opened. */
async function toStore<Entry extends Named>(
  dictionary: Dictionary<Entry>,
  opened: Draft<Entry>,
  draft: Draft<Entry>,
): Promise<Draft<Entry>> {
  dictionary.cachedLists.forEach(diraServices.httpCacheGet.remove)
  const stored = (await dictionary.read()).find(({ id }) => id === draft.id)
  return stored ? await keepBoth<Draft<Entry>>(stored, opened, draft) : draft
}

interface SaveOptions<Entry extends Named> {
  /** The entry as it was opened: what is still the same is not written over a colleague's change. */
  opened?: Draft<Entry>
  ticket?: SaveTicket
  saidOfSuccess?: string
  saidOfFailure?: string
}

/** Gives the entry as it is stored, or nothing when its name will not do (the user is told). */
export async function saveEntry<Entry extends Named>(
  dictionary: Dictionary<Entry>,
  typed: Draft<Entry>,
  {
    opened,
    ticket,
    saidOfSuccess = '保存成功！',
    saidOfFailure = '保存失败！',
  }: SaveOptions<Entry> = {},
): Promise<Entry | undefined> {
  const entered = { ...typed, name: typed.name.trim() }
  const problem = await findNameProblem(dictionary, entered, ticket)
  if (problem) return void toastShow(problem, { duration: 'short', position: 'center' })
  const draft = opened?.id ? await toStore(dictionary, opened, entered) : entered
  const request = diraServices.post<Envelope<Named>>(dictionary.paths.save, draft, { ticket })
  const saved = accepted(await changing(dictionary, request), saidOfFailure)
  toastShow(saidOfSuccess)
  // An entry is a draft with its id, which the types cannot tell of every kind. Not every save
  // tells the id of a new one: that is stored all the same, and its form has to close.
  return filled<object>(draft, saved) as Entry
}

/** Asks first, and answers whether the entry is gone. `obstacle` tells why it cannot go. */
export async function deleteEntry<Entry extends Named>(
  dictionary: Dictionary<Entry>,
  { id, name }: Named,
  obstacle?: string,
): Promise<boolean> {
  const options = { buttons: ['取消', '确认'], danger: true } as const
  if (!(await showConfirm(`您确认要删除${name}?`, options))) return false
  if (obstacle) {
    toastShow(obstacle)
    return false
  }
  const request = diraServices.post<Envelope>(dictionary.paths.delete, undefined, {
    params: { id },
  })
  const reply = await withSpinner(changing(dictionary, request))
  const isGone = reply.statusCode === StatusCode.success
  toastShow(isGone ? '删除成功！' : dictionary.texts.inUse)
  return isGone
}
