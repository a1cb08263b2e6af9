/**
 * What the shop keeps of a supplier. A save sends it back whole, with the members unknown to the app,
 * and without those that the back end has not told.
 */
export interface SupplierVO {
  id?: number
  supplierName: string
  /** The contact person. */
  handler?: string
  cellphone?: string
  phone?: string
  email?: string
  /** In percent. At 0 his goods are free. */
  discount?: number
  showOrder?: number
  /** Any value but 1 is disabled. */
  status?: number
  provinceId?: number | ''
  cityId?: number | ''
  countyId?: number | ''
  address?: string
}

export interface Supplier extends SupplierVO {
  id: number
  /** Above 0 the shop owes him. */
  balance: number
  initDebtAmount?: number
  initDebtTime?: number
  initDebtRemark?: string
}

/** A supplier as an order or a filter holds him. */
export interface SupplierChoice {
  id: number
  /** His name. */
  text: string
  discount: number
}

/** A row of the debts, with what led to his balance. */
export type SupplierSummaryRow = { id?: number | null } & Partial<
  Record<'supplierName' | 'handler' | 'cellphone', string | null> &
    Record<
      | 'beginningBalance'
      | 'currentNeedAmount'
      | 'currentRealAmount'
      | 'currentPromotionAmount'
      | 'orderAboutOtherAmount'
      | 'endingBalance'
      | 'balance',
      number | null
    >
>

/** Of all who were found: those whom the shop owes are payable, those who owe it receivable. */
export type SupplierSituation = Partial<
  Record<
    | 'totalBalance'
    | 'supplierNumber'
    | 'payableSupplierNumber'
    | 'payableBalance'
    | 'receivableSupplierNumber'
    | 'receivableBalance',
    number | null
  >
>
