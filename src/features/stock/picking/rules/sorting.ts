export type Direction = 'desc' | 'asc' | 'default'

export interface Sort<Key extends string = string> {
  sortBy: Key | ''
  sortType: Direction
}

export const UNSORTED: Sort<never> = { sortBy: '', sortType: 'default' }

const NEXT = { desc: 'asc', asc: 'default', default: 'desc' } as const

/** A new key starts descending; the same key goes on to ascending, and then to no order. */
export const nextSort = <Key extends string>(sort: Sort<Key>, sortBy: Key): Sort<Key> => ({
  sortBy,
  sortType: sort.sortBy === sortBy ? NEXT[sort.sortType] : 'desc',
})

export const directionFor = ({ sortBy, sortType }: Sort, key: string): Direction =>
  sortBy === key ? sortType : 'default'

const chinese = new Intl.Collator('zh-CN', { sensitivity: 'base' })

/** Equal items keep their order, and those without a value come last in both directions. */
export function sortedBy<Item>(
  items: readonly Item[],
  direction: Direction,
  valueOf: (item: Item) => string | number | undefined,
): readonly Item[] {
  if (direction === 'default') return items
  const sign = direction === 'asc' ? 1 : -1
  const compare = (a?: string | number, b?: string | number) => {
    if (a === undefined || b === undefined) return Number(a === undefined) - Number(b === undefined)
    return sign * (typeof a === 'string' ? chinese.compare(a, String(b)) : a - Number(b))
  }
  return items
    .map((item, place) => ({ item, place, value: valueOf(item) }))
    .sort((a, b) => compare(a.value, b.value) || a.place - b.place)
    .map(({ item }) => item)
}
