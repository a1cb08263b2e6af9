import { getFirstLetter } from '../text/pinyin'

type Sortable = string | number | boolean | null | undefined
type Order = -1 | 0 | 1

/** Sorts in place and keeps equal items in their order, which older web views do not promise. */
export function stableSort<Item>(list: Item[], compare: (a: Item, b: Item) => number): Item[] {
  list
    .map((item, place) => ({ item, place }))
    .sort((a, b) => compare(a.item, b.item) || a.place - b.place)
    .forEach(({ item }, place) => (list[place] = item))
  return list
}

function precedence<Value extends string | number | boolean>(a: Value, b: Value): Order {
  if (a < b) return 1
  return a > b ? -1 : 0
}

/** Sorts in place by a member, in the plain order of numbers or of texts. Stable. */
export function bubbleSort<Key extends string, Item extends Partial<Record<Key, Sortable>>>(
  list: Item[],
  key: Key,
  order: 'asc' | 'desc' = 'asc',
): Item[] {
  const direction = order === 'desc' ? 1 : -1
  return stableSort(list, (a, b) => direction * precedence(a[key] ?? 0, b[key] ?? 0))
}

/** Ranks punctuation, then digits, then letters of any case, then Chinese by its pinyin initial. */
function rankOf(character: string): string {
  if (/\d/.test(character)) return `1${character}`
  if (/\w/.test(character)) return `2${character.toLowerCase()}`
  if (/[\u4e00-\u9fa5]/.test(character)) return `3${getFirstLetter(character)}`
  return '00'
}

function sortKey(value: Sortable, model: 'number' | 'text'): string | number {
  if (model === 'number') return Number(value) || 0
  if (!value && value !== 0) return ''
  return String(value).split('').map(rankOf).join('')
}

/** 1 when `a` sorts BEFORE `b`, -1 when after: the reverse of what `Array.sort` expects. */
export function compareString(a: Sortable, b: Sortable, model: 'number' | 'text' = 'text'): Order {
  return precedence(sortKey(a, model), sortKey(b, model))
}

/** Sorts in place as people read names. Descending is the ascending list turned round. */
export function compareArray<Key extends string, Item extends Partial<Record<Key, Sortable>>>(
  list: Item[],
  key: Key,
  descending = false,
  model: 'number' | 'text' = 'text',
): Item[] {
  const ranked = list.map((item) => ({ item, rank: sortKey(item[key], model) }))
  bubbleSort(ranked, 'rank').forEach(({ item }, place) => (list[place] = item))
  return descending ? list.reverse() : list
}
