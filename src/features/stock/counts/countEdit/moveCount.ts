import { batchQueryGoodsBatch } from '@/domain/goods/api/batches'
import { toLineBatch } from '@/domain/goods/rules/stock/batches'
import { BATCH_STATUS, type LineBatch } from '@/domain/goods/types/batches'
import { uniqueArray } from '@/foundation/core/collections/collections'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { totalsOf } from '../rules/counted'
import type { Share } from './openShare'

/**
 * For a count that moves to another warehouse: a batch may have an id of its own there, and goods
 * lose one that is not usable there. `chosen` keeps it, as a count that was moved by mistake comes back.
 */
export async function moveBatches(
  { tally, loadAll }: Pick<Share, 'tally' | 'loadAll'>,
  storehouseId: number,
  chosen: Map<string, LineBatch>,
): Promise<void> {
  await loadAll()
  const inBatches = tally.order.value.flatMap((goodsSn) => {
    const goods = tally.goodsOf(goodsSn)
    const batch = goods?.batch ?? chosen.get(goodsSn)
    return batch && totalsOf(goods).number > 0 ? [{ goodsSn, batch }] : []
  })
  if (inBatches.length === 0) return
  const lstGoodsSn = inBatches.map((goods) => goods.goodsSn)
  const lstBatchSn = uniqueArray(inBatches.map(({ batch }) => batch.batchSn))
  const there = await batchQueryGoodsBatch({ lstGoodsSn, lstBatchSn }, { storehouseId })
  for (const { goodsSn, batch } of inBatches) {
    const row = there.find((other) => other.goodsSn === goodsSn && other.batchSn === batch.batchSn)
    const isUsable = row?.status === BATCH_STATUS.usable
    const own = isUsable ? toLineBatch(row, ServerConfig.quantityPrecision) : undefined
    chosen.set(goodsSn, batch)
    await tally.setBatch(goodsSn, own)
  }
}
