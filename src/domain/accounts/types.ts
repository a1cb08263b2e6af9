export interface SettlementAccount {
  id: number
  name: string
  /** 1 cash, 2 bank, 3 Alipay, 4 WeChat, 0 any other. */
  accountType?: number | null
  /** 1 is enabled. */
  status?: number | null
  showOrder?: number | null
  /** The accounts of store 0 serve every store. */
  storeId?: number | null
  storeName?: string | null
}

/** What kind of movement a sum of money is. */
export interface AccountItem {
  id: number
  name: string
  isEnable?: number | null
  /** 0 for an item that is built in. */
  cid?: number | null
}

/** The built-in account items that the app treats apart from the others. */
export const ACCOUNT_ITEM_ID = {
  opening: 1,
  discount: 5,
  deposit: 6,
  commission: 7,
  transfer: 10,
  retail: 41,
} as const

export interface AccountSums {
  enableTotalBalance?: number | null
  disableTotalBalance?: number | null
  totalCount?: number | null
}

/** What an account held, or somebody owed, when the company began to keep its books here. */
export interface OpeningBalance {
  initAmount?: number | null
  initTime?: number | null
  initRemark?: string | null
}
