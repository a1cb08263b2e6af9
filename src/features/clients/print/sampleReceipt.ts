/*
 * Builds an example receipt from invented data, with the given time as the date of the receipt and
 * of both orders.
 */
import type { PrintableReceipt } from '@/domain/printing/types'

/**
 * The figures agree: 328 and 180 settled make 508, which is the 500 paid plus the 8 discount. The
 * second order keeps 260 - 180 = 80 open, the balance shown.
 */
export const sampleReceipt = (now: number): PrintableReceipt => ({
  clientRecord: {
    id: 1,
    businessSn: 'SK00000001',
    typeName: '收款',
    businessItem: 2,
    businessItemName: '销售收入',
    oppositeSideId: 1,
    oppositeSideName: '示例客户',
    accountId: 1,
    accountName: '现金',
    handlerName: '李四',
    createTime: now,
    payOrCharge: 0,
    needAmount: -8,
    realAmount: 500,
    discountAmount: 8,
    remark: '上月货款',
    optimisticLockVersion: 0,
  },
  receiptWholesales: [
    {
      ordersSn: 'XS00000001',
      businessTime: now,
      finalAmount: 328,
      receiptRemain: 328,
      receiptAmount: 328,
    },
    {
      ordersSn: 'XS00000002',
      businessTime: now,
      finalAmount: 260,
      receiptRemain: 260,
      receiptAmount: 180,
    },
  ],
  banlance: 80,
})
