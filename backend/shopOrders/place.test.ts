/*
 * Checks the price that withPromotion gives a line, and that placed orders use up a flash sale.
 * Three goods stand for three cases: a flash sale that is running, one that has not begun, and a
 * limited-time discount. Each line is priced at 12, so the results can be compared.
 */
import { expect, it } from 'vitest'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { DAY } from '../books/seed/fixed'
import { testShop } from '../testShop'
import { MEMBERS } from '../clients/members'
import { placeOrder, withPromotion } from './place'

const { chips, tissue, giftBox } = GOODS

it('asks of its buyers what a flash sale or a limited-time discount comes to', () => {
  const { db } = testShop()
  const now = Date.now()
  // begin counts in days from now: -1 is a sale that is running, 1 one that starts tomorrow.
  const sell = ({ goodsSn, spuId, unitId }: typeof chips, begin: number) =>
    db.insert('flashSales', {
      name: '秒杀',
      state: 2,
      beginTime: now + begin * DAY,
      endTime: now + 2 * DAY,
      spuId,
      goodsSn,
      createTime: now,
      updateTime: now,
      creatorName: '',
      lastEditorName: '',
      goodsRows: JSON.stringify([{ goodsSn, unitId, flashPrice: 3, quantity: 5 }]),
    })
  sell(chips, -1)
  sell(tissue, 1)
  const memberId = MEMBERS.wang.id
  const priced = ({ id: goodsId, unitId }: typeof chips, unitQuantity = 1) =>
    withPromotion(db, memberId, { goodsId, unitId, unitQuantity, price: 12 })
  // A flash price of 3 against 12 is 25 percent.
  expect(priced(chips)).toMatchObject({ price: 12, truePrice: 3, promotionDiscount: 25 })
  // The gift box has no flash sale and falls to its discount: 80 percent of 12 is 9.6.
  expect(priced(giftBox)).toMatchObject({ price: 12, truePrice: 9.6, promotionDiscount: 80 })
  expect(priced(tissue)).not.toHaveProperty('truePrice')

  // Takes four of the five on offer. One more still gets the flash price; two would exceed what is
  // left, so that line gets no promotion.
  placeOrder(db, { memberId, paymentType: 'cod', lines: [priced(chips, 4)] })
  expect(priced(chips, 1)).toMatchObject({ truePrice: 3 })
  expect(priced(chips, 2)).not.toHaveProperty('truePrice')
})
