import type { DocumentKind, Party } from '../books/kinds'
import type { NewDocument, Settlement } from '../books/types'
import type { Database } from '../frame/database'

/** Money that changes hands apart from an order, once it has been checked. */
export interface CheckedMoney {
  partyId: number
  accountId: number
  accountItemId: number
  isRefund: boolean
  /** Without a sign. */
  amount: number
  discountAmount: number
  settlements: Settlement[]
  businessTime: number
  remark: string
}

/** How a client's or a supplier's ledger differs from the other's. */
export interface LedgerParty {
  party: Party
  /** The `businessItem` of each kind of order. */
  orderTypes: Partial<Record<DocumentKind, number>>
  /** The account item under which the filter finds its orders. */
  orderItemId: number
  /** The values of the filter `orderItemType`. */
  recordKinds?: Partial<Record<DocumentKind, number>>
  /** The kinds that `moneyDocument` makes. */
  moneyKinds: DocumentKind[]
  moneyDocument(money: CheckedMoney): NewDocument
  /** Refuses a party that does not exist. */
  read(db: Database, id: number): { id: number; balance: number }
}
