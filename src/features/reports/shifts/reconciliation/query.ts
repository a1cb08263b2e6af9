export interface SortKey {
  key: string
  value: 'asc' | 'desc'
}

/** A tapped column joins the order at its end, then turns, then leaves it. */
export function tapColumn(order: readonly SortKey[], key: string): SortKey[] {
  const current = order.find((entry) => entry.key === key)
  if (!current) return [...order, { key, value: 'desc' }]
  if (current.value === 'asc') return order.filter((entry) => entry !== current)
  return order.map((entry) => (entry === current ? { key, value: 'asc' } : entry))
}

/** The direction of the last column stands by itself: "a asc, b" with "desc". */
export function sortQuery(order: readonly SortKey[]): { sidx: string; sort: string } {
  const last = order.length - 1
  const columns = order.map(({ key, value }, index) => (index < last ? `${key} ${value}` : key))
  return { sidx: columns.join(', '), sort: order[last]?.value ?? '' }
}
