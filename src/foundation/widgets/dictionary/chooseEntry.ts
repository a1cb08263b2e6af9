import { getUserAccResource } from '@/foundation/core/appContext'
import type { ChooserRows } from '../chooser/chooserCtrl'
import {
  deleteEntry,
  MAX_NAME_LENGTH,
  saveEntry,
  type Dictionary,
  type Draft,
  type Named,
} from './dictionary'
import { promptName } from './promptName'

/** The new choice; null when there is none any more, undefined when it stays as it was. */
export type EntryChoice<Entry> = Entry | null | undefined

interface EntryChooser<Entry extends Named> {
  selectedId?: number
  /** Opens the chooser, given the part of its description that all dictionaries share. */
  open(
    shared: ChooserRows<Entry> & { title: string; selected?: number },
  ): Promise<Entry | undefined>
  /** A form for entries that are more than a name. It answers null when it deleted the entry. */
  form?(draft: Draft<Entry>): Promise<EntryChoice<Entry>>
}

const editName = <Entry extends Named>(dictionary: Dictionary<Entry>, draft: Draft<Entry>) =>
  promptName(`${draft.id ? '编辑' : '新增'}${dictionary.noun}`, {
    name: draft.name,
    maxlength: MAX_NAME_LENGTH,
    save: (name, ticket) => saveEntry(dictionary, { ...draft, name }, { opened: draft, ticket }),
  })

/**
 * Lets the user choose an entry, and keep the dictionary while she is there. A tap on the chosen
 * entry clears the choice. When she renames or deletes it, closing the window answers that too.
 */
export async function chooseEntry<Entry extends Named>(
  dictionary: Dictionary<Entry>,
  { selectedId, open, form }: EntryChooser<Entry>,
): Promise<EntryChoice<Entry>> {
  let changedChoice: EntryChoice<Entry>
  const edit = form ?? ((draft: Draft<Entry>) => editName(dictionary, draft))

  function notice({ id }: Entry, outcome: EntryChoice<Entry>) {
    if (id === selectedId && outcome !== undefined) changedChoice = outcome
  }

  async function remove(entry: Entry) {
    if (await deleteEntry(dictionary, entry)) notice(entry, null)
  }

  /** A new entry whose id the back end did not tell is in the list, but cannot be chosen yet. */
  async function add(name: string) {
    const added = await edit({ ...dictionary.blank, name })
    return added?.id === undefined ? undefined : added
  }

  const keeping = {
    add,
    edit: async (entry: Entry) => notice(entry, await edit(entry)),
    remove: form ? undefined : remove,
  }

  const tapped = await open({
    title: `选择${dictionary.noun}`,
    emptyText: `还没有${dictionary.noun}`,
    selected: selectedId,
    key: (entry) => entry.id,
    text: (entry) => entry.name,
    ...(getUserAccResource(dictionary.right) && keeping),
  })
  if (!tapped) return changedChoice
  return tapped.id === selectedId ? null : tapped
}
