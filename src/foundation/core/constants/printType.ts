/**
 * Numbers the kinds of print job and names them by number.
 */
export const PrintType = {
  printLabel: 1,
  printQRCode: 2,
  printTicket: 3,
  printTypeName: { 1: '打印商品标签', 2: '打印商品二维码', 3: '打印小票' },
} as const
