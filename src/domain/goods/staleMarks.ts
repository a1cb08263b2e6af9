/*
 * Marks goods as stale, optionally saying which item changed and how.
 */
import { markStale } from '@/foundation/platform'

export type GoodsChange = { change: 'inserted' } | { change: 'updated' | 'deleted'; spuId: number }

export function markGoodsStale(change?: GoodsChange): void {
  markStale('goods', change)
}
