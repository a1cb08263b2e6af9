import type { LineBatch } from '@/domain/goods/types/batches'
import type { Database } from '../frame/database'
import { refuse } from '../frame/replies'

const NUMBER_LENGTH = 50

/** The number of the batch that goods are of when nobody has named another. */
export const INITIAL_BATCH = '初始批次'

/** The batch that incoming goods name by id or by number. An unknown number is put on file. */
export function batchIdFor(
  db: Database,
  goodsId: number,
  sent: Partial<Omit<LineBatch, 'batchSnNumber'>>,
): number | undefined {
  const find = (column: string, value: string | number) =>
    db.value<number>(`SELECT id FROM batches WHERE goodsId = ? AND ${column} = ?`, goodsId, value)
  if (sent.batchId) return find('id', sent.batchId) ?? refuse('批次不存在')
  const batchSn = sent.batchSn?.trim()
  if (!batchSn) return undefined
  if (batchSn.length > NUMBER_LENGTH) refuse(`批次号不能超过${NUMBER_LENGTH}个字`)
  const dates = { produceDate: sent.produceDate || null, expireDate: sent.expireDate || null }
  return find('batchSn', batchSn) ?? db.insert('batches', { goodsId, batchSn, ...dates })
}
