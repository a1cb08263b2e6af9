import { deepCopy, isDeepEqual } from './records'

type List<Item> = readonly Item[] | null | undefined

/** A member of the items, or a function that works their key out. */
type KeyOf<Item> = keyof Item | ((item: Item) => unknown)

function keyValue<Item>(item: Item, key: KeyOf<Item>): unknown {
  return typeof key === 'function' ? key(item) : item[key]
}

function asText(value: unknown): string {
  return value == null || Number.isNaN(value) ? '' : String(value)
}

/** The first item whose member matches AS TEXT: the back end sends codes as 1 and as "1". */
export function getObject<Item>(
  list: List<Item>,
  key: keyof Item,
  value: unknown,
): Item | undefined {
  const wanted = asText(value)
  return list?.find((item) => asText(item[key]) === wanted)
}

/** All items whose member matches as text. */
export function getObjectList<Item>(list: List<Item>, key: keyof Item, value: unknown): Item[] {
  const wanted = asText(value)
  return (list ?? []).filter((item) => asText(item[key]) === wanted)
}

/** The first item that agrees with every member of the pattern. */
export function getObjectByObject<Item extends object>(
  list: List<Item>,
  pattern: Partial<Item>,
): Item | undefined {
  const members = Object.entries(pattern)
  return list?.find((item) =>
    members.every(([name, value]) => isDeepEqual(Reflect.get(item, name), value)),
  )
}

/** Takes the first match out of the list itself. */
export function removeByKey<Item>(list: Item[], key: keyof Item, value: unknown): void {
  const match = getObject(list, key, value)
  if (match !== undefined) list.splice(list.indexOf(match), 1)
}

/** The items that "3,1,2" names, in that order. Unknown ids are skipped. */
export function idStringToObjectArray<Item>(
  list: List<Item>,
  ids: string | null | undefined,
  key: keyof Item,
  separator = ',',
): Item[] {
  if (!ids) return []
  const found = ids.split(separator).map((id) => getObject(list, key, id))
  return found.filter((item) => item !== undefined)
}

export function objectArrayToIdString<Item>(
  list: List<Item>,
  key: keyof Item,
  separator = ',',
): string {
  return (list ?? []).map((item) => item[key]).join(separator)
}

/** A deep copy of just the named members. */
export function getPropertyObj<Item extends object, Key extends keyof Item>(
  record: Item,
  keys: readonly Key[],
): Pick<Item, Key> {
  const members = keys.filter((key) => key in record).map((key) => [key, deepCopy(record[key])])
  return Object.fromEntries(members)
}

export function pickPropsFromArrObj<Item extends object, Key extends keyof Item>(
  list: List<Item>,
  keys: readonly Key[],
): Pick<Item, Key>[] {
  return (list ?? []).map((item) => (keys.length ? getPropertyObj(item, keys) : deepCopy(item)))
}

/** Every way to take one item of each list; the first list varies slowest. */
export function combineArrays<Item>(...lists: (readonly Item[])[]): Item[][] {
  return lists.reduce<Item[][]>(
    (combinations, list) => combinations.flatMap((begun) => list.map((item) => [...begun, item])),
    [[]],
  )
}

/** What only `a` holds, then what only `b` holds, compared member by member. */
export function compareArraysAndGetDifferences<Item>(
  a: readonly Item[],
  b: readonly Item[],
): Item[] {
  const missingFrom = (list: readonly Item[]) => (item: Item) =>
    !list.some((other) => isDeepEqual(item, other))
  return [...a.filter(missingFrom(b)), ...b.filter(missingFrom(a))]
}

/** Whether the lists are equally long and agree, place by place, in the named members. */
export function arraysHaveSameItems<Item>(
  a: readonly Item[],
  b: readonly Item[],
  keys: readonly (keyof Item)[],
): boolean {
  if (a.length !== b.length) return false
  return a.every((item, index) => keys.every((key) => item[key] === b[index]?.[key]))
}

/** Appends a page without the rows that are shown already. Rows without a key always come. */
export function getUniqueDataForArray<Item>(
  shown: List<Item>,
  page: List<Item>,
  key: KeyOf<Item>,
): Item[] {
  const known = new Set(shown?.map((item) => keyValue(item, key)).filter(Boolean))
  return [...(shown ?? []), ...(page ?? []).filter((item) => !known.has(keyValue(item, key)))]
}

/** Keeps first occurrences. Items that lack the key are all kept; 1 and "1" differ. */
export function uniqueArray<Item>(list: List<Item>, key?: KeyOf<Item>): Item[] {
  if (key === undefined) return [...new Set(list)]
  const seen = new Set<string>()
  return (list ?? []).filter((item) => {
    const value = keyValue(item, key)
    if (value == null) return true
    const identifier = JSON.stringify(value)
    const isFirst = !seen.has(identifier)
    seen.add(identifier)
    return isFirst
  })
}

/** The items by their key, in the order in which the keys first occur. */
export function groupBy<Item, Key>(list: List<Item>, keyOf: (item: Item) => Key): Map<Key, Item[]> {
  const groups = new Map<Key, Item[]>()
  for (const item of list ?? []) {
    const key = keyOf(item)
    const group = groups.get(key)
    if (group) group.push(item)
    else groups.set(key, [item])
  }
  return groups
}

/** The same items in one list, those with the same key (as text) next to each other. */
export function groupByKey<Item>(list: List<Item>, key: KeyOf<Item>): Item[] {
  return [...groupBy(list, (item) => String(keyValue(item, key))).values()].flat()
}

export function chunkArray<Item>(list: readonly Item[], size: number): Item[][] {
  const length = Math.ceil(list.length / size)
  return Array.from({ length }, (_, index) => list.slice(index * size, (index + 1) * size))
}

/** The items of `a` that `b` does not hold. */
export function arrayDiff<Item>(a: readonly Item[], b: readonly Item[]): Item[] {
  const excluded = new Set(b)
  return a.filter((item) => !excluded.has(item))
}

/** The lines of an order that have a quantity. */
export function filterGoodsValidPrimitive<Line extends { quantity?: number | string | null }>(
  lines: List<Line>,
): Line[] {
  return (lines ?? []).filter((line) => Number(line.quantity) > 0)
}
