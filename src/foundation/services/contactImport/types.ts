import type { Right } from '@/foundation/core/constants/rights'
import type { SaveTicket } from '@/foundation/core/http'

/** Makes a record of each contact, and gives how many were made. */
export type CreateFromContacts = (
  contacts: { name: string; mobile: string }[],
  ticket: SaveTicket,
) => Promise<number>

/** A kind of record that the phone's contacts can become. */
export interface ContactImport {
  type: 'client' | 'supplier'
  right: Right
  /** Where the new records are seen. */
  listState: string
  load(): Promise<CreateFromContacts>
}
