/** The player's buttons beside the one that closes it. */
export interface PlayerButtons {
  edit?: boolean
  delete?: boolean
  custom?: { name: string }
}
