/** Ends a subscription. */
export type Release = () => void

/** How far a transfer is, in bytes. */
export interface Transfer {
  loaded: number
  total: number
}
