import { markStale } from '@/foundation/platform'

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** A client was added, changed or deleted, or her points have moved. */
    clients: undefined
    /** The client with this id is gone: her detail goes back. */
    deletedClient: number
  }
  interface AppEvents {
    /** The client with this id was deleted: whoever has chosen her drops her. */
    refreshClinentChoosed: number
  }
}

/** Runs a request that may have changed clients, even when its answer is lost. */
export async function changingClients<Reply>(request: Promise<Reply>) {
  try {
    return await request
  } finally {
    markStale('clients')
  }
}
