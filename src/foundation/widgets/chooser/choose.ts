import { defineWindow } from '@/foundation/platform'
import type { RowKey } from '../list/usePagedList'
import type { Chooser, PagedChooser } from './chooserCtrl'
import type { Option } from './option'

const openChooser = defineWindow(() => import('./ChooserWindow.vue'), { isBasic: true })
const openPagedChooser = defineWindow(() => import('./PagedChooserWindow.vue'))

// The window answers with the items that it was given, which its type cannot say.
async function choose<Item>(chooser: Chooser<Item>, selected: readonly RowKey[], multiple = false) {
  return (await openChooser({ chooser, selected, multiple })) as Item[] | undefined
}

/** Answers the tapped item. `selected` is the key of the current one. */
export async function chooseOne<Item>(
  chooser: Chooser<Item> & { selected?: RowKey | null },
): Promise<Item | undefined> {
  return (await choose(chooser, chooser.selected == null ? [] : [chooser.selected]))?.[0]
}

/** As `chooseOne`, from a list that the back end searches and gives page by page. */
export async function choosePaged<Item extends object>(
  chooser: PagedChooser<Item> & { selected?: RowKey | null },
) {
  return (await openPagedChooser({ chooser, selected: chooser.selected })) as Item | undefined
}

/** Answers the ticked items, which may be none, once the user confirms. */
export function chooseMany<Item>(chooser: Chooser<Item> & { selected?: readonly RowKey[] }) {
  return choose(chooser, chooser.selected ?? [], true)
}

/** Answers the tapped one of a few fixed values. */
export function chooseOption<Value>(
  title: string,
  options: readonly Option<Value>[],
  current?: Value,
) {
  return chooseOne({
    title,
    items: options,
    key: (option) => options.indexOf(option),
    text: (option) => option.text,
    note: (option) => option.note,
    selected: options.findIndex((option) => option.value === current),
  })
}
