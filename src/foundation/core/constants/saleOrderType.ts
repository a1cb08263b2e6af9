/** Whoever opens a sale order says, as `orderIndustryType`, what it knows of its kind. */
export const SALE_ORDER_TYPE = {
  UNKNOWN: { id: 0 },
  HOME_TEXTILE: { id: 1 },
  DEFAULT: { id: 2 },
} as const
