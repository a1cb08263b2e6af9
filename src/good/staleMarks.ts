import { markStale } from '@/platform'

export interface GoodsChange {
  spuId: number
  change: 'inserted' | 'updated' | 'deleted'
}

declare module '@/platform/events' {
  interface StaleMarks {
    /** Without a goods item, any number of them may have changed. */
    goodListRefresh: GoodsChange | undefined
  }
}

export function markGoodsStale(change?: GoodsChange): void {
  markStale('goodListRefresh', change)
}
