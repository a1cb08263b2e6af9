/*
 * Opens the choice lists for warehouses and shops, each a thin configuration of a shared widget.
 * Both warehouse pickers spread the same row description but differ in their source: the single
 * choice loads enabled warehouses, the multiple choice loads disabled ones too. The shop picker
 * fetches page by page for a keyword.
 */
import { chooseMany, chooseOne, choosePaged } from '@/widgets'
import { getComStorePage, getStorehouses, getStorehousesOfShops } from '../storehouseApi'
import type { ComStoreOption, Storehouse } from '../types'

const storehouseRows = {
  title: '选择仓库',
  emptyText: '没有可用的仓库',
  key: (storehouse: Storehouse) => storehouse.id,
  text: (storehouse: Storehouse) => storehouse.name,
  // The status goes through `Number`, so a "1" that arrives as text counts as enabled too.
  note: ({ status, storeName }: Storehouse) => (Number(status) === 1 ? storeName : '已停用'),
}

/** One of the enabled warehouses. */
export function pickStorehouse({ selectedId }: { selectedId?: number } = {}) {
  return chooseOne({ ...storehouseRows, items: getStorehouses, selected: selectedId })
}

/** The warehouses of a filter. None means all. */
export function pickStorehouses({ selected = [] }: { selected?: readonly { id: number }[] } = {}) {
  return chooseMany({
    ...storehouseRows,
    allText: '全部仓库',
    items: getStorehousesOfShops,
    selected: selected.map(({ id }) => id),
  })
}

export const pickComStore = ({ selectedId }: { selectedId?: number } = {}) =>
  choosePaged<ComStoreOption>({
    title: '选择门店',
    selected: selectedId,
    key: (shop) => shop.val,
    text: (shop) => shop.text,
    async load(page, keyword) {
      const { optionList, totalPage } = await getComStorePage(page, keyword)
      return { rows: optionList, total: totalPage }
    },
  })
