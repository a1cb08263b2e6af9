/*
 * Builds a made-up order of two lines for template previews, as a sale or a return depending on
 * the item type. Its amounts agree with each other, so a change to one usually means changing
 * others.
 */
import type { PrintableLine, PrintableOrder } from '../types'

function sampleLine(type: 1 | 2, line: Partial<PrintableLine>): PrintableLine {
  // The defaults describe 2 cases of 24, hence 48 bottles, at 40 less 10 percent: 36 each and 72
  // together. Fields in `line` come last and win.
  return {
    id: 1,
    type,
    goodsSn: 'A001',
    goodName: '天然矿泉水',
    specs: '550ml',
    barCode: '6901234567892',
    unit: '箱',
    mainUnitName: '瓶',
    units: [{ unitName: '箱', rate: 24 }],
    unitQuantity: 2,
    quantity: 48,
    price: 40,
    discount: 90,
    truePrice: 36,
    trueAmount: 72,
    mainUnitPrice: 2,
    isGift: 0,
    remark: '',
    attributes: {},
    ...line,
  }
}

/** What the preview of a template shows in place of a real order. */
export function sampleOrder(itemType: 1 | 2, businessTime: number): PrintableOrder {
  // The lines add up to 72 + 133.5 = 205.5; less 10 of coupon, plus 5 of other cost, less 0.5
  // rounding gives 200. With 150 paid, 50 is open, which moves the balance of 300 to 350 or, for a
  // return, 250.
  return {
    order: {
      ordersSn: `${itemType === 1 ? 'XS' : 'XT'}00000001`,
      itemType,
      state: 2,
      businessTime,
      clientName: '示例客户',
      cellPhone: '13800000000',
      depotName: '总仓',
      salerName: '张三',
      handlerName: '李四',
      remark: '下午三点前送到',
      totalQuantity: 32,
      totalAmount: 205.5,
      couponPromotionAmount: 10,
      promotionAmount: 0,
      otherCost: 5,
      otherAccountItemName: '运费',
      wipeZero: 0.5,
      totalInvoiceAmount: 200,
      alreadyPaid: 150,
      beforeBalance: 300,
      orderURL: '示例单据',
    },
    orderGood: [
      sampleLine(itemType, {}),
      sampleLine(itemType, {
        id: 2,
        goodsSn: 'B012',
        goodName: '薯片',
        specs: '番茄味',
        barCode: '6909876543213',
        batchSn: 'P0601',
        remark: '轻拿轻放',
        unit: '袋',
        mainUnitName: '袋',
        units: [{ unitName: '箱', rate: 12 }],
        unitQuantity: 30,
        quantity: 30,
        price: 4.45,
        discount: 100,
        truePrice: 4.45,
        trueAmount: 133.5,
      }),
    ],
    saleCombinedPays: [{ accountName: '现金', amount: 150 }],
    serialNos: [],
    extraData: { banlance: itemType === 1 ? 350 : 250, score: 128 },
  }
}
