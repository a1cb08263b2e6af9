import type { Ref } from 'vue'
import { defineWindow, whileHere } from '@/foundation/platform'
import { type ListPage, type PagedRows, type RowKey, usePagedList } from '@/foundation/widgets'
import type { CategoryChoice } from '@/domain/goods/parts/categoryChoice/useCategoryChoice'

/** Whatever a window of notices lists: people, goods, activities, other notices. */
export interface Entry {
  /** None where the cloud did not tell it. Such an entry can be read, but not ticked. */
  id?: number | string
  title: string
  note?: string
  picture?: string
  /** What a tap does, where entries are not ticked. */
  open?: () => unknown
}

/** A list with whatever narrows it. */
export interface EntryList {
  list: PagedRows<Entry>
  /** What is searched for, and what the search field says of it. */
  keyword?: Ref<string>
  placeholder?: string
  filters?: { count: Readonly<Ref<number>>; open: () => unknown }
  order?: {
    columns: readonly { sidx: string; text: string }[]
    sort: { sidx: string; sord: string }
    choose: (sidx: string) => unknown
  }
  categories?: CategoryChoice
  /** A formatted text above the list. */
  tip?: Readonly<Ref<string>>
  emptyText: string
  emptyHint?: string
}

const openEntryWindow = defineWindow(() => import('./EntryWindow.vue'))

/** Answers the ids that are ticked in the end. */
export const tickEntries = (options: {
  title: string
  /** Makes the list inside the window, with which it goes. */
  use: () => EntryList
  selected: readonly RowKey[]
  single?: boolean
}) => openEntryWindow(options)

/** Shows what there is, as soon as the first page has come. A failure opens nothing. */
export async function showEntries(options: {
  title: string
  load: (page: number) => Promise<ListPage<Entry>>
  emptyText: string
}): Promise<void> {
  const { title, load, emptyText } = options
  let first: ListPage<Entry> | undefined = await whileHere(load(1))
  function loadPage(page: number) {
    const known = page === 1 ? first : undefined
    first = undefined
    return known ? Promise.resolve(known) : load(page)
  }
  const use = () => ({ list: usePagedList({ load: loadPage, key: ({ id }) => id }), emptyText })
  await openEntryWindow({ title, use })
}
