/** Each kind of document, with the letters that its numbers start with. */
export const NUMBER_PREFIX = {
  sale: 'XS',
  saleReturn: 'XT',
  /** Has no lines of its own: what waits is what its sale has not stored out yet. */
  pendingOut: 'DC',
  storeOut: 'CK',
  count: 'PD',
  openingStock: 'QC',
  receipt: 'SK',
  refund: 'SK',
  deposit: 'SK',
  openingDebt: 'SK',
  openingBalance: 'JZ',
} as const

export type DocumentKind = keyof typeof NUMBER_PREFIX

/** Only booked documents count in stock, debts and balances. */
export const STATE = { draft: 1, booked: 2, revoked: 9 } as const
export type DocumentState = (typeof STATE)[keyof typeof STATE]

export const DIRECTION = { out: -1, in: 1 } as const

export interface DocumentLine {
  id: number
  goodsId: number
  unitId: number
  /** Main units in one of that unit when the line was booked. */
  rate: number
  unitQuantity: number
  /** In main units. */
  quantity: number
  direction: -1 | 1
  price: number
  discount: number
  truePrice: number
  trueAmount: number
  isGift: 0 | 1
  batchId: number | null
  /** The sale's line that a store-out takes from. */
  sourceLineId: number | null
  remark: string
  serialNos: string[]
}

/** A line that names its id keeps it when its document is replaced. */
export type NewLine = Pick<DocumentLine, 'goodsId' | 'unitQuantity' | 'direction'> &
  Partial<Omit<DocumentLine, 'quantity'>>

export interface Payment {
  accountId: number
  /** Above 0 money comes into the account, below 0 it leaves. */
  amount: number
  payType?: string
}

/** What a receipt pays of one order; below 0 for a return. */
export interface Settlement {
  orderId: number
  amount: number
}

export interface DocumentHeader {
  kind: DocumentKind
  state: DocumentState
  businessTime: number
  salerId: number | null
  clientId: number | null
  storehouseId: number | null
  /** The order that a store-out or a return was made from. */
  sourceId: number | null
  /** Of a money document, or of an order's other cost. */
  accountItemId: number | null
  /** 1 when the goods leave only through store-out documents. */
  isDeferred: 0 | 1
  /** The lines alone, and the lines less coupon and points. */
  totalAmount: number
  trueTotalAmount: number
  otherCost: number
  wipeZero: number
  /** A receipt's discount or a deposit's gift. */
  discountAmount: number
  /** What the document adds to the client's debt before its payments: below 0 for a return. */
  needAmount: number
  promotionDiscount: number | null
  promotionAmount: number
  couponPromotionAmount: number
  promotionId: number | null
  /** When the client fetches her goods. */
  pickUpTime: number | null
  /** Points earned less points spent. */
  scoreChange: number
  remark: string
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
  /** Paid with it, settled by receipts since, and still open. All are below 0 for a return. */
  realAmount: number
  receiptFinished: number
  receiptRemain: number
}

export interface StoredLine extends DocumentLine {
  /** Main units that store-out documents have taken. */
  outNumber: number
}

export interface StoredDocument extends DocumentRow {
  lines: StoredLine[]
  payments: Required<Payment>[]
  settlements: Settlement[]
}

/** Who acts. A request's `user` is one; a seed also says when. */
export interface Actor {
  id: number
  time?: number
}
