/**
 * Describes a stored deletion request and the states it is compared with.
 */
export const DeletionState = { submitted: 1, withdrawn: 2, barred: 3 } as const

export interface DeletionRequest {
  reason?: string | null
  state?: number | null
}
