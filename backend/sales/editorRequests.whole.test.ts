/*
 * Runs the app's own request functions against the backend, so that both ends of a request are
 * checked together. Each test first calls connectShop(), which has the app's requests answered by
 * a shop whose database the test can also read and write directly. The tests cover what the sale
 * editor needs: start data, stock, storage locations, the remembered warehouse, permission to
 * edit, and pictures.
 */
import { expect, it } from 'vitest'
import { getAllUserConfig } from '@/foundation/core/commonDataInterface'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { getStorageLocationsByGoodsSnList } from '@/domain/goods/api/locations'
import { getOrder, storedOrderPictures, validateOrderEdit } from '@/features/sales/api'
import { lastSaleChoices } from '@/features/sales/lastOrder'
import { getAllData } from '@/features/sales/editing/startApi'
import { getGoodsListStoredCount } from '@/domain/lines/goodsDetails'
import { connectShop } from '../connectShop'
import { addPicture } from '../files/pictures'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { STORES } from '../books/seed/fixed'
import { ACTIVITY, fixedOrderSn } from './seed/fixedSales'

it('gives the editor its start data and the stock to check against', async () => {
  connectShop()
  // Everything except the running activity must be a list, since the loop below checks the length
  // of whatever is left.
  const { running, ...lists } = await getAllData()
  expect(running).toEqual({ activityId: ACTIVITY.id })
  for (const list of Object.values(lists)) expect(list.length).toBeGreaterThan(1)
  // A number that is unknown still gets an entry, with zeros. For the candle the two counts differ
  // by 70 (460 - 390), so mixing them up would be noticed.
  const stock = await getGoodsListStoredCount(1, [GOODS.candle.goodsSn, 'unknown'])
  expect([...stock]).toEqual([
    [GOODS.candle.goodsSn, { number: 460, availableNumber: 390 }],
    ['unknown', { number: 0, availableNumber: 0 }],
  ])
})

it("finds the remembered warehouse, which is shared with the user's other devices, at the next start", async () => {
  connectShop()
  const { allDept } = await getAllData()
  // The second warehouse is used so that a fallback to the first one can't pass for a remembered
  // choice.
  const depotId = allDept[1]!.id
  lastSaleChoices.remember({ depot: allDept[1] })
  // Remembering is not awaited here, so the test polls until the choice can be read.
  await expect.poll(() => lastSaleChoices.getLastDepot(allDept)?.id).toBe(depotId)
  // Replaces the configuration in memory with the one from the server, as a new start would. The
  // choice is found again only if it had been stored there.
  ServerConfig.userConfigData = await getAllUserConfig()
  expect(lastSaleChoices.getLastDepot(allDept)?.id).toBe(depotId)
})

it('names the storage locations of copied goods', async () => {
  const db = connectShop()
  const { id: goodsId, goodsSn } = GOODS.candle
  const locationId = db.insert('storageLocations', { storehouseId: 1, name: '门口' })
  db.insert('goodsStorageLocations', { goodsId, locationId, position: 0 })
  // Unlike the stock request, this one leaves out goods it does not know.
  expect(await getStorageLocationsByGoodsSnList([goodsSn, 'unknown'])).toEqual([
    { goodsSn, storehouseId: 1, storageLocationNames: ['门口'] },
  ])
})

it("lets a sold order be changed, but no revoked one and none of another's shop", async () => {
  const db = connectShop()
  expect(await validateOrderEdit(fixedOrderSn(db, 'yesterday'))).toEqual({ allowed: true })
  expect((await validateOrderEdit(fixedOrderSn(db, 'revoked'))).message).toMatch('已撤销')
  // Has no WHERE, so it applies to whichever staff member is signed in. The order that was allowed
  // above is then refused for its shop alone.
  db.run('UPDATE staff SET homeStoreId = ?, editOtherComStore = 0', STORES.south.id)
  expect((await validateOrderEdit(fixedOrderSn(db, 'yesterday'))).message).toMatch('其他门店')
})

it('attaches a picture to an order once, and takes it off again', async () => {
  const db = connectShop()
  const { order } = await getOrder(fixedOrderSn(db, 'draft'))
  const bytes = new Uint8Array(1)
  const picture = addPicture(db, { name: '签收单', module: 'sale', type: 'image/png', bytes })
  // The same picture is sent twice in one request and must be listed once.
  await storedOrderPictures(order.id).attach([picture.id, picture.id])
  expect(await storedOrderPictures(order.id).list()).toMatchObject([
    { imgId: picture.id, imgUrl: picture.url },
  ])
  await storedOrderPictures(order.id).remove(picture.id)
  expect(await storedOrderPictures(order.id).list()).toEqual([])
})
