/** The account in which customers' online payments are collected for the shop. */
export interface ProxyAccount {
  totalIncome: number
  totalCash: number
  balance: number
  /** While a withdrawal is being processed. */
  isLock: boolean
}

export interface Withdrawal {
  cashSn: string
  status?: string | null
  amount?: number | null
  cashAccount?: string | null
  cashName?: string | null
  createTime?: number | null
}

export interface ProxyRecord {
  recordSn: string
  businessItem?: number | null
  /** Below 0 when it leaves. */
  amount?: number | null
  createTime?: number | null
}

export interface WithdrawalRequest {
  cashAccount: string
  cashName: string
  amount?: number
  verifyCode: string
  smsCode: string
}

/** The `statusCode`s of a withdrawal's two steps, beside success. */
export const CASH_STATUS = { wrongCode: 2, notSent: 3 } as const

/** Banks pay whole fen, whatever the company's price precision is. */
export const PROXY_PLACES = 2
