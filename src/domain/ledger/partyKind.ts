import type { Right } from '@/foundation/core/constants/rights'
import type { RowsPage } from '@/foundation/core/http'
import type { StaleMarks } from '@/foundation/platform/events'
import type { Period } from '@/foundation/widgets'
import type { DebtsPage, Named, OpeningDebt, OpenOrder, StoredMoney } from './types'

/** Whom money is received from or paid to. Above 0 the balance is what is owed. */
export interface Party extends Named {
  /** Shown until it has been read anew. */
  balance?: number
}

/** The words for money that goes one way. */
export interface MoneyTexts {
  name: string
  amountLabel: string
  nothingEntered: string
  booked: string
}

/** How one kind of money entry differs from the others. The window and the correction serve all. */
export interface MoneyKind extends MoneyTexts {
  discountLabel: string
  /** What the stored record is called. */
  typeTitle: string
  /** The official account can tell the party of it. */
  isTold?: true
  /** Where the money can also go back. */
  refund?: MoneyTexts
  /** The account item, where the user has no choice. */
  fixedItemId?: number
  /** The user's setting that keeps her last account item. */
  itemConfigKey?: string
}

export interface DebtQuery {
  keyword: string
  balanceFrom?: number
  balanceTo?: number
  categoryId?: number
  onlyOwing: boolean
}

export interface OpenOrdersQuery {
  partyId: number
  ordersSn: string
  period?: Period
}

export interface OrderToSettle {
  ordersSn: string
  /** Of the list in which it was found. */
  period?: Period
}

export interface MoneyReference {
  businessSn: string
  oppositeSideId: number
}

/** The orders that a payment may name as those it settles. */
export interface OpenOrders {
  /** Otherwise a payment names only the order from which it was begun. */
  canBeSettled(): boolean
  list(page: number, query: OpenOrdersQuery): Promise<RowsPage<OpenOrder>>
  /** Nothing when the order has been settled. */
  find(order: OrderToSettle): Promise<OpenOrder | undefined>
  /** A stored payment with its orders; nothing when it settles none. */
  settledBy(reference: MoneyReference): Promise<StoredMoney | undefined>
}

/** All that the debt list, the ledger, the money window and the opening debt know of a party. */
export interface PartyKind {
  /** What the balance and the opening debt requests call her id. */
  idField: string
  paths: Record<
    'balance' | 'openingDebt' | 'ledger' | 'book' | 'correct' | 'record' | 'pictures',
    string
  > & {
    /** The debt before a period. Without it the ledger shows the period's sums alone. */
    initialDebt?: string
  }
  rights: Record<'pay' | 'correct', Right>
  texts: Record<
    /** "客户", "应收" and "实收", or "供应商", "应付" and "实付". */
    | 'noun'
    | 'due'
    | 'paid'
    | 'debtsTitle'
    /** What is owed the other way round. */
    | 'prepaid'
    | 'openingDebtRefused'
    | 'otherStoreRefused',
    string
  >
  pick(selectedId?: number): Promise<Named | undefined>
  read(id: number): Promise<{ name: string; openingDebt: Partial<OpeningDebt> }>
  describeBalance(balance?: number): { label: string; amount?: number; owed: boolean }
  debts: {
    /** The `load` of one list, which may keep its sums from page to page. */
    createLoad(): (page: number, query: DebtQuery) => Promise<DebtsPage>
    /** Above the sum that is owed, by or to that many. */
    owedLabel(count?: number): string
    /** The subject of the parties' own records. */
    staleWith: keyof StaleMarks
    category?: { label: string; pick(selectedId?: number): Promise<Named | null | undefined> }
    openLedger(party: Party): unknown
  }
  /** The values of `orderItemType`. A ledger that has them is also searched by account, item and handler. */
  recordKinds?: { value: number; text: string }[]
  money: { payment: MoneyKind; deposit?: MoneyKind }
  openOrders?: OpenOrders
  /** Where a stored payment has a paper: its code in printing, and the right to print it. */
  paper?: { orderType: number; right: Right }
}
