/** Choices of the personal setting `defaultPaymentAPP`. The disabled need scan-to-pay or a POS. */
export const DefaultPayments = [
  { value: 1, label: '默认上次收款方式', as: 'Last', disabled: false },
  { value: 2, label: '扫码收款', as: 'Scan', disabled: true },
  { value: 3, label: '现金收款', as: 'Cash', disabled: false },
  { value: 4, label: 'POS刷卡收款', as: 'Pos', disabled: true },
] as const
