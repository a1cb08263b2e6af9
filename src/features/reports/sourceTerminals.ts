/** Where an order was written. */
export const SourceTerminalData = {
  ALL: { val: undefined, text: '全部' },
  WHOLESALE: { val: 1, text: '批发单' },
  RETAILUN: { val: 2, text: '零售单(Lumora)' },
  MICRO_SHOP: { val: 3, text: 'Brindle' },
} as const
