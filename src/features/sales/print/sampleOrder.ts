/*
 * Builds a made-up sale or return in the shape of a server reply and converts it just as a fetched
 * one is, so a template preview needs no request.
 */
import type { PrintedLineReply } from '@/domain/documents/print/printableLines'
import { OrderType } from '@/foundation/core/constants/orderType'
import { type PrintableOrder, toPrintableOrder } from './printableOrder'

/**
 * Each line's figures agree: 40 at 90 percent is 36, times 2 is 72, and 30 times 4.45 is 133.5.
 */
const LINES: PrintedLineReply[] = [
  {
    goodsSn: 'A001',
    goodName: '天然矿泉水',
    specs: '550ml',
    barCode: '6901234567892',
    unit: '箱',
    mainUnitName: '瓶',
    goodsUnitList: [
      { unitName: '瓶', main: 1, salePrice: 2 },
      { unitName: '箱', rate: 24 },
    ],
    rate: 24,
    unitQuantity: 2,
    price: 40,
    discount: 90,
    truePrice: 36,
    trueAmount: 72,
  },
  {
    goodsSn: 'B012',
    goodName: '薯片',
    specs: '番茄味',
    barCode: '6909876543213',
    batchSn: 'P0601',
    remark: '轻拿轻放',
    unit: '袋',
    goodsUnitList: [{ unitName: '箱', rate: 12 }],
    unitQuantity: 30,
    price: 4.45,
    truePrice: 4.45,
    trueAmount: 133.5,
  },
]

/** What the preview of a template shows in place of a real order. */
export function sampleOrder(orderType: number, businessTime: number): PrintableOrder {
  const isSale = orderType === OrderType.saleOrder
  // The amounts hang together, so change them as a set. Lines of 205.5 less the coupon of 10 give
  // 195.5; plus 5 and less 0.5 make 200. With 150 paid, 50 stays open, which moves the balance
  // from 300 to 350 for a sale or 250 for a return. Lines take the order's own type, so none is
  // marked as exchanged.
  const reply = {
    order: {
      ordersSn: `${isSale ? 'XS' : 'XT'}00000001`,
      state: 2,
      businessTime,
      clientName: '示例客户',
      contactNumber: '13800000000',
      depotName: '总仓',
      salerName: '张三',
      handlerName: '李四',
      remark: '下午三点前送到',
      couponPromotionAmount: 10,
      trueTotalAmount: 195.5,
      otherCost: 5,
      otherAccountItemName: '运费',
      wipeZero: 0.5,
      alreadyPaid: 150,
      beforeBalance: 300,
      orderURL: '示例单据',
    },
    orderGood: LINES.map((line) => ({ ...line, type: orderType })),
    saleCombinedPays: [{ accountName: '现金', amount: 150 }],
    extraData: { banlance: isSale ? 350 : 250, clientScore: 128 },
  }
  return toPrintableOrder(reply, orderType, [])
}
