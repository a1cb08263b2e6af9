import { setting } from '@/domain/company/settings'
import type { GoodsFacts, LineBatch } from './rules/types'

/** Once the company has switched batches off, only one that was chosen before still shows. */
export const showsBatch = ({ batchEnable }: Pick<GoodsFacts, 'batchEnable'>, batch?: LineBatch) =>
  batchEnable === 1 && (setting('goodsBatchEnable') || batch !== undefined)
