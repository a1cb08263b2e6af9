/*
 * Tests flash sales through the endpoints as the owner: what an online sale prevents for its
 * goods, how sales are listed by state, and what the poster is told of freight. The first test
 * walks one sale through saving, beginning and stopping, and its steps build on each other.
 * Refusals are recognised by statusCode 0, and the effect on the shop is read straight from the
 * database.
 */
import { expect, test } from 'vitest'
import type { FlashGoodsRow, FlashSale } from '@/features/marketing/flashSales/types'
import type { Envelope, RowsPage } from '@/foundation/core/http/replies'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { DAY } from '../../books/seed/fixed'
import { testShop } from '../../testShop'

const PATH = '/admin/inner/flashsale'
const COMMODITY = '/admin/shop/wechat/commodity'
const { tissue } = GOODS

/**
 * The time has already begun, so the sale can run as soon as it is put online. The flash price of
 * 0 is on purpose: it must come back as 0 and not as missing.
 */
const tissueSale = (): FlashSale => ({
  name: '抽纸秒杀',
  beginTime: Date.now() - 1000,
  endTime: Date.now() + DAY,
  restrictionQuantity: 0,
  goodsSn: tissue.goodsSn,
  autoOffline: 0,
  deliveryFeeTempletId: 0,
  flashSaleGoodsList: [
    {
      goodsSn: tissue.goodsSn,
      name: tissue.name,
      unitId: tissue.unitId,
      price: 18.9,
      flashPrice: 0,
      quantity: 5,
    },
  ],
})

test('goods stay in the shop while their flash sale is online', async () => {
  const { db, asOwner } = testShop()
  // The goods must be listed first, or finding them listed later would prove nothing.
  await asOwner(`${COMMODITY}/commodityPutOnSaleBySpu.ac`, { spuIds: [tissue.spuId] })
  const { object: sale } = await asOwner<Envelope<FlashSale>>(
    `${PATH}/saveFlashSale.ac`,
    tissueSale(),
  )
  expect(sale).toMatchObject({ state: 1, flashSaleGoodsList: [{ flashPrice: 0, quantity: 5 }] })
  // Looks at the stored flag itself, because a reply alone wouldn't show whether the goods stayed
  // in the shop.
  const isListed = () =>
    db.value('SELECT wechatShopOnsaleStatus FROM skus WHERE id = ?', tissue.id) === 1
  const takeOff = () => asOwner(`${COMMODITY}/commodityPutOffSale.ac`, { goodsId: [tissue.id] })

  await asOwner(`${PATH}/beginFlashSale.ac`, { id: sale.id })
  // Taking off by SKU names the goods that the sale holds. For the call by goods item below, only
  // the unchanged listing is checked.
  expect(await takeOff()).toMatchObject({ object: { flashSaleGoodsSnList: [tissue.goodsSn] } })
  await asOwner(`${COMMODITY}/commodityPutOffSaleBySpu.ac`, { spuIds: [tissue.spuId] })
  expect(isListed()).toBe(true)
  const deletion = await asOwner('/admin/inner/v2/goods/spuDelete.ac', { id: tissue.spuId })
  expect(deletion).toMatchObject({ statusCode: 0, object: 100 })
  const { rows } = await asOwner<RowsPage<FlashGoodsRow>>(`${PATH}/getFlashSaleGoods.ac`, {
    goodsSns: [tissue.goodsSn],
  })
  // The expected sales volume is the whole available stock of the item, summed from its stock
  // moves.
  const inStock = db.value(
    'SELECT sum(availableNumber) FROM stockMoves WHERE goodsId = ?',
    tissue.id,
  )
  expect(rows).toMatchObject([{ isOnSale: 1, isFlashSaleGoods: 1, salesVolume: inStock }])
  // While the sale is online it can't be saved again, even with the content it already has.
  expect(await asOwner(`${PATH}/saveFlashSale.ac`, sale)).toMatchObject({ statusCode: 0 })

  await asOwner(`${PATH}/stopFlashSale.ac`, { id: sale.id })
  // The same call that was held up before now succeeds, which shows that stopping frees the goods.
  // The stopped sale itself can't begin again.
  await takeOff()
  expect(isListed()).toBe(false)
  expect(await asOwner(`${PATH}/beginFlashSale.ac`, { id: sale.id })).toMatchObject({
    statusCode: 0,
  })
})

test('the samples show every state, and a running one still says that it is online', async () => {
  const { asOwner } = testShop()
  const statesOf = async (state: number) => {
    const { rows } = await asOwner<RowsPage<FlashSale>>(`${PATH}/getFlashSaleList.ac`, { state })
    return rows.map((row) => row.state)
  }
  const states = await Promise.all([1, 2, 3, 4, 5].map(statesOf))
  // Asking for 2, 3 or 4 gives one sample each, and all three rows say 2: the filter distinguishes
  // more than the row's own state does.
  expect(states).toEqual([[1], [2], [2], [2], [5]])
})

// Template 0 is tried as well, since a check for truthiness would lose it.
test.each([0, 1])(
  'its poster is told of the freight template %i that the sale has chosen',
  async (id) => {
    const { asOwner } = testShop()
    const { object: sale } = await asOwner<Envelope<FlashSale>>(`${PATH}/saveFlashSale.ac`, {
      ...tissueSale(),
      deliveryFeeTempletId: id,
    })
    const spread = await asOwner(`${PATH}/getSpreadData.ac`, { id: sale.id, goodsSn: sale.goodsSn })
    expect(spread).toMatchObject({ object: { deliveryFeeTempletVO: { id } } })
  },
)
