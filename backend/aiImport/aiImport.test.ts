/*
 * Drives the import's endpoints through a test shop: finding goods, continuing number series and
 * adding units to stored goods. Each test calls testShop for itself and takes the callers it needs
 * from it, and the database where it changes or reads rows directly. The fixed seed goods supply
 * the ids, names and barcodes that the expectations rest on.
 */
import { expect, it } from 'vitest'
import type { Envelope } from '@/foundation/core/http/replies'
import type { GoodsUpdateRequest, SentGoods, UnitRecord } from '@/features/aiImport/recordTypes'
import { GOODS, unitIdOf } from '../books/catalogue/seed/fixedGoods'
import { readUnits } from '../books/catalogue/read'
import { testShop } from '../testShop'

const QUERY = '/admin/inner/v2/goods/aiQueryGoodsList.ac'
const { chips, water, shirt, stopped } = GOODS

it('finds goods by whole texts, stopped ones too, and says nothing of purchase prices to sales', async () => {
  const { asOwner, asSalesperson } = testShop()
  type Reply = Envelope<SentGoods[]>
  // Three texts are sent but two goods expected: the first three characters of the shirt's name
  // are not a whole name and must find nothing.
  const names = [chips.name, stopped.name, shirt.name.slice(0, 3)]
  const { object } = await asOwner<Reply>(QUERY, { names })
  expect(object.map(({ spuId, isOnSale }) => [spuId, isOnSale])).toEqual([
    [chips.id, 1],
    [stopped.id, 0],
  ])
  // Two ways of matching at once are accepted only because orQuery is set.
  const either = { names: [chips.name], barCodes: [water.box.barCode], orQuery: true }
  const found = (await asSalesperson<Reply>(QUERY, either)).object
  // The water is found by its box's barcode alone, yet comes with both its units.
  expect(found.map(({ optionList }) => optionList.length)).toEqual([1, 2])
  expect(found[0]?.optionList[0]).not.toHaveProperty('factoryPrice')
  // A null list counts as no texts, which finds nothing instead of everything.
  expect((await asOwner<Reply>(QUERY, { names: null })).object).toEqual([])
})

it('goes on with goods numbers from the mark that was sent', async () => {
  const { asOwner } = testShop()
  const next = async (amount: number, nextNumber: number) => {
    const path = `/admin/inner/goods/generateGoodsSnByNextNumber.ac?amount=${amount}&nextNumber=${nextNumber}`
    return (await asOwner<Envelope<{ nextNumber: number; goodSns: string[] }>>(path)).object
  }
  // The mark returned by the first call is passed to the second. Three different numbers in the
  // set show that the series neither restarts nor repeats.
  const first = await next(2, 0)
  const second = await next(1, first.nextNumber)
  expect(new Set([...first.goodSns, ...second.goodSns]).size).toBe(3)
  // The mark is the last number used, so 5000 leads to 5001, padded to five digits.
  expect((await next(1, 5000)).goodSns).toEqual(['SP05001'])
})

it('goes on with barcodes from the last one, and says in the first entry alone that they are off', async () => {
  const { db, asOwner } = testShop()
  type Entry = { nextBarcode: string; barcodeConfig?: { status: number } }
  const next = async (amount: number, last: string) => {
    const path = `/admin/system/barcodeconfig/getMultipleNextBarcodeByNextBarcode.ac?amount=${amount}&nextBarcode=${last}`
    return (await asOwner<Envelope<Entry[]>>(path)).object
  }
  const [first, second] = await next(2, '')
  expect([first?.barcodeConfig?.status, second?.barcodeConfig]).toEqual([1, undefined])
  const [third] = await next(1, second?.nextBarcode ?? '')
  expect(new Set([first, second, third].map((entry) => entry?.nextBarcode)).size).toBe(3)
  db.run('UPDATE barcodeConfigs SET status = 0')
  // Two barcodes are asked for, but when they are off the reply shrinks to a single entry with an
  // empty barcode.
  expect(await next(2, '')).toEqual([{ nextBarcode: '', barcodeConfig: { status: 0 } }])
})

it('adds a unit to stored goods, and leaves what an import does not know', async () => {
  const { db, asOwner } = testShop()
  const before = readUnits(db, [water.id])(water.id)
  const bag: UnitRecord = {
    main: 0,
    enable: 1,
    clientItemPriceNum: 0,
    rate: 6,
    switchRate: 6,
    unitId: unitIdOf('提'),
    unitName: '提',
    name: '提',
    barCode: '',
    showOrder: null,
    factoryPrice: 6,
    salePrice: 11,
    lowestTradePrice: '',
    goodSn: water.goodsSn,
  }
  // Stands for the main unit the water already has. It is sent with empty prices below, which must
  // not wipe the stored ones.
  const bottle: UnitRecord = { ...bag, main: 1, rate: 1, switchRate: 1, unitId: water.unitId }
  const request: GoodsUpdateRequest = {
    goodsSpu: {
      id: water.id,
      skuEnable: 0,
      spuPropertyVOList: [],
      spuPropertyValueVOList: [],
      spuSkuPropertyVOList: [],
    },
    goodsSkuList: [
      {
        goodId: water.id,
        goodsSn: water.goodsSn,
        goodsUnitRelatedList: [],
        unitList: [{ ...bottle, factoryPrice: '', salePrice: '' }, bag],
      },
    ],
  }
  await asOwner('/admin/inner/v2/goods/aiUpdateGoods.ac', request)
  const after = readUnits(db, [water.id])(water.id)
  // This includes the box, which the request does not name.
  for (const unit of before) expect(after).toContainEqual(unit)
  expect(after).toHaveLength(before.length + 1)
  expect(after).toContainEqual(expect.objectContaining({ unitName: '提', rate: 6, salePrice: 11 }))

  // Leaves the chips without a proper unit, so that the main unit sent next has to fill this row
  // and not add a second one.
  db.run('UPDATE goodsUnits SET unitId = 0 WHERE goodsId = ?', chips.id)
  const [none] = readUnits(db, [chips.id])(chips.id)
  await asOwner('/admin/inner/v2/goods/aiUpdateGoods.ac', {
    goodsSpu: { ...request.goodsSpu, id: chips.id },
    goodsSkuList: [
      {
        goodId: chips.id,
        goodsSn: chips.goodsSn,
        goodsUnitRelatedList: [],
        unitList: [{ ...bottle, factoryPrice: '', salePrice: '' }],
      },
    ],
  })
  // Apart from the unit's id and name the row must equal the earlier one, prices included, as the
  // prices were sent empty.
  const named = { ...none, unitId: water.unitId, unitName: water.unit }
  expect(readUnits(db, [chips.id])(chips.id)).toEqual([named])
})
