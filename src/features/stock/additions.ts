/**
 * Merges a stale mark that carries no value into `StaleMarks`.
 */
declare module '@/foundation/platform/events' {
  interface StaleMarks {
    journalSettings: undefined
  }
}

/**
 * Makes the file a module; otherwise the block above would declare that module afresh instead of
 * extending it.
 */
export {}
