import { markStale } from '@/foundation/platform'

/** Runs a request that may have changed clients, even when its answer is lost. */
export async function changingClients<Reply>(request: Promise<Reply>) {
  try {
    return await request
  } finally {
    markStale('clients')
  }
}
