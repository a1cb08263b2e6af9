import { batchQueryGoodsBatch } from '@/domain/goods/api/batches'
import { BATCH_STATUS } from '@/domain/goods/types/batches'
import { uniqueArray } from '@/foundation/core/collections/collections'
import { totalsOf } from '../rules/counted'
import type { Share } from './openShare'

/** Before a count moves to another warehouse: goods lose a batch that is not usable there. */
export async function leaveBatches(share: Share, storehouseId: number): Promise<void> {
  const { tally } = share
  await share.loadAll()
  const inBatches = tally.order.value
    .flatMap((goodsSn) => tally.goodsOf(goodsSn) ?? [])
    .filter((goods) => goods.batch && totalsOf(goods).number > 0)
  if (inBatches.length === 0) return
  const lstGoodsSn = inBatches.map((goods) => goods.goodsSn)
  const lstBatchSn = uniqueArray(inBatches.flatMap((goods) => goods.batch?.batchSn ?? []))
  const there = await batchQueryGoodsBatch({ lstGoodsSn, lstBatchSn }, { storehouseId })
  for (const { goodsSn, batch } of inBatches) {
    const row = there.find((other) => other.goodsSn === goodsSn && other.batchSn === batch?.batchSn)
    if (row?.status !== BATCH_STATUS.usable) await tally.setBatch(goodsSn, undefined)
  }
}
