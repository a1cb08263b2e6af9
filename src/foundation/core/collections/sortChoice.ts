export interface SortChoice<Column extends string> {
  sidx: Column
  sord: 'asc' | 'desc'
}

/** The same column again turns the order. Names and the usual order start upward, figures downward. */
export function nextSort<Column extends string>(
  sort: SortChoice<Column>,
  sidx: Column,
): SortChoice<Column> {
  if (sidx === sort.sidx) return { sidx, sord: sort.sord === 'asc' ? 'desc' : 'asc' }
  return { sidx, sord: sidx === 'showOrder' || sidx.endsWith('Name') ? 'asc' : 'desc' }
}
