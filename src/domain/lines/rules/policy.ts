export const GOODS_MAX_NUMBER = {
  NINTH: 999_999_999,
  PRICE: 99_999_999,
  AMOUNT: 9_999_999_999,
} as const

export type SalePriceLimitType =
  'lowestTradePrice' | 'lastFactoryPrice' | 'factoryPrice' | 'tradePrice' | 'enabledClientItemPrice'

/** How one kind of document treats its lines, for this company and this user. */
export interface LinePolicy {
  pricePrecision: number
  quantityPrecision: number
  /** No further goods may enter a document that has this many lines. */
  limitNum: number
  /** Lines can be marked as gifts, which count 0. */
  isSaleSetGift: boolean
  /** What gives way when a true price or an amount is typed. */
  followsTruePrice: 'discount' | 'price'
  mayChangePrice: boolean
  mayChangeDiscount: boolean
  mayDeleteDraftLines: boolean
  /** The price below which a line is flagged. Missing while the company has no such rule. */
  salePriceLimitType?: SalePriceLimitType
  maySeeLimitPrice: boolean
}

/** A document with nothing special about it. Each kind states where it differs. */
export const PLAIN_POLICY: LinePolicy = {
  pricePrecision: 2,
  quantityPrecision: 2,
  limitNum: 500,
  isSaleSetGift: false,
  followsTruePrice: 'discount',
  mayChangePrice: true,
  mayChangeDiscount: true,
  mayDeleteDraftLines: true,
  maySeeLimitPrice: true,
}
