import { markStale } from '@/foundation/platform'

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** A supplier was added, changed or deleted. */
    suppliers: undefined
    /** The supplier with this id is gone: his detail leaves. */
    deletedSupplier: number
  }
}

/** Runs a request that may have changed suppliers, even when its answer is lost. */
export async function changingSuppliers<Reply>(request: Promise<Reply>) {
  try {
    return await request
  } finally {
    markStale('suppliers')
  }
}
