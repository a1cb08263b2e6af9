import { markStale } from '@/foundation/platform'

export interface GoodsChange {
  spuId: number
  change: 'inserted' | 'updated' | 'deleted'
}

export function markGoodsStale(change?: GoodsChange): void {
  markStale('goods', change)
}
