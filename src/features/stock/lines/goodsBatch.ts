import { pickBatch } from '@/domain/goods/pickers/batches'
import type { GoodsFacts, LineBatch } from '@/domain/lines/rules/types'

/** In a stock document all units of a SKU share one batch. Answers it, if the user chose one. */
export async function pickGoodsBatch(
  { goodsSn, name, mainUnitName }: Pick<GoodsFacts, 'goodsSn' | 'name' | 'mainUnitName'>,
  batch: LineBatch | undefined,
  place: { storehouseId: number; storehouseName: string; zeroNumber?: boolean },
): Promise<LineBatch | undefined> {
  const line = { timeStamp: 1, label: name, unitName: mainUnitName, rate: 1, batch }
  const lines = await pickBatch({ goodsSn, name, lines: [line], timeStamp: 1, ...place })
  return lines?.[0]?.batch
}
