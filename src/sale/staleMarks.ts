export {}

declare module '@/platform/events' {
  interface StaleMarks {
    /** Sale orders or returns have changed. */
    saleListRefresh: undefined
  }
}
