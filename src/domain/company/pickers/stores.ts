import { chooseMany, chooseOne, choosePaged } from '@/foundation/widgets'
import { getCompanyStorePage, getComStorePage, getStorehouses, getStorehousesOfShops } from '../api'
import type { ComStoreOption, Storehouse } from '../types'

const storehouseRows = {
  title: '选择仓库',
  emptyText: '没有可用的仓库',
  key: (storehouse: Storehouse) => storehouse.id,
  text: (storehouse: Storehouse) => storehouse.name,
  note: ({ status }: Storehouse) => (status === 1 ? '' : '已停用'),
}

/** One of the enabled warehouses; a filter of past documents wants the stopped ones too. */
export function pickStorehouse({
  selectedId,
  withStopped,
}: { selectedId?: number; withStopped?: boolean } = {}) {
  const items = withStopped ? getStorehousesOfShops : getStorehouses
  return chooseOne({ ...storehouseRows, items, selected: selectedId })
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

interface ComStorePicker {
  selectedId?: number
  /** Offers all shops of the company, and not only those whose records the user may search. */
  ofCompany?: boolean
}

export const pickComStore = ({ selectedId, ofCompany }: ComStorePicker = {}) =>
  choosePaged<ComStoreOption>({
    title: '选择门店',
    selected: selectedId,
    key: (shop) => shop.val,
    text: (shop) => shop.text,
    async load(page, keyword) {
      const getPage = ofCompany ? getCompanyStorePage : getComStorePage
      const { optionList, totalPage } = await getPage(page, keyword)
      return { rows: optionList, total: totalPage }
    },
  })
