import { expect, it } from 'vitest'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { DAY } from '../books/seed/fixed'
import { testShop } from '../testShop'
import { withPromotion } from './place'

const { chips, tissue, giftBox } = GOODS

it('asks of its buyers what a flash sale or a limited-time discount comes to', () => {
  const { db } = testShop()
  const now = Date.now()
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
  const priced = ({ id: goodsId, unitId }: { id: number; unitId: number }) =>
    withPromotion(db, { goodsId, unitId, unitQuantity: 1, price: 12 })
  expect(priced(chips)).toMatchObject({ price: 12, truePrice: 3, promotionDiscount: 25 })
  expect(priced(giftBox)).toMatchObject({ price: 12, truePrice: 9.6, promotionDiscount: 80 })
  expect(priced(tissue)).not.toHaveProperty('truePrice')
})
