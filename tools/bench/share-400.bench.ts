/*
 * Times the confirmation of one changed price on a price screen that holds 400 goods with six SKUs
 * each. The goods are made up here and served in place of the back end's reply, so the database
 * needs none of them.
 */
import { FRAME, medians, report, slowDown, tapToPainted, test } from './support'

const GOODS = 400
/**
 * Ten at most, since SKU ids are spuId * 10 + sku: the first goods have 10 to 15, the second start
 * at 20.
 */
const SKUS = 6

/** Goods with two specs, as the price screen is sent them. */
const goods = Array.from({ length: GOODS }, (_, index) => {
  const unit = { unitId: 1, unitName: '件' }
  const spuId = index + 1
  return {
    spuId,
    goodsName: `推款商品${spuId}`,
    skuEnable: 1,
    isOnSale: 1,
    goodsSn: `T${spuId}`,
    goodUnitList: [{ ...unit, id: spuId * 10, main: true, rate: 1, price: 50 }],
    commoditySkuList: Array.from({ length: SKUS }, (_, sku) => ({
      ...unit,
      skuId: spuId * 10 + sku,
      goodsSn: `T${spuId}-${sku}`,
      unitMain: true,
      price: 50,
      skuProperty: JSON.stringify([{ pname: '尺码', vname: `${sku + 36}码` }]),
    })),
  }
})

test('share-400', async ({ app, page }) => {
  // Must be in place before the screen opens and asks for its goods.
  await page.route('**/getCommodityListForShare.ac', (route) =>
    route.fulfill({ json: { statusCode: 1, content: '', object: goods } }),
  )
  await app.signIn()
  await app.open('eventmenu.modifyPriceSharing', {
    goodsItemList: goods.map(({ spuId }) => ({ spuId })),
  })
  const price = app.screen.getByRole('button', { name: /^36码/ }).first()
  await price.waitFor()
  await slowDown(page)

  // Rounds type 51, 52 and so on, so the awaited price is never the one that the previous round
  // left behind.
  let next = 50
  const { tap } = await medians({
    async tap() {
      next++
      await price.click()
      await app.dialog.getByRole('textbox').fill(String(next))
      await app.settle()
      const confirm = app.dialog.getByRole('button', { name: '确认' })
      return tapToPainted(confirm, { selector: '.price', text: `¥${next}.00` })
    },
  })

  report({
    ratio: tap / FRAME,
    atMost: 2,
    what: `${tap.toFixed(0)} ms from a changed price to painted among ${GOODS} goods with specs, in frames`,
  })
})
