import type { SortKey } from '../report'

/** A column takes both directions in turn, and then sorts no more. */
export function nextOrder(order: readonly SortKey[], column: string, several = false): SortKey[] {
  const [first, second] = several ? (['asc', 'desc'] as const) : (['desc', 'asc'] as const)
  const present = order.find((key) => key.column === column)
  if (!present) return [...(several ? order : []), { column, direction: first }]
  if (present.direction === second) return order.filter((key) => key !== present)
  return order.map((key) => (key === present ? { column, direction: second } : key))
}

/** Each column but the last carries its direction: "a desc, b" with "asc". */
export function orderQuery(order: readonly SortKey[], directionIn: 'sord' | 'sort' = 'sord') {
  const last = order[order.length - 1]
  const before = order.slice(0, -1).map(({ column, direction }) => `${column} ${direction}`)
  return {
    sidx: [...before, ...(last ? [last.column] : [])].join(', '),
    [directionIn]: last?.direction ?? '',
  }
}
