/*
 * Supplies the filter fields, remembered switches and request fields that the stock queries share.
 * Screens put the fields into their filters, and stockQuery turns the chosen values into what the
 * back end is asked. The switches are separate from the filters, because the device keeps them
 * between visits.
 */
import { computed } from 'vue'
import { getCategoryList } from '@/domain/goods/api/dictionaries'
import { pickBrand, pickCategory } from '@/domain/goods/pickers'
import { getCategoryChildIds } from '@/foundation/core/collections/categories'
import { remembered } from '@/foundation/core/remembered'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { NumberRange } from '@/foundation/widgets'
import type { Named } from './types'

// What the stock search and the warnings have in common.

export const SHARED_STOREHOUSE_KEY = 'goodsStoredList.depot'

export interface StockFilters {
  category?: Named | null
  bland?: Named | null
  number?: NumberRange
}

const nameOf = ({ name }: Named) => name

export const goodsFields = [
  {
    kind: 'picker',
    key: 'category',
    label: '分类',
    pick: (current?: Named | null) =>
      pickCategory({ selectedId: current?.id, isShowAllItem: true }),
    text: nameOf,
  },
  {
    kind: 'picker',
    key: 'bland',
    label: '品牌',
    pick: (current?: Named | null) => pickBrand({ selectedId: current?.id, isShowAllItem: true }),
    text: nameOf,
  },
] as const

export const stockRangeField = () =>
  ({
    kind: 'range',
    key: 'number',
    label: '库存数量',
    places: ServerConfig.quantityPrecision,
    negative: true,
  }) as const

/** A switch that the device remembers, as an entry of a menu. */
export function useDeviceSwitch(key: string, text: string, usual: boolean) {
  // The key decides what is shared: two switches with the same key would read and write one
  // remembered value.
  const isOn = remembered(key, { for: 'device', as: ['true', 'false'], usual })
  const run = () => (isOn.value = !isOn.value)
  return { isOn, menuItem: () => ({ text, checked: isOn.value, run }) }
}

/** Whether goods with stock are listed, and those without. */
export function useStockSwitches(keyPrefix: 'goodsStored' | 'storeWarning') {
  // The prefix gives each screen its own pair of keys, so a change in the search does not alter
  // the warnings.
  const exists = useDeviceSwitch(`${keyPrefix}ExistsNumber`, '有库存', true)
  const zero = useDeviceSwitch(`${keyPrefix}ZeroNumber`, '零库存', false)
  const values = computed(() => ({
    existsNumber: Number(exists.isOn.value),
    zeroNumber: Number(zero.isOn.value),
  }))
  // Equal switches narrow nothing by this wording, so both on and both off read as all stock. With
  // only the first on, the text names goods with stock.
  const text = computed(() => {
    if (exists.isOn.value === zero.isOn.value) return '全部库存'
    return exists.isOn.value ? '有库存' : '零库存'
  })
  return { values, text, menuItems: () => [exists.menuItem(), zero.menuItem()] }
}

export const wordsQuery = (words?: string) =>
  words ? { barCode: words, goodsSn: words, goodsName: words } : {}

/** A category includes those below it. */
export async function stockQuery(
  { searchKey, category, bland, number }: StockFilters & { searchKey: string },
  storehouseId?: number,
) {
  // Without a warehouse, storehouseMerge asks for one row per SKU over all of them. Unset fields
  // are sent as empty strings, not left out. The ?? keeps a minNumber or maxNumber of 0, which ||
  // would turn into "no limit". The category list is fetched only when a category is chosen.
  return {
    ...wordsQuery(searchKey),
    storehouseId: storehouseId ?? '',
    ...(!storehouseId && { storehouseMerge: true }),
    categoryId: category ? getCategoryChildIds(await getCategoryList(), category.id) : '',
    blandId: bland?.id ?? '',
    minNumber: number?.min ?? '',
    maxNumber: number?.max ?? '',
  }
}
