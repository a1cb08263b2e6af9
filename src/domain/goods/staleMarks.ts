import { markStale } from '@/foundation/platform'

export interface GoodsChange {
  spuId: number
  change: 'inserted' | 'updated' | 'deleted'
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** Without a goods item, any number of them may have changed. */
    goods: GoodsChange | undefined
  }
}

export function markGoodsStale(change?: GoodsChange): void {
  markStale('goods', change)
}
