import { markStale } from '@/foundation/platform'

/** Runs a request that may have moved money or settled orders, even when its answer is lost. */
export async function changingBalances<Reply>(request: Promise<Reply>): Promise<Reply> {
  try {
    return await request
  } finally {
    markStale('balances')
    markStale('documents')
  }
}
