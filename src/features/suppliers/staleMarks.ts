import { markStale } from '@/foundation/platform'

/** Runs a request that may have changed suppliers, even when its answer is lost. */
export async function changingSuppliers<Reply>(request: Promise<Reply>) {
  try {
    return await request
  } finally {
    markStale('suppliers')
  }
}
