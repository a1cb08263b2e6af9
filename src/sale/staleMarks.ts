import { markBalancesStale } from '@/finance/staleMarks'
import { markGoodsStale } from '@/good/staleMarks'
import { markStale } from '@/platform'

declare module '@/platform/events' {
  interface StaleMarks {
    /** Sale orders or returns have changed. */
    saleListRefresh: undefined
  }
}

/** An order has moved goods and money: every screen that shows stock, debts or accounts is behind. */
export function markSaleStale(): void {
  markStale('saleListRefresh')
  markBalancesStale()
  markGoodsStale()
}
