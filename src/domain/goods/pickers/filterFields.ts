/*
 * Describes the fields of a filter panel as plain objects: how a field is labelled, which chooser
 * it opens and which text its value shows. The pickers hand the current value's id or `goodsSn` to
 * a chooser and pass on its answer. The category field does more, since it also stores the ids of
 * the categories below the chosen one. `as const` and the `Key` parameter keep the literal key in
 * the type.
 */
import { getCategoryChildIds, widestCategory } from '@/foundation/core/collections/categories'
import { getCategoryList } from '../api/dictionaries'
import type { FilterCategory, NamedGoods } from '../types/list'
import { pickBrand } from './brands'
import { pickCategory } from './categories'
import { pickOneGoods } from './goods'
import { pickUnit } from './units'

// The catalogue's records as fields of a filter panel. `key` is the member of the filters they edit.

interface Named {
  id: number
  name: string
}

const nameOf = ({ name }: Named) => name

export const brandFilter = <Key extends string>(key: Key) =>
  ({
    kind: 'picker',
    key,
    label: '品牌',
    pick: (current?: Named | null) => pickBrand({ selectedId: current?.id, isShowAllItem: true }),
    text: nameOf,
  }) as const

export const unitFilter = <Key extends string>(key: Key) =>
  ({
    kind: 'picker',
    key,
    label: '单位',
    // Without `usedIds`, `limitIds` or `goodsUnitId`, `pickUnit` has no obstacle to report and no
    // question to ask, so here it is a plain choice.
    pick: (current?: Named | null) => pickUnit({ selectedId: current?.id }),
    text: nameOf,
  }) as const

export const saleStateFilter = {
  kind: 'chips' as const,
  key: 'isOnSale' as const,
  label: '商品状态',
  options: [
    { value: '' as const, text: '全部' },
    { value: 1 as const, text: '启用' },
    { value: 2 as const, text: '停用' },
  ],
}

/** One SKU. */
export const oneGoodsFilter = <Key extends string>(
  key: Key,
  { label = '商品', isSortable = false } = {},
) =>
  ({
    kind: 'picker',
    key,
    label,
    // The selection is passed as `goodsSn`, not as an id, because `pickOneGoods` keys its rows by
    // it.
    pick: (current?: NamedGoods | null) => pickOneGoods({ selected: current?.goodsSn, isSortable }),
    text: ({ name }: NamedGoods) => name,
  }) as const

/** With `widens`, an only child stands for its parent too. */
export const categoryFilter = <Key extends string>(key: Key, { widens = false } = {}) =>
  ({
    kind: 'picker',
    key,
    label: '分类',
    async pick(current?: FilterCategory | null): Promise<FilterCategory | null | undefined> {
      const picked = await pickCategory({ selectedId: current?.id, isShowAllItem: true })
      // Null (all categories) and undefined (no answer) go back unchanged, because they mean
      // different things to the caller.
      if (!picked) return picked
      const categories = await getCategoryList()
      // The widened category replaces the picked one entirely, so `name` and `ids` describe the
      // same branch, and the next `pick` starts with the parent selected.
      const { id, name } = widens ? widestCategory(categories, picked) : picked
      return { id, name, ids: getCategoryChildIds(categories, id) }
    },
    text: nameOf,
  }) as const
