import { BATCH_STATUS, type GoodsBatch, type StoredBatch } from '@/domain/goods/types/batches'
import { countOn } from '../../books/documents'
import type { Database } from '../../frame/database'
import type { Input } from '../../frame/input'
import { readSetting } from '../../frame/settings'

// A sold order may take again what it holds. Drafts hold stock only where the company says so.
const BATCHES = `
  SELECT batches.id AS batchId, batchSn, goodsSn, :storehouseId AS storehouseId,
    produceDate, expireDate, expiredWarning,
    round((SELECT total(availableNumber) FROM stockMoves
      WHERE batchId = batches.id AND storehouseId = :storehouseId
        AND documentId IS NOT (SELECT id FROM documents WHERE ordersSn = :ordersSn))
    - (SELECT total(quantity) FROM documentLines CROSS JOIN documents ON documents.id = documentId
      WHERE :deductsDrafts AND batchId = batches.id AND lineStorehouseId = :storehouseId
        AND state = 1 AND kind = 'sale' AND ordersSn != :ordersSn), 6) AS number
  FROM batches JOIN skus ON skus.id = batches.goodsId JOIN spus ON spus.id = spuId
  WHERE goodsSn IN (SELECT value FROM json_each(:goodsSns))
  ORDER BY produceDate IS NULL, produceDate, batches.id`

/** The batches of these SKUs, the earliest first, with what the asking document can take of them. */
export function readBatches(db: Database, input: Input, goodsSns: string[], storehouseId: number) {
  const rows = db.all<StoredBatch>(BATCHES, {
    goodsSns: JSON.stringify(goodsSns),
    storehouseId,
    ordersSn: input.text('ordersSn') || input.text('ignoreReduceOrdersSn'),
    deductsDrafts: input.flag('reduceDraftInventoryFlag'),
  })
  return rows.map((row) => ({
    ...row,
    produceDate: row.produceDate ?? undefined,
    expireDate: row.expireDate ?? undefined,
    expiredWarning: row.expiredWarning ?? undefined,
  }))
}

export const hasStock = (batch: StoredBatch) => batch.number > 0

const USED_UP = 1

export function toGoodsBatch({
  batchId,
  storehouseId,
  expiredWarning,
  ...batch
}: StoredBatch): GoodsBatch {
  return { ...batch, id: batchId, status: batch.number > 0 ? BATCH_STATUS.usable : USED_UP }
}

/**
 * The prefix, and the next free number in as many digits as fill the company's length. A number is
 * handed out before its purchase is saved, so what is on file does not tell which are taken.
 */
export function nextBatchSn(db: Database): string {
  const { prefix = '', length = 0 } =
    readSetting<{ prefix?: string; length?: number }>(db, 'batchSnGenerator') ?? {}
  const rows = db.all<{ batchSn: string }>('SELECT batchSn FROM batches')
  const taken = new Set(rows.map((row) => row.batchSn))
  for (;;) {
    const number = countOn(db, `batch ${prefix}`)
    const batchSn = prefix + String(number).padStart(length - prefix.length, '0')
    if (!taken.has(batchSn)) return batchSn
  }
}
