// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import {
  deleteOrderImage,
  getOrder,
  getOrderImages,
  uploadOrderImages,
  validateOrderEdit,
} from '@/sale/api'
import { getAllData } from '@/sale/startApi'
import { getGoodsListStoredCount } from '@/saleMultilineSelectGoodsModule/goodsDetails'
import { connectShop } from '../connectShop'
import { addPicture } from '../files/pictures'
import { GOODS } from '../goods/seed/fixedGoods'
import { ACTIVITY, fixedOrderSn } from './seed/fixedSales'

it('gives the editor its start data and the stock to check against', async () => {
  connectShop()
  // activityId is a single value and is taken out first, so that what remains is lists.
  const { activityId, ...lists } = await getAllData()
  expect(activityId).toBe(ACTIVITY.id)
  for (const list of Object.values(lists)) expect(list.length).toBeGreaterThan(1)
  const stock = await getGoodsListStoredCount(1, [GOODS.candle.goodsSn, 'unknown'])
  // A number the shop does not know is left out of the map, not reported as 0.
  expect([...stock]).toEqual([[GOODS.candle.goodsSn, { number: 460, availableNumber: 390 }]])
})

it('lets a sold order be changed, but not a revoked one', async () => {
  const db = connectShop()
  expect(await validateOrderEdit(fixedOrderSn(db, 'yesterday'))).toEqual({ allowed: true })
  // The refusal comes back as a message and does not reject the call.
  expect((await validateOrderEdit(fixedOrderSn(db, 'revoked'))).message).toMatch('已撤销')
})

it('attaches a picture to an order once, and takes it off again', async () => {
  const db = connectShop()
  const { order } = await getOrder(fixedOrderSn(db, 'draft'))
  // One byte will do, since no step below looks at the picture's content.
  const bytes = new Uint8Array(1)
  const picture = addPicture(db, { name: '签收单', module: 'sale', type: 'image/png', bytes })
  // The same id goes in twice, and the order must still hold it once.
  await uploadOrderImages(order.id, [picture.id, picture.id])
  // toMatchObject also compares the length of the array, so a duplicate would fail here.
  expect(await getOrderImages(order.id)).toMatchObject([{ imgId: picture.id, imgUrl: picture.url }])
  await deleteOrderImage(order.id, picture.id)
  expect(await getOrderImages(order.id)).toEqual([])
})
