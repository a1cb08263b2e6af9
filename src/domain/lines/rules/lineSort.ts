import { compareArray } from '@/foundation/core/collections/sorting'

const SORT_PROP_ARRAY = [
  { val: 'goodsSn', text: '货号' },
  { val: 'name', text: '名称' },
  { val: 'number', text: '库存' },
  { val: 'detail', text: '录入顺序' },
  { val: 'storageLocationName', text: '库位' },
] as const

export type SortProperty = (typeof SORT_PROP_ARRAY)[number]['val']

export interface SortInfo {
  /** `detail` is the order in which the goods were entered. */
  property: SortProperty
  /** Descending. */
  groupSort: boolean
}

export const ORDER_OF_ENTRY: SortInfo = { property: 'detail', groupSort: false }

/** Returned goods are not fetched from a shelf, so a return is not sorted by location. */
export function getSortArray({ isReturn = false, showGoodsSn = true } = {}) {
  return SORT_PROP_ARRAY.filter(
    ({ val }) => !(val === 'storageLocationName' && isReturn) && (val !== 'goodsSn' || showGoodsSn),
  )
}

/** A new property starts descending; the same one again turns round. */
export function nextSort(current: SortInfo, property: SortProperty): SortInfo {
  return { property, groupSort: property === current.property ? !current.groupSort : true }
}

type Sortable = Partial<Record<Exclude<SortProperty, 'detail'>, string | number>>

export function sortGoods<Goods extends Sortable>(
  goods: readonly Goods[],
  { property, groupSort }: SortInfo,
): readonly Goods[] {
  if (property === 'detail') return goods
  return compareArray([...goods], property, groupSort, property === 'number' ? 'number' : 'text')
}
