/*
 * Pins the sums and texts of shop orders: grouping lines by goods number, discounts and totals,
 * repricing, the wording of states and of the question before cancelling, the shipping notice, and
 * the share of a sale that one order returns. Small builders fill in a plain line or sold good, so
 * each case names only what matters to it.
 */
import { expect, it, test } from 'vitest'
import type { OrderGood } from '@/features/sales/types'
import type { ShopOrder, ShopOrderLine } from '../types'
import {
  cancelQuestion,
  groupGoods,
  orderStateText,
  repriced,
  soldForOrder,
  totalsOf,
} from './shopOrders'
import { shippingOf } from './shipping'

const lineOf = (given: Partial<ShopOrderLine>) =>
  ({
    goodsSn: 'A',
    quantity: 1,
    unitQuantity: 1,
    price: 10,
    truePrice: 10,
    ...given,
  }) as ShopOrderLine

it('groups the lines of one goods number, and leaves out of its totals what is given away', () => {
  const groups = groupGoods([
    lineOf({ id: 1, goodsName: '薯片', unitQuantity: 3, price: 12.5, truePrice: 11 }),
    lineOf({ id: 2, goodsSn: 'B', unitQuantity: 2, price: 8, truePrice: 8, promotionDiscount: 85 }),
    lineOf({ id: 3, goodsName: '整箱', unitQuantity: 4, truePrice: 0 }),
  ])
  // The group takes its name from its first line, so the later 整箱 does not show.
  expect(groups.map(({ goodsSn, goodName, goods }) => [goodsSn, goodName, goods.length])).toEqual([
    ['A', '薯片', 2],
    ['B', undefined, 1],
  ])
  // A line without a promotion counts as 100 percent, which is 10 in tenths; 85 percent becomes
  // 8.5.
  expect(groups.map(({ promotionDiscount }) => promotionDiscount)).toEqual([10, 8.5])
  // 11 of 12.5 is 88 percent.
  expect(groups[0]?.goods[0]?.discount).toBe(88)
  // 3 × 11 and 2 × 8 make 49 for 5 units. The 4 units at a true price of 0 have a discount of 0
  // and count in neither figure.
  expect(totalsOf(groups)).toEqual({ trueTotalAmount: 49, totalQuantity: 5 })
})

// A typed price is cut and not rounded: 7.559 becomes 7.55, and the discount of 75.5 follows from
// the cut price. The discount itself is rounded, so 2 of 3 gives 66.67. Typing the price that is
// already there changes nothing, which is why 12.3456 keeps its four places. A price of 0 forces
// the true price to 0 but still reads as 100 percent.
test.each([
  [10, 7.5, { truePrice: 7.5, discount: 75 }],
  [3, 2, { truePrice: 2, discount: 66.67 }],
  [10, 7.559, { truePrice: 7.55, discount: 75.5 }],
  [10, 0, { truePrice: 0, discount: 0 }],
  [10, undefined, { truePrice: 0, discount: 0 }],
  [0, 5, { truePrice: 0, discount: 100 }],
  [12.3456, 12.3456, { truePrice: 12.3456, discount: 100 }],
  [undefined, undefined, { truePrice: undefined, discount: undefined }],
])('at a price of %s, a true price typed as %s gives %o', (price, typed, expected) => {
  const [line] = groupGoods([lineOf({ price, truePrice: price })])[0]?.goods ?? []
  expect(line && repriced(line, typed)).toMatchObject(expected)
})

// State 0 is worded by the way of paying: cash on delivery waits for confirmation, anything else
// for payment. The unknown state 7 gets the general word.
test.each([
  [0, 'cod', '待确认'],
  [0, 'wxpayPub', '待付款'],
  [3, 'cod', '待出售'],
  [-1, 'cod', '已撤销'],
  [7, 'cod', '其它'],
])('state %i paid by %s reads %s', (state, paymentType, text) => {
  expect(orderStateText({ state, paymentType })).toBe(text)
})

// The way of paying matters only once the payment status is 1; with 0 the question speaks of the
// conversion that is lost.
test.each([
  [1, 'wxpayPub', '微信公众号支付'],
  [1, 'balance', '余额支付付款'],
  [0, 'wxpayPub', '不可转为销售单'],
])(
  'cancelling an order with payment status %i by %s warns of %s',
  (paymentStatus, paymentType, text) => {
    expect(cancelQuestion({ paymentStatus, paymentType } as ShopOrder)).toContain(text)
  },
)

it('tells the buyer of the parcels that have a number, or of the goods alone', () => {
  const order = { memberOrdersDtList: [lineOf({ goodsName: '薯片' })] }
  const parcel = (deliverySn: string, senderMobile?: string) => ({
    deliverySn,
    senderMobile,
    deliverySender: { id: 1, senderName: '总店', senderMobile: '0571' },
  })
  expect(shippingOf(order, [])).toEqual({ logisticsType: 4, shippingList: [{ itemDesc: '薯片' }] })
  // SF1 has no mobile of its own and takes 0571 from its deliverySender, while SF2 keeps its 138.
  // The parcel without a number is dropped.
  expect(shippingOf(order, [parcel(''), parcel('SF1'), parcel('SF2', '138')])).toMatchObject({
    logisticsType: 1,
    shippingList: [
      { trackingNo: 'SF1', itemDesc: '薯片', consignorContact: '0571' },
      { trackingNo: 'SF2', consignorContact: '138' },
    ],
  })
  expect(shippingOf(order, [parcel('')]).shippingList).toEqual([])
})

const ordered = (goodsSn: string, unit: string, unitQuantity: number | undefined, truePrice = 10) =>
  lineOf({ goodsSn, unit, unitQuantity, truePrice })

/**
 * By default 5 boxes of 12 are sold, which is 60 pieces, at 10 a box for 50.
 */
const soldGood = (given: Partial<OrderGood>) =>
  ({
    goodsSn: 'A',
    unit: '箱',
    rate: 12,
    unitQuantity: 5,
    quantity: 60,
    truePrice: 10,
    trueAmount: 50,
    isGift: 0,
    ...given,
  }) as OrderGood

// Each expected triple is unitQuantity, quantity and trueAmount. With 6 boxes ordered at 9, the 5
// sold at 9 are taken first and 1 more from the line at 10, yet the result keeps the sale's order.
// Two lines of 3 find only 5 boxes: the first takes 3 and the second the 2 that remain. A gift's
// amount stays 0, although 2 boxes at 10 would make 20.
test.each<[string, ShopOrderLine[], Partial<OrderGood>[], number[][]]>([
  ['all of a sale of its own', [ordered('A', '箱', 5)], [{}], [[5, 60, 50]]],
  ['its part of a line that others share', [ordered('A', '箱', 2)], [{}], [[2, 24, 20]]],
  ['not what others have ordered', [ordered('A', '箱', 5)], [{ goodsSn: 'B' }, {}], [[5, 60, 50]]],
  ['nor other units', [ordered('A', '瓶', 5)], [{}], []],
  [
    'its own price first',
    [ordered('A', '箱', 6, 9)],
    [{}, { truePrice: 9, trueAmount: 45 }],
    [
      [1, 12, 10],
      [5, 60, 45],
    ],
  ],
  ['each piece once', [ordered('A', '箱', 3), ordered('A', '箱', 3)], [{}], [[5, 60, 50]]],
  ['all, where it is not known how much', [ordered('A', '箱', undefined)], [{}], [[5, 60, 50]]],
  ['a gift as a gift', [ordered('A', '箱', 2)], [{ isGift: 1, trueAmount: 0 }], [[2, 24, 0]]],
])('of a sale, a shop order returns %s', (_what, memberOrdersDtList, sold, expected) => {
  const goods = soldForOrder({ memberOrdersDtList }, sold.map(soldGood))
  expect(goods.map((good) => [good.unitQuantity, good.quantity, good.trueAmount])).toEqual(expected)
})
