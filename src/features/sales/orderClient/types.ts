import type { Saler } from '@/domain/company/types'
import type { Booked, EditedHeader, Opening, SavedDocument } from '@/domain/documents/editor/types'
import type { SaleClient, SaleOrder } from '../types'
import type { ClientFacts } from './clientFacts'

/** The opening of any document that has a client and a salesperson. */
export interface ClientOpening extends Opening {
  lists: Opening['lists'] & { allSaler: Saler[] }
  header: EditedHeader & { salerId?: number }
  saleClient: SaleClient
  clientFacts: ClientFacts
  /** The salesperson's name, who need not be among those on offer. */
  salerName?: string
  /** It came with prices that its buyer was promised: by a quotation, or in the micro-shop. */
  hasAgreedPrices?: boolean
  /** The saved order as it was loaded, or as far as a backup tells of it. */
  saved?: SavedDocument & Partial<SaleOrder>
  booked?: Booked & { order: SaleOrder }
}
