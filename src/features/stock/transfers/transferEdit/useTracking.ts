/*
 * Keeps one record per goods number with the chosen batch and serial numbers, and adjusts it as
 * the out warehouse or the lines change. Both choosers need an out warehouse and write through one
 * merging function. A change of warehouse drops the serial numbers at once, while batches stay
 * until the reload has compared them with the new warehouse's stock. That reload is also handed
 * out, so that the caller can run it together with its own reading of the goods.
 */
import { onMounted, shallowRef, watch } from 'vue'
import type { EditedDocument } from '@/domain/documents/editor/types'
import type { Heading } from '@/domain/documents/editor/useHeading'
import { batchQueryGoodsBatch } from '@/domain/goods/api/batches'
import { toLineBatch } from '@/domain/goods/rules/stock/batches'
import { BATCH_STATUS } from '@/domain/goods/types/batches'
import type { GoodsEntry } from '@/domain/lines/rules/types'
import { uniqueArray } from '@/foundation/core/collections/collections'
import { toastShow, withSpinner } from '@/foundation/platform'
import { pickGoodsBatch } from '../../lines/goodsBatch'
import { createGoodsSerialNos } from '../../lines/goodsSerialNos'
import { inMainUnits } from '../../rules/quantities'
import type { Tracking, TransferOpening } from './types'

/** The batch and the serial numbers of each SKU, chosen in the out warehouse. */
export function useTracking(
  { opening, store, header }: EditedDocument<TransferOpening>,
  heading: Heading,
) {
  // The ref is shallow, so a change is noticed only when the whole record is replaced; writing
  // into it in place would trigger nothing.
  const tracking = shallowRef(opening.tracking)
  const serialWindow = createGoodsSerialNos()
  const batchOf = (goodsSn: string) => tracking.value[goodsSn]?.batch
  const serialNosOf = (goodsSn: string) => tracking.value[goodsSn]?.serialNos ?? []

  // Merges by key: choosing serial numbers for goods that have a batch keeps the batch. A key
  // given as undefined still overwrites, which is how `{ batch: undefined }` clears one.
  function change(goodsSn: string, chosen: Tracking[string]) {
    tracking.value = { ...tracking.value, [goodsSn]: { ...tracking.value[goodsSn], ...chosen } }
  }

  function place() {
    const depot = heading.depot.value
    return depot && { storehouseId: depot.id, storehouseName: depot.name }
  }

  async function chooseBatch(goods: GoodsEntry) {
    const here = place()
    if (!here) return toastShow('请选择调出仓库')
    const batch = await pickGoodsBatch(goods, batchOf(goods.goodsSn), here)
    if (batch) change(goods.goodsSn, { batch })
  }

  async function chooseSerialNos({ goodsSn, name, unitList }: GoodsEntry) {
    const here = place()
    if (!here) return toastShow('请先选择调出仓库再操作！')
    const serialNos = await serialWindow.choose({
      ...here,
      goodsSn,
      name,
      mode: 'select',
      chosen: serialNosOf(goodsSn),
      quantity: inMainUnits(unitList),
      quantityName: '调拨数量',
    })
    if (serialNos) change(goodsSn, { serialNos })
  }

  /** A batch stays only where the out warehouse has it, and takes its stock there. */
  async function reloadGoodsBatch() {
    const chosen = store.entries.flatMap(({ goodsSn }) => {
      const batch = batchOf(goodsSn)
      return batch ? { goodsSn, batchSn: batch.batchSn } : []
    })
    // Remembered before the request, so that an answer for a warehouse the user has since left is
    // dropped below.
    const storehouseId = header.depotId
    if (chosen.length === 0) return
    const lstGoodsSn = chosen.map(({ goodsSn }) => goodsSn)
    const lstBatchSn = uniqueArray(chosen.map(({ batchSn }) => batchSn))
    const known = await withSpinner(
      batchQueryGoodsBatch({ lstGoodsSn, lstBatchSn }, { storehouseId }),
    )
    if (storehouseId !== header.depotId) return
    for (const { goodsSn, batchSn } of chosen) {
      // Goods and batches are sent as two separate lists, so the pair has to be matched here. A
      // pair with no row, or whose row is not usable, loses its batch.
      const row = known.find((other) => other.goodsSn === goodsSn && other.batchSn === batchSn)
      const isUsable = row?.status === BATCH_STATUS.usable
      change(goodsSn, {
        batch: isUsable ? toLineBatch(row, store.policy.quantityPrecision) : undefined,
      })
    }
  }

  onMounted(() => opening.isUnsaved && reloadGoodsBatch())
  watch(
    () => header.depotId,
    () => {
      // Only goods still in the document are carried over, each with its batch alone.
      const batches = store.entries.map(({ goodsSn }) => [goodsSn, { batch: batchOf(goodsSn) }])
      tracking.value = Object.fromEntries(batches)
    },
  )

  /** Goods that were taken out and come back are other pieces. */
  watch(
    () => store.entries,
    () => {
      for (const goodsSn of Object.keys(tracking.value)) {
        // Goods without an entry and goods with a total of 0 both count as taken out. Their batch
        // stays.
        const isOut = !store.entryOf(goodsSn)?.totalQuantity
        if (isOut && serialNosOf(goodsSn).length > 0) change(goodsSn, { serialNos: [] })
      }
    },
  )

  return { tracking, batchOf, serialNosOf, chooseBatch, chooseSerialNos, reloadGoodsBatch }
}
