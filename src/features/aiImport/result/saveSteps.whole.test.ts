/*
 * Runs the storing of goods against a shop with a real database, to prove that what a colleague
 * corrects in the meantime survives the save. Each test links an item to stored goods, extends it,
 * changes the tables behind its back and only then stores it. That order is the point: the item
 * must hold the old figures when `storeGoods` reads the goods again. The shop is connected before
 * the item is linked, as linking already asks for the goods.
 */
import { expect, it, vi } from 'vitest'
import { shallowRef } from 'vue'
import { readUnits } from '../../../../backend/books/catalogue/read'
import { GOODS, unitIdOf } from '../../../../backend/books/catalogue/seed/fixedGoods'
import { connectShop } from '../../../../backend/connectShop'
import { parseSkuProperty } from '@/domain/goods/rules/skuName'
import { getSpuGoodsDetails } from '../api'
import { CLASSIC } from '../roads'
import { withUnits } from '../rules/editing/mainUnit'
import { rebuilt } from '../rules/editing/rowLinks'
import { BY_NAME, read } from '../rules/fixtures'
import { getGoodsListByRule } from '../rules/grouping'
import { linkGoods } from '../rules/linking'
import { toCombination } from '../rules/specs'
import type { ImportItem } from '../types'
import { useSaveSteps } from './saveSteps'
import type { ImportItems } from './useImportItems'

const { candle, shirt } = GOODS

/**
 * Links a single recognised row to the stored goods of the same name, as if by hand. It throws
 * when either is missing, so that a test does not go on without its item.
 */
async function linked({ spuId, name }: { spuId: number; name: string }): Promise<ImportItem> {
  const details = await getSpuGoodsDetails({ spuId, name, imgUrl: '' }, false)
  const [item] = getGoodsListByRule([read({ goodsName: name, quantity: 1 })], BY_NAME)
  if (!item || !details) throw new Error(`${name} cannot be linked`)
  return { ...linkGoods(item, details, 'manual', CLASSIC), checked: true }
}

/**
 * All rows are ticked before storing. `useSaveSteps` takes just `items` and `keepStored` from the
 * import, so these two stand for the whole of it, hence the cast.
 */
async function store(item: ImportItem): Promise<void> {
  const goodsList = item.goodsList.map((row) => ({ ...row, checked: true }))
  const items = shallowRef([{ ...item, goodsList }])
  const steps = useSaveSteps(CLASSIC, { items, keepStored: vi.fn() } as unknown as ImportItems)
  await steps.storeGoods({
    pendingKey: undefined,
    confirmResend: vi.fn(),
    reportBookedEarlier: vi.fn(),
  })
}

it('a unit is added to goods whose rates and prices a colleague has corrected meanwhile', async () => {
  const db = connectShop()
  const item = await linked(candle)
  const bag = { unitId: unitIdOf('袋'), unitName: '袋', main: 0 as const, rate: 20, isNew: true }
  // One bag is two boxes. Its rate of 20 thus still counts ten pieces to the box.
  const extended = withUnits(item, {
    unitInfoList: [...item.unitInfoList, bag],
    goodsUnitRelatedList: [
      ...item.goodsUnitRelatedList,
      { unitFrom: bag.unitId, unitTo: candle.box.unitId, rate: 2 },
    ],
  })
  // The colleague makes the box 12 pieces and the case 5 boxes, which is 60 pieces.
  const correct = `UPDATE goodsUnits SET rate = ?, switchRate = ?, salePrice = ? WHERE goodsId = ? AND unitId = ?`
  db.run(correct, 12, 12, 33, candle.id, candle.box.unitId)
  db.run(correct, 60, 5, 150, candle.id, candle.case.unitId)

  await store(extended)
  const units = readUnits(db, [candle.id])(candle.id)
  // The bag follows the corrected box: 2 × 12 = 24 instead of 20. No price was given for it, so it
  // stays at 0.
  expect(units.map(({ unitName, rate, salePrice }) => [unitName, rate, salePrice])).toEqual([
    ['个', 1, 3],
    ['盒', 12, 33],
    ['箱', 60, 150],
    ['袋', 24, 0],
  ])
})

it('a new SKU costs what a colleague has made the price of all meanwhile', async () => {
  const db = connectShop()
  const item = await linked(shirt)
  const [colour, size] = parseSkuProperty(item.skuList[0]?.skuProperty)
  const vid = db.value<number>(`SELECT id FROM specValues WHERE name = '黑色'`)
  if (!colour || !size || !vid) throw new Error('The shirt has no specs')
  // The new combination differs from the first SKU in colour alone and keeps its size.
  const black = toCombination([{ ...colour, vid, vname: '黑色' }, size])
  const extended = rebuilt({ ...item, propertyKeyArr: [...item.propertyKeyArr, black] })
  // The lowest price of 50 is the user's own change, made to the SKUs that exist already.
  const skuList = extended.skuList.map((sku) =>
    sku.isNew ? { ...sku, goodsSn: 'T-BLACK' } : { ...sku, lowestTradePrice: 50 },
  )
  db.run(`UPDATE goodsUnits SET salePrice = 69, factoryPrice = 35
    WHERE goodsId IN (SELECT id FROM skus WHERE spuId = ${shirt.spuId})`)

  await store({ ...extended, skuList })
  const ids = db.all<{ id: number }>('SELECT id FROM skus WHERE spuId = ?', shirt.spuId)
  const unitsOf = readUnits(
    db,
    ids.map(({ id }) => id),
  )
  expect(ids).toHaveLength(shirt.skuIds.length + 1)
  // The new SKU takes 69 and 35 as well, since all SKUs of the goods now share these prices.
  for (const { id } of ids) expect(unitsOf(id)).toMatchObject([{ salePrice: 69, factoryPrice: 35 }])
  // The user's change is kept beside the colleague's, as they concern different fields.
  expect(unitsOf(shirt.id)).toMatchObject([{ lowestTradePrice: 50 }])
})
