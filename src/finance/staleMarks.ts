import { markStale } from '@/platform'

declare module '@/platform/events' {
  interface StaleMarks {
    /** The records that make up a client's balance have changed. */
    refreshClientRecord: undefined
    /** An account or its balance has changed. */
    refreshAccountList: undefined
    refreshAccountItemList: undefined
  }
}

/** For whoever books, changes or revokes something that a client or an account has a part in. */
export function markBalancesStale(): void {
  markStale('refreshClientRecord')
  markStale('refreshClientList')
  markStale('refreshAccountList')
}

/** Runs a request that may have moved money or settled orders, even when its answer is lost. */
export async function changingBalances<Reply>(request: Promise<Reply>): Promise<Reply> {
  try {
    return await request
  } finally {
    markBalancesStale()
    markStale('saleListRefresh')
  }
}
