import type { TableRow } from '@/foundation/core/export/types'
import type { Sent } from '@/foundation/core/http/sent'

export type DocType = 'pdf' | 'excel'

export type TemplateType = 'clientDebtShareByOrder' | 'clientDebtShareByDetail'

export type FieldGroup =
  | 'dataFormat'
  | 'titleInfo'
  | 'totalInfo'
  | 'totalInfoDetail'
  | 'orderDetail'
  | 'collectionDetail'
  | 'saleDetail'
  | 'otherDetail'

/** Decides how a column is aligned and written, and how wide it is. */
export type ColumnKind =
  'text' | 'short' | 'date' | 'sn' | 'picture' | 'quantity' | 'price' | 'amount'

/** One thing that a statement can show. */
export interface TemplateField {
  /** Its group, a point, and the field of a row. */
  fieldKey: string
  titleType: FieldGroup
  displayName: string
  /** Above 0 it is shown. A data format holds the value of its chosen option. */
  selectedFlag: number
  enableFlag: number
  showOrder: number
  kind: ColumnKind
  btns?: { value: number; text: string }[]
  isOnlyPdf?: boolean
}

/** One record of the ledger. What lowers the debt is below 0. */
export interface StatementRecord extends TableRow {
  businessTime: number
  businessSn: string
  typeName: string
  needAmount: number
  realAmount: number
  /** What it adds to the debt, and the debt after it. */
  balanceDueAmount: number
  accumulateDebt: number
  /** What receipts inside and outside the period have settled of an order. */
  currentPeriodReceiptAmount: number
  nonCurrentPeriodReceiptAmount: number
  alreadyAmount: number
  /** What a receipt has let off, and what it has settled of orders. */
  discountAmount: number
  writeOffAmount: number
}

/** A line of goods. A return's quantities and amount are below 0. */
export interface StatementLine extends TableRow {
  businessTime: number
  businessSn: string
  unit: string
  mainUnit: string
  rate: number
  unitQuantity: number
  quantity: number
  truePrice: number
  trueAmount: number
}

/** What changed the debt besides goods and money: costs, reductions, the opening debt. */
export interface StatementOther extends TableRow {
  businessTime: number
  businessSn: string
  typeName: string
  amount: number
}

export interface StatementTotals extends TableRow {
  initialDebt: number
  totalNeedAmount: number
  totalRealAmount: number
  endDebt: number
  /** These four add up to `totalNeedAmount`, with the discounts taken off. */
  saleAmount: number
  rejectAmount: number
  otherAmount: number
  discountAmount: number
}

/** A client's account over a period, oldest first. */
export interface Statement {
  client: Partial<Record<'clientName' | 'contacts' | 'clientCellphone' | 'address', string>>
  totals: StatementTotals
  orderDetail: StatementRecord[]
  collectionDetail: StatementRecord[]
  saleDetail: StatementLine[]
  rejectDetail: StatementLine[]
  otherDetail: StatementOther[]
}

/** As it is printed: what a row lacks is an empty cell. */
export type StatementToPrint = { [Part in keyof Statement]: Sent<Statement[Part]> }
