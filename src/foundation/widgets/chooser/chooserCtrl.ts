import { computed, ref, shallowReactive } from 'vue'
import { showAlert, useLoad, useScreen } from '@/foundation/platform'
import type { ListPage, RowKey } from '../list/usePagedList'
import { matchesKeyword } from './option'

/** Written as methods, so that the one window can take the description of any kind of item. */
export interface Chooser<Item> {
  title: string
  /** A function is called on opening, and again after adding, editing or removing. */
  items: readonly Item[] | (() => Promise<readonly Item[]>)
  key(item: Item): RowKey
  text(item: Item): string
  note?(item: Item): string | undefined
  disabled?(item: Item): boolean
  /** Asked when an item is tapped as the single choice. It tells the user why not. */
  mayChoose?(item: Item): boolean | Promise<boolean>
  /** Among several, a first row with this text stands for ticking none: no filter. */
  allText?: string
  /** Among several, how many may be ticked, and what the user is told of one more. */
  limit?: { count: number; message: string }
  /** Without it, long lists have a search field and short ones none. */
  searchable?: boolean
  /** What can be searched for. */
  placeholder?: string
  emptyText?: string
  /** Lets the user make an item, given what she searched for. The item it answers is chosen. */
  add?(keyword: string): Promise<Item | undefined>
  edit?(item: Item): Promise<unknown>
  /** It must ask the user itself. */
  remove?(item: Item): Promise<unknown>
  /** Which items may be edited and removed; all unless given. */
  editable?(item: Item): boolean
  /** Leads to the screen that keeps the items. They are read anew on coming back. */
  manage?(): unknown
}

/** An order of the list, as requests send it and as its button names it. */
export interface ChooserOrder {
  sidx: string
  sord: 'asc' | 'desc'
  text: string
}

/** A chooser whose items the back end searches and gives page by page. */
export interface PagedChooser<Item> extends ChooserRows<Item> {
  title: string
  /** What it is searched for at first. */
  keyword?: string
  /** Milliseconds of rest in typing before it searches. */
  delay?: number
  /** Reads a code into the search. */
  scan?(): Promise<string | undefined>
  /** A search that finds just one item chooses it. */
  takesOnlyHit?: boolean
  /** The item that `edit` answers is chosen, like one that was added. */
  choosesEdited?: boolean
  /** Lets the user choose another order, given the current one. */
  chooseOrder?(tap: Event, current?: ChooserOrder): Promise<ChooserOrder | undefined>
  load(page: number, keyword: string, order?: ChooserOrder): Promise<ListPage<Item>>
}

/** How the items of a chooser are shown and kept. */
export type ChooserRows<Item> = Omit<
  Chooser<Item>,
  'title' | 'items' | 'searchable' | 'allText' | 'limit' | 'manage'
>

export interface ChooserProps {
  chooser: Chooser<unknown>
  selected: readonly RowKey[]
  multiple?: boolean
}

const ITEMS_OF_A_SHORT_LIST = 8

export function useChooser(
  { chooser, selected, multiple }: ChooserProps,
  answer: (items: unknown[]) => void,
) {
  const { items } = chooser
  const load = useLoad(async () => (typeof items === 'function' ? items() : items))
  if (chooser.manage) useScreen().onReturn(load.reload)
  const all = computed(() => load.data.value ?? [])
  const keyword = ref('')
  const ticked = shallowReactive(new Set(selected))
  const isTicked = (item: unknown) => ticked.has(chooser.key(item))

  const found = computed(() =>
    all.value.filter((item) =>
      matchesKeyword(keyword.value, chooser.text(item), chooser.note?.(item)),
    ),
  )
  const tickable = computed(() => found.value.filter((item) => !chooser.disabled?.(item)))
  const chosen = computed(() => all.value.filter(isTicked))
  const isAll = computed(() => tickable.value.length > 0 && tickable.value.every(isTicked))

  function tick(item: unknown, isOn: boolean) {
    if (isOn) ticked.add(chooser.key(item))
    else ticked.delete(chooser.key(item))
  }

  function toggleAll() {
    const isOn = !isAll.value
    for (const item of tickable.value) tick(item, isOn)
  }

  async function tap(item: unknown) {
    const { limit } = chooser
    if (limit && !isTicked(item) && ticked.size >= limit.count) await showAlert(limit.message)
    else if (multiple) tick(item, !isTicked(item))
    else if (!chooser.mayChoose || (await chooser.mayChoose(item))) answer([item])
  }

  async function add() {
    const item = await chooser.add?.(keyword.value)
    if (item !== undefined) {
      await tap(item)
      keyword.value = ''
    }
    if (multiple || chooser.mayChoose || item === undefined) await load.reload()
  }

  async function change(operation: 'edit' | 'remove', item: unknown) {
    await chooser[operation]?.(item)
    await load.reload()
  }

  return {
    load,
    keyword,
    found,
    isTicked,
    untickAll: () => ticked.clear(),
    tap,
    add,
    change,
    selection: { selected: chosen, isAll, toggleAll },
    /** Known before the window is drawn, so that it does not jump when the items arrive. */
    isShort:
      typeof items !== 'function' && items.length <= ITEMS_OF_A_SHORT_LIST && !chooser.searchable,
    isSearchable: computed(() => chooser.searchable ?? all.value.length > ITEMS_OF_A_SHORT_LIST),
  }
}
