import { setting } from '@/domain/company/settings'
import { watch } from 'vue'
import { batchQueryGoodsBatch, getEarliestBatchGoodsStoredList } from '@/domain/goods/api/batches'
import { asNewBatch, toLineBatch } from '@/domain/goods/rules/stock/batches'
import { BATCH_STATUS, type GoodsBatch, type StoredBatch } from '@/domain/goods/types/batches'
import { uniqueArray } from '@/foundation/core/collections/collections'
import { batchPlaceOf, type GoodsContext } from './goodsDetails'
import { isPicked } from './rules/lines'
import type { LineStore } from './store/lineStore'
import { GOODS_TRADE_TYPE, type OrderLine } from './rules/types'

function usesDefaultBatch(): boolean {
  return setting('goodsBatchEnable') && setting('defaultEarliestBatchForOrder')
}

/** Goods that come in keep the dates that were entered for them, which may correct those on file. */
function usableBatch(line: OrderLine, known: readonly GoodsBatch[], places: number) {
  const { goodsSn, batch, type } = line
  const row = known.find((other) => other.goodsSn === goodsSn && other.batchSn === batch?.batchSn)
  if (row?.status !== BATCH_STATUS.usable) return undefined
  const { batchId, batchSnNumber, ...onFile } = toLineBatch(row, places)
  const entered = type === GOODS_TRADE_TYPE.WHOLESALE ? undefined : batch
  return { ...onFile, ...entered, batchId, batchSnNumber }
}

/** Goods can come into a batch that the warehouse no longer holds, but not be sold from it. */
function soldOutBatch({ batch, type }: OrderLine) {
  if (!batch || type === GOODS_TRADE_TYPE.WHOLESALE) return undefined
  return asNewBatch(batch)
}

interface Host {
  store: LineStore
  context: () => GoodsContext
}

/** Keeps the batches and serial numbers of a document's lines in step with its warehouse. */
export function createLineBatches({ store, context }: Host) {
  const places = store.policy.quantityPrecision
  const earliestBatches = new Map<string, Promise<StoredBatch | undefined>>()
  let batchesStorehouseId = context().storehouseId
  let reloading: Promise<unknown> = Promise.resolve()

  const place = () => batchPlaceOf({ store, context: context() })
  const batchLines = () =>
    store.entries.flatMap((entry) => (entry.batchEnable ? entry.unitList.filter(isPicked) : []))
  const keyOf = (goodsSn: string) => `${context().storehouseId} ${goodsSn}`

  /** Each SKU is asked for once in each warehouse. Without an answer the user chooses herself. */
  function askForEarliest(lines: readonly OrderLine[]) {
    const goodsSns = uniqueArray(lines.map((line) => line.goodsSn))
    const unknown = goodsSns.filter((goodsSn) => !earliestBatches.has(keyOf(goodsSn)))
    if (unknown.length === 0) return
    const reply = getEarliestBatchGoodsStoredList(unknown, place()).catch(() => [])
    for (const goodsSn of unknown) {
      const own = reply.then((rows) => rows.find((row) => row.goodsSn === goodsSn))
      earliestBatches.set(keyOf(goodsSn), own)
    }
  }

  /**
   * Gives each line of a sale without a batch the earliest one, where the company wants that. What
   * goes out in exchange for returned goods is chosen by hand.
   */
  async function giveDefaultBatches(): Promise<void> {
    await reloading
    const hasWarehouse = context().storehouseId !== undefined
    if (!usesDefaultBatch() || store.policy.incoming || !hasWarehouse) return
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

  const linesWithBatch = () => batchLines().filter((line) => line.batch)

  /** A line whose batch is not usable here gets what `instead` gives, or loses it. */
  async function renewBatches(lines: readonly OrderLine[], instead?: typeof soldOutBatch) {
    const from = place()
    if (lines.length === 0) return
    const lstGoodsSn = uniqueArray(lines.map((line) => line.goodsSn))
    const lstBatchSn = uniqueArray(lines.flatMap((line) => line.batch?.batchSn ?? []))
    const meanwhile = lines.map((line) => store.lineOf(line)?.batch)
    const known = await batchQueryGoodsBatch({ lstGoodsSn, lstBatchSn }, from)
    if (context().storehouseId !== from.storehouseId) return
    for (const [index, line] of lines.entries()) {
      const now = store.lineOf(line)?.batch
      const isChosenSince = now !== undefined && now !== meanwhile[index]
      if (!isChosenSince) store.setBatch(line, usableBatch(line, known, places) ?? instead?.(line))
    }
  }

  /** For another warehouse, which is not asked what it has of them until the user wants that. */
  function keepBatches() {
    const lines = linesWithBatch()
    store.leaveWarehouse()
    for (const line of lines) {
      store.setBatch(line, line.batch && { ...line.batch, batchSnNumber: 0 })
    }
  }

  function confirmBatches() {
    const lines = linesWithBatch()
    const { storehouseId } = context()
    // They go first, so that a failed request leaves nothing of another warehouse behind.
    if (storehouseId !== batchesStorehouseId) store.leaveWarehouse()
    batchesStorehouseId = storehouseId
    return renewBatches(lines, soldOutBatch)
  }

  /** On the user's word: only batches that are usable here stay. Tells how many lines lost theirs. */
  async function recheckBatches(): Promise<number> {
    await reloading
    const lines = linesWithBatch()
    await renewBatches(lines)
    return lines.filter((line) => store.lineOf(line)?.batch?.batchSn !== line.batch?.batchSn).length
  }

  /** For another warehouse, and for lines that were restored or copied. */
  async function reloadBatches(): Promise<void> {
    const reload = reloading.then(confirmBatches)
    reloading = reload.catch(() => undefined)
    await reload
    await giveDefaultBatches()
  }

  return { reloadBatches, keepBatches, recheckBatches, giveDefaultBatches }
}

/** Also gives default batches to the lines that an editor adds. */
export function useLineBatches(host: Host) {
  const batches = createLineBatches(host)
  watch(() => host.store.revision, batches.giveDefaultBatches)
  return batches
}
