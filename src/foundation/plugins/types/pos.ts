/** What the terminal is asked to do. `type_code` says what; the rest depends on it. */
export interface PosRequest {
  type_code: string
  appid?: string
  /** Our number of the trade. */
  order_no?: string
  /** The terminal's own number of it. */
  traceNo?: string
  amount?: number
  print_info?: string
  remark?: string
}

export interface PosAnswer {
  cancelled?: boolean
  /** The terminal's number of the trade or refund that it has made. */
  traceNo?: string
  /** The terminal's own data, which only the back end reads. */
  tradeEx?: unknown
}

/** Only the builds for smart POS terminals have it. A failure's message is the terminal's reason. */
export interface PosPaymentPlugin {
  payAction(request: PosRequest): Promise<PosAnswer | null | undefined>
  payActionForFuyou(request: PosRequest): Promise<PosAnswer | null | undefined>
}
