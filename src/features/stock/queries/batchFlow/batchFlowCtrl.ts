/*
 * Drives the query of stock movements by batch. The warehouse, period, goods and batch are kept as
 * refs, and the paged list builds its query from their current values. Before a page is fetched
 * the warehouse is checked again, so without one the list is empty. The batch depends on both
 * warehouse and goods, so chooseBatch insists on these first.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { getStorehouses } from '@/domain/company/api'
import type { NamedGoods } from '@/domain/goods/types/list'
import { allPages } from '@/foundation/core/http/allPages'
import { toDayjs } from '@/foundation/core/time/dates'
import { toastHint, useScreen } from '@/foundation/platform'
import { chooseOne, presetPeriod, usePagedList } from '@/foundation/widgets'
import { getBatchFlowPage, getGoodsBatchPage } from '../api'
import { chooseGoods } from '../chooseGoods'
import { quantityText } from '../shown'
import { onDevice, useStorehouseChoice } from '../storehouseChoice'

export function useBatchFlow() {
  // There is no entry for all warehouses here, since a page is fetched only for a definite one.
  const storehouse = useStorehouseChoice({
    offered: getStorehouses,
    memory: onDevice('BATCHFLOW_QUERYINFO_STOREHOUSE'),
    offersAll: false,
  })
  const storehouseId = computed(() => storehouse.chosen.value?.id)
  const period = shallowRef(presetPeriod('last30Days'))
  const goods = shallowRef<NamedGoods>()
  const batchSn = ref('')
  // A batch belongs to its goods.
  watch(
    () => goods.value?.goodsSn,
    () => (batchSn.value = ''),
    { flush: 'sync' },
  )

  // The watcher above runs synchronously, so no query can combine newly picked goods with the
  // previous goods' batch. Picking the same goodsSn again keeps the batch.
  const list = usePagedList({
    query: () => ({
      storehouseId: storehouseId.value,
      goodsName: goods.value?.name,
      goodsSn: goods.value?.goodsSn,
      batchSn: batchSn.value || undefined,
      beginTime: period.value.begin,
      endTime: toDayjs(period.value.end).millisecond(0).valueOf(),
    }),
    // checkedId clears a warehouse that is no longer offered. The empty page then stands in for a
    // request without a warehouse.
    load: async (page, query) =>
      (await storehouse.checkedId()) ? getBatchFlowPage(page, query) : { rows: [], total: 0 },
    key: ({ key }) => key,
  })
  useScreen().onStale(['stock', 'goods', 'storehouses'], list.reload)

  async function chooseBatch() {
    if (!storehouseId.value) return toastHint('请选择仓库')
    if (!goods.value) return toastHint('请选择商品')
    const place = { storehouseId: storehouseId.value, goodsSn: goods.value.goodsSn }
    const batches = () => allPages((page) => getGoodsBatchPage(page, place))
    const chosen = await chooseOne({
      title: '选择批次',
      // The entry with an empty batchSn stands for all batches. It is still an object, so choosing
      // it passes the check below and clears the filter.
      items: async () => [{ batchSn: '' }, ...(await batches())],
      key: (batch) => batch.batchSn,
      text: (batch) => batch.batchSn || '全部批次',
      note: (batch) => batch.batchSn && `库存 ${quantityText(batch.number)}`,
      selected: batchSn.value,
    })
    if (chosen) batchSn.value = chosen.batchSn
  }

  const narrowToGoods = (tap: Event) => chooseGoods(tap, goods)

  return { storehouse, period, goods, narrowToGoods, batchSn, chooseBatch, list }
}
