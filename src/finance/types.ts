export interface SettlementAccount {
  id: number
  name: string
  /** 1 cash, 2 bank, 3 Alipay, 4 WeChat, 0 any other. */
  accountType: number
  /** 1 is enabled. */
  status: number
  showOrder: number
  /** The accounts of store 0 serve every store. */
  storeId: number | null
  storeName?: string | null
}

/** What kind of movement a sum of money is. */
export interface AccountItem {
  id: number
  name: string
  isEnable: number
  /** 0 for an item that is built in. */
  cid: number
}
