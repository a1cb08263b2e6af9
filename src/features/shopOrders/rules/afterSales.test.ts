/*
 * Pins what is read out of an after-sales request: the text and the possible actions for each
 * pairing of type and state, and the specs and pictures of its goods. The goods pass through
 * toShownLines and then groupGoods, so the last test covers both steps together.
 */
import { expect, it, test } from 'vitest'
import type { AfterSalesGoods } from '../afterSalesTypes'
import { returnOrderState, toShownLines } from './afterSales'
import { groupGoods } from './shopOrders'

const [RETURN, REFUND] = ['rejectAndRefund', 'refund']

test.each([
  [RETURN, 1, {}, '待商家处理，买家已申请退货退款', ['reject', 'agreeToReturn']],
  [RETURN, '2', {}, '待买家退货，商家已同意售后', ['reject', 'receiveAndRefund']],
  [RETURN, 3, {}, '待商家收货，买家已退货', ['reject', 'receiveAndRefund']],
  [REFUND, '1', {}, '待商家处理，买家已申请仅退款', ['reject', 'refund']],
  [REFUND, 4, {}, '退款失败', []],
  [RETURN, 4, { remark: '余额不足' }, '退款失败，余额不足', []],
  [REFUND, 5, {}, '退款中', []],
  [REFUND, 6, { businessType: 1 }, '已完成，退款成功', []],
  [RETURN, 6, { businessType: '0' }, '已完成，线下退款成功', []],
  [REFUND, -1, { refuseReason: 2 }, '已关闭', []],
  [REFUND, '-1', { refuseReason: 0 }, '已关闭，买家取消售后申请', []],
])('%s in state %s %o reads %s', (afterSalesType, afterSalesState, more, name, actions) => {
  // The row's own values are spread last and so replace the defaults. States come as numbers and
  // as text, because both must read alike.
  const request = { afterSalesType, afterSalesState, businessType: 1, refuseReason: 0, ...more }
  const remark = 'remark' in more ? more.remark : undefined
  expect(returnOrderState(request, remark)).toEqual({ name, actions })
})

it('knows no step for a refund in a state of returns', () => {
  const request = { afterSalesType: REFUND ?? '', businessType: 1, refuseReason: 0 }
  // State 2 waits for the buyer's parcel, as a row above shows for returns. A refund without goods
  // has no such step, so the answer is undefined and not a guess.
  expect(returnOrderState({ ...request, afterSalesState: 2 })).toBeUndefined()
})

it('shows variants by specs and packets, with pictures where one of the goods has its own', () => {
  const lineOf = (given: Partial<AfterSalesGoods>) =>
    ({ goodsSn: 'A', goodsImg: 'a.png', price: 10, truePrice: 10, ...given }) as AfterSalesGoods
  const groups = groupGoods(
    toShownLines([
      lineOf({ colorName: '红', sizeName: 'M', skuImgUrl: 'red.png' }),
      lineOf({ colorName: '蓝', quantity: 24, packetNumber: 12 }),
      lineOf({ goodsSn: 'B' }),
    ]),
  )
  // One line of A has its own picture, so the blue one falls back to a.png, while B has none and
  // shows nothing. Blue has no size, and its 24 pieces in packets of 12 read as 2 packets.
  expect(groups.map(({ goods }) => goods.map(({ specs, picture }) => [specs, picture]))).toEqual([
    [
      ['红 · M', 'red.png'],
      ['蓝 · 2包×12', 'a.png'],
    ],
    [['', undefined]],
  ])
})
