import type { Scope } from '../frame/area'
import { type RowOf, TEXT } from '../frame/columns'
import type { DocumentKind } from './kinds'

export type { DocumentKind }

/** Only booked documents count in stock, debts and balances. */
export const STATE = { draft: 1, booked: 2, revoked: 9 } as const
export type DocumentState = (typeof STATE)[keyof typeof STATE]

export const DIRECTION = { out: -1, in: 1 } as const

/** What a line says. */
export const LINE_COLUMNS = {
  goodsId: 'INTEGER NOT NULL REFERENCES skus',
  unitId: 'INTEGER NOT NULL',
  /** Main units in one of that unit when the line was booked. */
  rate: 'REAL NOT NULL DEFAULT 1',
  unitQuantity: 'REAL NOT NULL',
  /** In main units. */
  quantity: 'REAL NOT NULL',
  direction: 'INTEGER NOT NULL',
  /** The document's warehouse, unless the line names another. */
  lineStorehouseId: 'INTEGER NOT NULL REFERENCES storehouses',
  /** Of one main unit, as `updateCosts` works it out. Only for those who may see purchase prices. */
  costPrice: 'REAL NOT NULL',
  /** The goods' purchase price when the line was entered: its cost where nothing was there. */
  guessedCost: 'REAL NOT NULL',
  /** Of a count, whose quantity is the difference: the main units found of the SKU, in all batches. */
  countedNumber: 'REAL',
  price: 'REAL NOT NULL DEFAULT 0',
  /** Who may not set prices has worked the price out from an agreed one. It allows no other. */
  isDerived: 'INTEGER NOT NULL DEFAULT 0',
  discount: 'REAL NOT NULL DEFAULT 100',
  truePrice: 'REAL NOT NULL DEFAULT 0',
  trueAmount: 'REAL NOT NULL DEFAULT 0',
  isGift: 'INTEGER NOT NULL DEFAULT 0',
  /** Sold while a limited-time discount held for it: it has neither earned nor taken points. */
  isDiscounted: 'INTEGER NOT NULL DEFAULT 0',
  batchId: 'INTEGER REFERENCES batches',
  /** What a draft is to make of its batch's dates. */
  produceDate: 'INTEGER',
  expireDate: 'INTEGER',
  /** The order's line that a store-out or store-in hands over; in a transfer, the line that left. */
  sourceLineId: 'INTEGER',
  /** Of a return: the sale's line that it was copied from, which may be gone by now. */
  copiedLineId: 'INTEGER',
  remark: TEXT,
} as const

export interface DocumentLine extends RowOf<typeof LINE_COLUMNS> {
  id: number
  direction: -1 | 1
  isGift: 0 | 1
  serialNos: string[]
}

/** A line that names its id keeps it when its document is replaced. */
export type NewLine = Pick<DocumentLine, 'goodsId' | 'unitQuantity' | 'direction'> &
  Partial<Omit<DocumentLine, 'quantity' | 'costPrice'>>

export interface Payment {
  accountId: number
  /** Above 0 money comes into the account, below 0 it leaves. */
  amount: number
  payType?: string
  /** The online or card trade that collected it. */
  tradeSn?: string | null
}

/** What a receipt or payment settles of one order, with the sign of that order's `needAmount`. */
export interface Settlement {
  orderId: number
  amount: number
}

/** What every document may say of itself as a whole. */
export const HEADER_COLUMNS = {
  salerId: 'INTEGER REFERENCES staff',
  clientId: 'INTEGER REFERENCES clients',
  supplierId: 'INTEGER REFERENCES suppliers',
  storehouseId: 'INTEGER REFERENCES storehouses',
  /** The order that a store-out or a return was made from. */
  sourceId: 'INTEGER REFERENCES documents ON DELETE SET NULL',
  /** Of a money document, or of an order's other cost. */
  accountItemId: 'INTEGER REFERENCES accountItems',
  /** 1 when the goods move only through store-out and store-in documents. */
  isDeferred: 'INTEGER NOT NULL DEFAULT 0',
  /** The lines alone, and the lines less coupon and points. */
  totalAmount: 'REAL NOT NULL DEFAULT 0',
  trueTotalAmount: 'REAL NOT NULL DEFAULT 0',
  otherCost: 'REAL NOT NULL DEFAULT 0',
  wipeZero: 'REAL NOT NULL DEFAULT 0',
  /** A receipt's discount or a deposit's gift. */
  discountAmount: 'REAL NOT NULL DEFAULT 0',
  /** What the shop is to get by it, before its payments: below 0 for a purchase or a sale's return. */
  needAmount: 'REAL NOT NULL DEFAULT 0',
  promotionDiscount: 'REAL',
  promotionAmount: 'REAL NOT NULL DEFAULT 0',
  couponPromotionAmount: 'REAL NOT NULL DEFAULT 0',
  promotionId: 'INTEGER',
  /** When the client fetches her goods. */
  pickUpTime: 'INTEGER',
  /** Points earned less points spent. */
  scoreChange: 'INTEGER NOT NULL DEFAULT 0',
  remark: TEXT,
} as const

export interface DocumentHeader extends RowOf<typeof HEADER_COLUMNS> {
  kind: DocumentKind
  state: DocumentState
  businessTime: number
}

/** What is left out is 0 or empty; a document is booked, and of now, unless it says otherwise. */
export interface NewDocument extends Partial<DocumentHeader> {
  kind: DocumentKind
  lines?: NewLine[]
  payments?: Payment[]
  settlements?: Settlement[]
}

/** A row of the view `documentAmounts`. */
export interface DocumentRow extends DocumentHeader {
  id: number
  ordersSn: string
  optimisticLockVersion: number
  createTime: number
  updateTime: number
  handlerId: number
  storeId: number
  printCounts: number
  /**
   * Paid with it, settled by receipts since, and what these have left. All are below 0 for a return. What the
   * order still asks for may be less: see `askedFor`.
   */
  realAmount: number
  receiptFinished: number
  receiptRemain: number
  /** What it adds to its party's balance: to what a client owes, or to what a supplier is owed. */
  debtChange: number
}

export interface StoredLine extends DocumentLine {
  /** Main units that store-out documents have taken. */
  outNumber: number
  /** Main units that store-in documents have brought. */
  inNumber: number
}

export interface StoredDocument extends DocumentRow {
  lines: StoredLine[]
  payments: Required<Payment>[]
  settlements: Settlement[]
}

/** What a warehouse has of a SKU, in main units. */
export interface StockEntry {
  goodsId: number
  storehouseId: number
  number: number
}

/** Who acts. A request's `user` is one; a seed also says when. */
export interface Actor {
  id: number
  scope?: Scope
  time?: number
}
