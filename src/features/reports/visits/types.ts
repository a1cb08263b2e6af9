/*
 * Joins a visit with its client's id and name.
 */
import type { ClientVisit } from '@/features/clients/types'
import type { Sent } from '@/foundation/core/http/sent'

export type VisitedRow = Sent<ClientVisit & { clientId: number; clientName: string }>
