/**
 * Ties kinds of documents to numeric codes, and the codes to the names shown for them. The type of
 * the codes is derived from this object, so a code added here without a name below fails to
 * compile.
 */
const codes = {
  allOrder: 0,
  saleOrder: 1,
  saleReturnOrder: 2,
  purchaseOrder: 3,
  purchaseReturnOrder: 4,
  retailOrder: 5,
  transferOrder: 6,
  clientDebtBilling: 7,
  storeInOrder: 8,
  storeOutOrder: 9,
  storeWoutOrder: 10,
  pickGoodsOrder: 13,
  receiptOrder: 21,
  fastReceiptOrder: 22,
  logisticsOrder: 31,
  ehsopLogisticsOrder: 32,
  eorder: 33,
  packeLabelOrder: 100,
  packeLabelWoutOrWinStoreOrder: 101,
  customLabel: 203,
} as const

type OrderTypeCode = (typeof codes)[keyof typeof codes]

/**
 * The second half of the type lets any number be looked up: 13 gives a name, while 11, which is no
 * code, gives undefined.
 */
const typeName: Readonly<Record<OrderTypeCode, string> & Partial<Record<number, string>>> = {
  0: '全部单据',
  1: '销售单',
  2: '销售退货单',
  3: '采购单',
  4: '采购退货单',
  5: '零售单',
  6: '库存调拨单',
  7: '客户对账单',
  8: '入库单',
  9: '出库单',
  10: '待出库单',
  13: '拣货单',
  21: '收款单',
  22: '快速收款单',
  31: '快递单',
  32: '电商平台订单',
  33: '电子面单',
  100: '贴包单',
  101: '贴包单',
  203: '商品条码',
}

/** The documents whose prints can carry QR codes. */
const typeOfQRCode: readonly OrderTypeCode[] = [
  codes.saleOrder,
  codes.saleReturnOrder,
  codes.purchaseOrder,
  codes.purchaseReturnOrder,
  codes.receiptOrder,
  codes.storeOutOrder,
  codes.fastReceiptOrder,
]

/** Kinds of document. The codes travel in requests and end the device keys of printing. */
export const OrderType = { ...codes, typeName, typeOfQRCode } as const
