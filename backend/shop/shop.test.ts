/*
 * Follows goods through the shop by way of its endpoints: put on sale, found, edited,
 * synchronised, given pictures and freight, and taken off again. Each test starts with a fresh
 * shop, which the helpers reach through the shared variable, so they work only inside a test. Some
 * tests change rows directly in the database, to set up what a search should find or to let the
 * goods change behind the shop's back.
 */
import { beforeEach, expect, it } from 'vitest'
import type { CommodityInfo, ShopGoodsRow } from '@/features/shop/types'
import type { Envelope } from '@/foundation/core/http/replies'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { testShop } from '../testShop'

const SHOP = '/admin/shop/wechat'
const COMMODITY = `${SHOP}/commodity`
const { chips, tissue, water, shirt } = GOODS

let shop: ReturnType<typeof testShop>
// void keeps the arrow from returning the shop, as Vitest gives a meaning of its own to what
// beforeEach returns.
beforeEach(() => void (shop = testShop()))

const spuIds = (...goods: { spuId: number }[]) => goods.map(({ spuId }) => spuId)
const find = (conditions: object) =>
  shop.asOwner<{ rows: ShopGoodsRow[]; records: number }>(
    `${COMMODITY}/commodityListJSON.ac?goodsUnion=y&searchMode=1`,
    conditions,
  )
const put = (action: 'On' | 'Off', ...goods: { spuId: number }[]) =>
  shop.asOwner(`${COMMODITY}/commodityPut${action}SaleBySpu.ac`, { spuIds: spuIds(...goods) })

/**
 * Reads a commodity by one of two endpoints, which wrap it differently: the one for single goods
 * returns it as the object itself, the one for a whole spu inside commodityInfo.
 */
async function read(goods: { id: number; spuId: number }, isSpu = false) {
  if (!isSpu) {
    // Despite its name, the field takes 50,000 plus the id of the goods, the same range as the
    // commodity ids expected below.
    const query = { goodsId: 50_000 + goods.id }
    const reply = await shop.asOwner<Envelope<CommodityInfo>>(
      `${COMMODITY}/getCommodityInfo.ac`,
      query,
    )
    return reply.object
  }
  const path = `${SHOP}/v2/commodity/getCommodityInfo.ac`
  const query = { spuId: goods.spuId }
  const { object } = await shop.asOwner<Envelope<{ commodityInfo: CommodityInfo }>>(path, query)
  return object.commodityInfo
}

it('lists one and the same commodity, wherever it is put on sale', async () => {
  const before = await find({ commodityName: chips.name })
  // Goods never put on sale are listed as well, but without a commodityId; that comes with the
  // first time on sale.
  expect(before.rows).toMatchObject([{ goodsId: chips.id, isOnSale: 0 }])
  expect(before.rows[0]?.commodityId).toBeUndefined()

  // From the catalogue's batch screen, from the share sheet, and from the shop's own list.
  await shop.asOwner(`${COMMODITY}/commodityPutOnSale.ac`, { goodsId: [chips.id] })
  await shop.asOwner(`${COMMODITY}/putGoodsOnSale.ac`, { goodsId: tissue.id })
  await put('On', water)
  // sort() compares numbers as text, which gives the right order here because the ids all have
  // five digits.
  const ids = (rows: ShopGoodsRow[]) => rows.map(({ commodityId }) => commodityId).sort()
  const listed = await find({ spuIds: spuIds(chips, tissue, water), isOnSale: 1 })
  expect(ids(listed.rows)).toEqual([50_001, 50_002, 50_003])

  // Taking goods off sale keeps their commodity: the row still has id 50_001 and just isOnSale
  // turns to 0.
  await put('Off', chips)
  const off = await find({ spuIds: spuIds(chips), isOnSale: 0 })
  expect(off.rows).toMatchObject([{ commodityId: 50_001, isOnSale: 0 }])
})

it.each([
  [{ barCode: GOODS.speaker.barCode }, 1],
  [{ spuIds: [1, 2], isHot: 1 }, 1],
  [{ spuIds: [1, 2], deliveryFeeTempletId: 0 }, 1],
  [{ spuIds: [1, 2], deliveryFeeTempletId: 1 }, 1],
  [{ spuIds: [1, 2], tradePriceLowRange: 10 }, 1],
  [{ spuIds: [1, 2], minWeight: 1, maxWeight: 3 }, 1],
  [{ spuIds: [1, 2], weightIsNull: 1 }, 1],
  [{ spuIds: [1, 2], visibleLevel: 3 }, 0],
  [{ spuIds: [1, 2], isVirtual: 0 }, 2],
  [{ spuIds: [1, 2], isFlashSaleGoods: 1 }, 0],
  [{ spuIds: [10], goodsIsOnSale: 2 }, 1],
])('finds by %o', async (conditions, records) => {
  await put('On', chips, tissue)
  // Sets one of the two commodities apart: isHot finds it alone, and so does the range from 1 to
  // 3, as 2 lies within. The other has no weight and is the one match for weightIsNull.
  shop.db.run('UPDATE commodities SET isHot = 1, weight = 2 WHERE goodsId = 1')
  // The condition 0 asks for commodities without a template, so it finds this one, while 1 finds
  // the other.
  shop.db.run('UPDATE commodities SET deliveryFeeTempletId = NULL WHERE goodsId = 2')
  expect(await find(conditions)).toMatchObject({ records })
})

it('keeps what the shop has changed until that part is synchronised', async () => {
  await put('On', water)
  // Splits off the parts that the save sends back altered; info keeps the rest, of which just the
  // price list is used.
  const { commodityVO, unitList, ...info } = await read(water)
  const main = info.commodityOnSalePriceList.find(({ unitId }) => unitId === water.unitId)
  const sent = {
    commodityVO: { ...commodityVO, name: '甘泉', minimum: 2, restrictionQuantity: 1 },
    clientItemIdList: [],
    unitList: unitList.map((unit) => ({ ...unit, onSale: 1 })),
    commoditySkuList: [{ ...commodityVO, weight: 0.5 }],
    commodityOnSalePriceList: [{ ...main, price: 1.5 }],
  }
  const save = () => shop.asOwner(`${COMMODITY}/saveCommodity.ac`, sent)
  expect((await save()).content).toBe('限购量须大于等于起订量')
  // save reads sent anew at each call, so this change is enough: 5 pieces at most now covers the
  // minimum of 2, which 1 did not.
  sent.commodityVO.restrictionQuantity = 5
  expect((await save()).statusCode).toBe(1)
  // The very same body does not pass a second time. Whoever wants to save again has to read first,
  // as the next test does.
  expect((await save()).statusCode).toBe(1404)

  // The shop's name and that of the goods both find the commodity, but the row shows the shop's
  // name either way.
  for (const commodityName of ['甘泉', water.name]) {
    const { rows } = await find({ commodityName, spuIds: [water.spuId] })
    expect(rows).toMatchObject([{ goodsName: '甘泉', commoditySkuList: [{ price: 1.5 }] }])
  }
  // Names just two parts. The price returns to that of the goods and the weight of 0.5 to null,
  // while name, minimum and the units on sale stay as the shop has set them.
  const sync = { spuIds: [water.spuId], synType: 'skuInfo,weight' }
  await shop.asOwner(`${COMMODITY}/synCommodityBySpu.ac`, sync)
  const after = await read(water)
  expect(after.commodityVO).toMatchObject({ name: '甘泉', minimum: 2, weight: null })
  expect(after.commodityOnSalePriceList[0]).toMatchObject({ price: water.price })
  expect(after.unitList.map(({ onSale }) => onSale)).toEqual([1, 1])
})

it('follows the goods in all that its saves have left as it was', async () => {
  await put('On', water)
  // Reads before each save and sends back everything it got, as a form would, with the bottle's
  // price as the one possible difference besides isHot.
  const save = async (bottlePrice: number) => {
    const info = await read(water)
    const [bottle, box] = info.commodityOnSalePriceList
    await shop.asOwner(`${COMMODITY}/saveCommodity.ac`, {
      commodityVO: { ...info.commodityVO, isHot: 1 },
      unitList: [],
      commoditySkuList: [info.commodityVO],
      commodityOnSalePriceList: [{ ...bottle, price: bottlePrice }, box],
    })
  }
  // Gives all units of the water the same new price and tells what the shop then asks for bottle
  // and box.
  const asks = async (goodsPrice: number) => {
    shop.db.run('UPDATE goodsUnits SET salePrice = ? WHERE goodsId = ?', goodsPrice, water.id)
    return (await read(water)).commodityOnSalePriceList.map(({ price }) => price)
  }
  await save(water.price)
  // The save sent both prices as they were, so neither became the shop's own and both move to 49.
  expect(await asks(49)).toEqual([49, 49])
  await save(2.5)
  // The second save finds 2.5 already in force. Sending it unchanged must not make the bottle
  // follow the goods again, nor tie the box to its 49.
  await save(2.5)
  expect(await asks(50)).toEqual([2.5, 50])
  shop.db.update('spus', water.spuId, { description: '新水源' })
  // Both kinds of save also sent the old description along; as it was unchanged, the new one of
  // the goods still shows through.
  expect((await read(water)).commodityVO.description).toBe('新水源')
})

it('has pictures of its own, and a cover among them', async () => {
  await put('On', shirt)
  const { commodityVO, commoditySkuList, commodityImgs } = await read(shirt, true)
  expect(commoditySkuList).toHaveLength(6)
  const [first] = commodityImgs
  // Any picture will do, and the one with the highest id surely exists.
  const imgId = shop.db.value<number>('SELECT max(id) FROM pictures')
  const relation = { spuId: shirt.spuId, imgId }
  const added = await shop.asOwner<Envelope<{ id: number; imgUrl: string }>>(
    `${SHOP}/v2/commodity/relateSpuCommodityAlbum.ac`,
    relation,
  )
  await shop.asOwner(`${SHOP}/v2/commodity/setSpuCommodityDefaultPic.ac`, {
    id: added.object.id,
    spuId: shirt.spuId,
  })
  expect((await read(shirt, true)).commodityVO.defaultPic).toBe(added.object.imgUrl)
  // albumId is the id of the relation that was added, not that of the picture, and defaultPic is
  // the text null rather than a null.
  const gone = { albumId: added.object.id, commodityId: commodityVO.id, defaultPic: 'null' }
  await shop.asOwner(`${COMMODITY}/deleteCommodityImgRelate.ac`, gone)
  // Back to the start: the one picture that the shirt had, or none if it had none.
  expect((await read(shirt, true)).commodityImgs.map(({ id }) => id)).toEqual(
    first ? [first.id] : [],
  )
})

it('keeps a freight template that goods still use, and only one default', async () => {
  const path = `${SHOP}/deliveryfeetemplet`
  const rule = { initNumber: 1, initFee: 0, continuedNumber: 1, continuedFee: 1 }
  const templet = { templetName: '新模板', isDefault: 1, templateType: 2 }
  await shop.asOwner(`${path}/saveOrUpdate.ac`, {
    deliveryFeeTempletVO: templet,
    deliveryFeeTempletItemList: [rule],
  })
  async function list() {
    type Row = { deliveryFeeTempletVO: { id: number; isDefault: number } }
    const { rows } = await shop.asOwner<{ rows: Row[] }>(`${path}/deliveryFeeTempletListJSONNew.ac`)
    return rows.map((row) => row.deliveryFeeTempletVO)
  }
  // The new template is expected first in the list, and the two others must have lost the mark of
  // the default to it.
  const [added, ...others] = await list()
  expect([added?.isDefault, ...others.map(({ isDefault }) => isDefault)]).toEqual([1, 0, 0])
  // No template is named here, yet the new one can't be deleted afterwards: goods put on sale take
  // the default.
  await put('On', chips)
  const remove = () => shop.asOwner(`${path}/deliveryFeeTempletDelete.ac`, { id: added?.id })
  expect((await remove()).statusCode).toBe(0)
  // Template 0 takes the chips off the new one, and with its last user gone the same deletion
  // succeeds.
  await shop.asOwner(`${COMMODITY}/setDeliverytempletBatchBySpu.ac`, {
    spuIds: [chips.spuId],
    deliveryFeeTempletId: 0,
    isDeliveryFee: 0,
  })
  expect((await remove()).statusCode).toBe(1)
  expect((await shop.asSalesperson(`${path}/setIsDefault.ac`, { id: 1 })).statusCode).toBe(0)
})

it('sets the minimum of all goods page by page, and tells of those never listed', async () => {
  const path = `${COMMODITY}/batchUpdateAllMinimum.ac`
  type Counts = { totalCount: number; pickGoodsNum: number; neverOnSaleNum: number }
  const { object } = await shop.asOwner<Envelope<Counts>>(path, { initOrderNum: 3, page: 1 })
  // A page covers 100 goods while the total is higher, so a caller has to go on with further pages
  // to reach them all.
  expect(object.pickGoodsNum).toBe(100)
  expect(object.totalCount).toBeGreaterThan(100)
  expect(object.neverOnSaleNum).toBeGreaterThan(0)
})
