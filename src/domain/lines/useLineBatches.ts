import { setting } from '@/domain/company/settings'
import { watch } from 'vue'
import { batchQueryGoodsBatch, getEarliestBatchGoodsStoredList } from '@/domain/goods/api/batches'
import { toLineBatch } from '@/domain/goods/rules/batches'
import {
  BATCH_STATUS,
  type GoodsBatch,
  type LineBatch,
  type StoredBatch,
} from '@/domain/goods/types/batches'
import { uniqueArray } from '@/foundation/core/collections/collections'
import type { GoodsContext } from './goodsDetails'
import { isPicked } from './rules/lines'
import type { LineStore } from './store/lineStore'
import { GOODS_TRADE_TYPE, type OrderLine } from './rules/types'

function usesDefaultBatch(): boolean {
  return setting('goodsBatchEnable') && setting('defaultEarliestBatchForOrder')
}

/** Goods can be returned into a batch that the warehouse no longer holds, but not sold from it. */
function confirmedBatch(line: OrderLine, known: readonly GoodsBatch[], places: number) {
  const { goodsSn, batch } = line
  const row = known.find((other) => other.goodsSn === goodsSn && other.batchSn === batch?.batchSn)
  if (row?.status === BATCH_STATUS.usable) return toLineBatch(row, places)
  if (!batch || line.type === GOODS_TRADE_TYPE.WHOLESALE) return undefined
  return { ...batch, batchId: undefined, batchSnNumber: 0 } satisfies LineBatch
}

/** Keeps the batches and serial numbers of a document's lines in step with its warehouse. */
export function useLineBatches({
  store,
  context,
}: {
  store: LineStore
  context: () => GoodsContext
}) {
  const places = store.policy.quantityPrecision
  const earliestBatches = new Map<string, Promise<StoredBatch | undefined>>()
  let batchesStorehouseId = context().storehouseId
  let reloading: Promise<unknown> = Promise.resolve()

  const batchLines = () =>
    store.entries.flatMap((entry) => (entry.batchEnable ? entry.unitList.filter(isPicked) : []))
  const keyOf = (goodsSn: string) => `${context().storehouseId} ${goodsSn}`

  /** Each SKU is asked for once in each warehouse. Without an answer the user chooses herself. */
  function askForEarliest(lines: readonly OrderLine[]) {
    const goodsSns = uniqueArray(lines.map((line) => line.goodsSn))
    const unknown = goodsSns.filter((goodsSn) => !earliestBatches.has(keyOf(goodsSn)))
    if (unknown.length === 0) return
    const reply = getEarliestBatchGoodsStoredList(unknown, context()).catch(() => [])
    for (const goodsSn of unknown) {
      const own = reply.then((rows) => rows.find((row) => row.goodsSn === goodsSn))
      earliestBatches.set(keyOf(goodsSn), own)
    }
  }

  /** Gives each sold line without a batch the earliest one, where the company wants that. */
  async function giveDefaultBatches(): Promise<void> {
    await reloading
    if (!usesDefaultBatch() || store.policy.incoming === 'purchase') return
    const lines = batchLines().filter(
      (line) => !line.batch && line.type === GOODS_TRADE_TYPE.WHOLESALE,
    )
    askForEarliest(lines)
    for (const line of lines) {
      const earliest = await earliestBatches.get(keyOf(line.goodsSn))
      const isStillWanted =
        earliest?.storehouseId === context().storehouseId && !store.lineOf(line)?.batch
      if (earliest && isStillWanted) store.setBatch(line, toLineBatch(earliest, places))
    }
  }

  async function confirmBatches() {
    const lines = batchLines().filter((line) => line.batch)
    const place = { ...context() }
    // They go first, so that a failed request leaves nothing of another warehouse behind.
    if (place.storehouseId !== batchesStorehouseId) store.leaveWarehouse()
    batchesStorehouseId = place.storehouseId
    if (lines.length === 0) return
    const lstGoodsSn = uniqueArray(lines.map((line) => line.goodsSn))
    const lstBatchSn = uniqueArray(lines.flatMap((line) => line.batch?.batchSn ?? []))
    const known = await batchQueryGoodsBatch({ lstGoodsSn, lstBatchSn }, place)
    if (context().storehouseId !== place.storehouseId) return
    for (const line of lines) {
      const now = store.lineOf(line)?.batch
      const isChosenSince = now !== undefined && now !== line.batch
      if (!isChosenSince) store.setBatch(line, confirmedBatch(line, known, places))
    }
  }

  /** For another warehouse, and for lines that were restored or copied. */
  async function reloadBatches(): Promise<void> {
    const reload = reloading.then(confirmBatches)
    reloading = reload.catch(() => undefined)
    await reload
    await giveDefaultBatches()
  }

  watch(() => store.revision, giveDefaultBatches)

  return { reloadBatches, giveDefaultBatches }
}
