/** Where an order was written. */
export const SourceTerminalData = {
  RETAILUN: { val: 2, text: '零售单(Lumora)' },
} as const
