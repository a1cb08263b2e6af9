/*
 * Holds the filter values for lists of goods and offers several ways to set them: the panel, the
 * single pickers, the search field and the scanner. All of them write to the same `goodsInfo`,
 * which the lists read for their queries. The pickers tell a dismissed choice, undefined, from an
 * emptied one, null, and only the latter changes a filter.
 */
import { computed } from 'vue'
import { scanCode } from '@/foundation/services'
import { getUserAccResource } from '@/foundation/core/appContext'
import { pickStorehouses } from '@/domain/company/pickers/stores'
import { type Option, showMenu, useFilters } from '@/foundation/widgets'
import { pickBrands, pickCategory, saleStateFilter } from '../pickers'
import { type GoodsInfo, INPUT_KEYS, type Named, noGoodsFilters } from '../rules/goodsQuery'
import type { Flag } from '../types'

/**
 * Two brands named 甲 and 乙 give 甲、乙; null gives an empty text.
 */
export const joinNames = (chosen: Named[] | null) =>
  (chosen ?? []).map(({ name }) => name).join('、')

/** Choosing none means all. */
const several =
  (pick: (options: { selected: Named[] }) => Promise<Named[] | undefined>) =>
  async (current: Named[] | null) => {
    // An empty choice becomes null, while undefined passes through, so that callers can see that
    // the picker was dismissed.
    const chosen = await pick({ selected: current ?? [] })
    return chosen?.length === 0 ? null : chosen
  }

/**
 * The empty value means no filter and 0 means no, so the two must not be treated alike.
 */
const yesOrNo = (yes: string, no: string): Option<Flag | ''>[] => [
  { value: '', text: '全部' },
  { value: 1, text: yes },
  { value: 0, text: no },
]

/**
 * The names here are also keys of `GoodsInfo`, which lets `chooseSeveral` use one key for both the
 * picker and the filter.
 */
const pickers = { blands: several(pickBrands), storehouses: several(pickStorehouses) }

/** The filters of the goods list and of the batch screen. */
export function useGoodsFilters(start?: Partial<GoodsInfo>) {
  // The category is not in the panel, so that clearing the panel keeps it.
  const panel = useFilters<GoodsInfo>(noGoodsFilters, () => [
    { kind: 'text', key: 'name', label: '关键字', scan: scanCode },
    { kind: 'picker', key: 'blands', label: '品牌', pick: pickers.blands, text: joinNames },
    {
      kind: 'picker',
      key: 'storehouses',
      label: '仓库',
      pick: pickers.storehouses,
      text: joinNames,
    },
    { kind: 'text', key: 'specs', label: '规格' },
    { kind: 'text', key: 'remark', label: '备注' },
    saleStateFilter,
    { kind: 'chips', key: 'hasPic', label: '图片', options: yesOrNo('有图片', '无图片') },
    { kind: 'chips', key: 'postStatus', label: '云相册', options: yesOrNo('已发布', '未发布') },
    {
      kind: 'chips',
      key: 'wechatShopOnsaleStatus',
      label: '微商城',
      options: yesOrNo('已上架', '未上架'),
    },
    { kind: 'range', key: 'tradePrice', label: '销售价' },
    getUserAccResource('goodsManPurchasePrice') && {
      kind: 'range',
      key: 'factoryPrice',
      label: '采购价',
    },
  ])
  const { values: goodsInfo, set } = panel
  // Values kept from before are laid over the defaults, so a partial set is enough.
  if (start) set(start)

  /** The search words stand in their own field, and are not counted. */
  const count = computed(() => panel.count.value - (goodsInfo.value.name ? 1 : 0))

  /** The search words, while they are sought among the barcodes of all goods. */
  const soughtCode = computed(() => {
    // With the words A1, an empty `inputKey` and no other filter this gives A1. One brand or a
    // category beside it makes it undefined, as the search then no longer covers all goods.
    const { name, inputKey, category } = goodsInfo.value
    const searchesBarcodes = inputKey === '' || inputKey === 'barCode'
    return searchesBarcodes && count.value === 0 && !category ? name : undefined
  })

  async function chooseCategory() {
    const selectedId = goodsInfo.value.category?.id
    const category = await pickCategory({ selectedId, isShowAllItem: true })
    // Null has to get through here, as it is the value that stands for no category.
    if (category !== undefined) set({ category })
  }

  async function chooseSeveral(key: keyof typeof pickers) {
    const chosen = await pickers[key](goodsInfo.value[key])
    if (chosen !== undefined) set({ [key]: chosen })
  }

  function openSelectSearchKey(tap: Event) {
    const entries = INPUT_KEYS.map(({ value, text }) => ({
      text,
      checked: value === goodsInfo.value.inputKey,
      run: () => set({ inputKey: value }),
    }))
    return showMenu(tap, entries)
  }

  // Unlike `count`, `isNarrowed` also takes in the search words and the category, so it tells
  // whether anything at all limits the list.
  return {
    goodsInfo,
    set,
    open: panel.open,
    reset: panel.reset,
    count,
    soughtCode,
    isNarrowed: computed(() => panel.count.value > 0 || goodsInfo.value.category !== null),
    // The search key is emptied too; if it stayed on another field, the code would not be sought
    // among the barcodes.
    searchCode: (code: string) => set({ name: code, inputKey: '' }),
    chooseCategory,
    chooseSeveral,
    openSelectSearchKey,
  }
}

export type GoodsFilters = ReturnType<typeof useGoodsFilters>
