/*
 * Drives the query of batches in stock, with totals for the stored, near-expiry and expired
 * quantities. One search key, the warehouse, the sort and the filters feed a single query, and
 * withSideFigures joins the page request with the one for the sums. Another screen may open this
 * one with a goodsSn, which becomes the first search key. The warehouse is kept only as long as
 * the screen's state and is not remembered.
 */
import { computed, ref, shallowRef } from 'vue'
import { getStockStorehouses } from '@/domain/company/api'
import { pickStorehouseAmong } from '@/domain/company/pickers/stores'
import { BATCH_GOODS_STATE } from '@/domain/goods/types/batches'
import { withoutEmptyFields } from '@/foundation/core/http'
import { useScreen } from '@/foundation/platform'
import { type HalfDay, useFilters, usePagedList, withSideFigures } from '@/foundation/widgets'
import { pickUpFilter } from '../../pickers/pickUpFilter'
import { type BatchSort, nextBatchSort, pickUpTimeOf } from '../../rules/batchQuery'
import { getBatchStockPage, getBatchSums } from '../api'
import { quantityText } from '../shown'
import { wordsQuery } from '../stockFilters'
import type { Named } from '../types'

export const SORTS = [
  { sidx: '', text: '默认排序' },
  { sidx: 'expireDate', text: '到期日期' },
  { sidx: 'produceDate', text: '生产日期' },
  { sidx: 'number', text: '库存' },
]

const STATES = [
  { value: BATCH_GOODS_STATE.normal, text: '正常' },
  { value: BATCH_GOODS_STATE.nearExpiry, text: '临期' },
  { value: BATCH_GOODS_STATE.expired, text: '已过期' },
]

/** The key may stand in any of the fields that carry it. */
const ANY_FIELD = 3

/**
 * Only zeroNumber has a starting value. The others stay undefined until the user sets them, and so
 * do not narrow the list.
 */
interface BatchFilters {
  batchGoodsState?: number
  zeroNumber: boolean
  beginPickUp?: HalfDay
  endPickUp?: HalfDay
}

export function useBatchStock() {
  const screen = useScreen<'eventmenu.batchQuery'>()
  const searchKey = ref(screen.params.goodsSn ?? '')
  const storehouse = shallowRef<Named | null>(null)
  const sort = shallowRef<BatchSort>({ sidx: '', sord: '' })
  const filters = useFilters<BatchFilters>(
    () => ({ zeroNumber: false }),
    () => [
      { kind: 'chips', key: 'batchGoodsState', label: '批次状态', options: STATES },
      pickUpFilter('beginPickUp', '取货时间从'),
      pickUpFilter('endPickUp', '取货时间到'),
      { kind: 'switch', key: 'zeroNumber', label: '包含零库存' },
    ],
  )

  const load = withSideFigures(getBatchStockPage, getBatchSums)
  const list = usePagedList({
    // The key "SP1" goes out as barCode, goodsSn, goodsName and searchBatchSn together, and the
    // operator makes a hit in one of them enough. When zeroNumber is off, the spread of false adds
    // no field at all, rather than a 0.
    query(): object {
      const { batchGoodsState, zeroNumber, beginPickUp, endPickUp } = filters.values.value
      return withoutEmptyFields({
        operator: ANY_FIELD,
        storehouseId: storehouse.value?.id,
        batchGoodsState,
        ...wordsQuery(searchKey.value),
        searchBatchSn: searchKey.value,
        ...sort.value,
        beginPickUpTime: pickUpTimeOf(beginPickUp),
        endPickUpTime: pickUpTimeOf(endPickUp),
        ...(zeroNumber && { zeroNumber: 1 }),
      })
    },
    load,
    // A batch number is unique neither across goods nor across warehouses, so all three parts are
    // needed to tell rows apart.
    key: (row) => `${row.goodsSn}-${row.batchSn}-${row.storehouseId}`,
  })
  screen.onStale(['stock', 'goods', 'storehouses'], list.reload)

  // Until the sums arrive each text is undefined, which keeps a total not yet known apart from a
  // stock of 0.
  const figures = computed(() => {
    const sums = list.summary.value?.figures
    return [
      { label: '批次库存', text: sums && quantityText(sums.batchStoredSum) },
      { label: '临期', text: sums && quantityText(sums.warningBatchStoredSum) },
      { label: '已过期', text: sums && quantityText(sums.expireBatchStoredSum) },
    ]
  })

  // The picker's undefined leaves the choice alone, while null is a real answer that means all
  // warehouses. A plain truthiness test would make it impossible to go back to all.
  async function chooseStorehouse() {
    const options = { selectedId: storehouse.value?.id, offersAll: true }
    const picked = await pickStorehouseAmong(getStockStorehouses, options)
    if (picked !== undefined) storehouse.value = picked
  }

  const sortBy = (sidx: string) => (sort.value = nextBatchSort(sort.value, sidx))

  return { searchKey, storehouse, chooseStorehouse, filters, sort, sortBy, list, figures }
}
