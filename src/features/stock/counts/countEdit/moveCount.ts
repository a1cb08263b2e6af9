import { batchQueryGoodsBatch } from '@/domain/goods/api/batches'
import { toLineBatch } from '@/domain/goods/rules/stock/batches'
import { BATCH_STATUS } from '@/domain/goods/types/batches'
import { uniqueArray } from '@/foundation/core/collections/collections'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { totalsOf } from '../rules/counted'
import type { Share } from './openShare'

/**
 * For a count that moves to another warehouse: a batch may have an id of its own there, and goods
 * lose one that is not usable there.
 */
export async function moveBatches(
  { tally, loadAll }: Pick<Share, 'tally' | 'loadAll'>,
  storehouseId: number,
): Promise<void> {
  await loadAll()
  const inBatches = tally.order.value
    .flatMap((goodsSn) => tally.goodsOf(goodsSn) ?? [])
    .filter((goods) => goods.batch && totalsOf(goods).number > 0)
  if (inBatches.length === 0) return
  const lstGoodsSn = inBatches.map((goods) => goods.goodsSn)
  const lstBatchSn = uniqueArray(inBatches.flatMap((goods) => goods.batch?.batchSn ?? []))
  const there = await batchQueryGoodsBatch({ lstGoodsSn, lstBatchSn }, { storehouseId })
  for (const { goodsSn, batch } of inBatches) {
    const row = there.find((other) => other.goodsSn === goodsSn && other.batchSn === batch?.batchSn)
    const isUsable = row?.status === BATCH_STATUS.usable
    const own = isUsable ? toLineBatch(row, ServerConfig.quantityPrecision) : undefined
    await tally.setBatch(goodsSn, own)
  }
}
