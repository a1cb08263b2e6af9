/*
 * Tests the goods list and the batch changes through their endpoints. The list tests only read and
 * so share one shop, while the batch tests open a new shop each, as they write. Results of a batch
 * are read back from the database, since the reply alone would not show a half-done change.
 */
import { describe, expect, test } from 'vitest'
import { type BatchPriceRequest, type GoodsListPage, PriceType } from '@/domain/goods/types/list'
import { testShop } from '../testShop'
import { findGoods, readSku } from '../books/catalogue/read'
import { GOODS } from '../books/catalogue/seed/fixedGoods'

const LIST = '/admin/inner/goods/goodsListJSON.ac'
const { chips, tissue, water, shirt, apples, stopped, unused } = GOODS

describe('the list', () => {
  const { asOwner, asSalesperson } = testShop()
  const list = async (query: object, ask = asOwner) =>
    (await ask<GoodsListPage>(LIST, { pageSize: 1000, ...query })).rows

  // Each row holds a query, an item it must list and one it must leave out. The row with '%' shows
  // that the sign is no wildcard, which would let water in, and that the case of a goods number
  // does not matter.
  test.each([
    [{ name: '薯片', skuBarCode: '薯片' }, chips, water],
    [{ skuBarCode: water.box.barCode }, water, chips],
    [{ name: '%', goodsSn: chips.goodsSn.toLowerCase() }, chips, water],
    [{ isOnSale: 2 }, stopped, chips],
    [{ hasPic: 0 }, apples, chips],
    [{ skuEnable: 0 }, chips, shirt],
    [{ tradePriceBegin: 6.5, tradePriceEnd: 45 }, chips, water],
    [{ factoryPriceEnd: 1.1 }, water, chips],
  ])('%j', async (query, listed, left) => {
    const ids = (await list(query)).map((row) => row.id)
    expect([ids.includes(listed.id), ids.includes(left.id)]).toEqual([true, false])
  })

  test('is sorted by the stock of the chosen warehouses', async () => {
    const stock = async (storehouseIdsStr: string) =>
      (await list({ sidx: 'number', sord: 'desc', storehouseIdsStr })).map((row) => row.number ?? 0)
    const inTwo = await stock('2,3')
    // The copy is needed because sort works in place, and the array would otherwise be compared
    // with itself.
    expect(inTwo).toEqual([...inTwo].sort((a, b) => b - a))
    // Without this, a list of nothing but zeros would pass as sorted.
    expect(inTwo[0]).toBeGreaterThan(0)
    expect(inTwo).not.toEqual(await stock(''))
  })

  test('tells a salesperson no purchase price, not even through a filter', async () => {
    const rows = await list({ factoryPriceEnd: 1 }, asSalesperson)
    // The pattern ignores case, so that `skuMinFactoryPrice` and `skuMaxFactoryPrice` are caught
    // as well.
    expect(JSON.stringify(rows)).not.toMatch(/factoryPrice/i)
    // The filter must be ignored, not applied: a shorter list would tell which goods cost up to 1.
    expect(rows).toHaveLength((await list({})).length)
  })
})

describe('a batch', () => {
  const adjust = (priceType: number, oldPriceType: number, adjustPrice: number) =>
    ({ priceType, oldPriceType, adjustPrice, calculateType: 'mul', synUnitPrice: 0 }) as const

  async function reprice(request: Partial<BatchPriceRequest>) {
    const { db, asOwner } = testShop()
    const path = '/admin/inner/goods/batchEditGoodsAdjustPriceAndClientItem.ac'
    const sent = { lstGoods: [tissue, water, shirt], remark: '', isCoverRemark: 0, ...request }
    return { db, reply: await asOwner(path, sent) }
  }

  test('adjusts from the old prices, on every SKU, and skips an unset base', async () => {
    const { sale, lowest } = PriceType
    const { db } = await reprice({
      priceList: [adjust(sale, sale, 1.15), adjust(1, sale, 0.5), adjust(lowest, lowest, 2)],
    })
    expect(findGoods(db, tissue.id)).toMatchObject({ tradePrice: 21.74, lowestTradePrice: 30 })
    expect(findGoods(db, 16)).toMatchObject({ tradePrice: 67.85, optimisticLockVersion: 1 })
    // Water sold at 2, so 2 × 1.15 gives 2.3. The price of category 1 is 2 × 0.5 = 1; taken from
    // the new sale price it would be 1.15. The lowest price was unset and stays null.
    const { goodsUnitList, goodsClientItemList } = readSku(db, water.id)
    expect(goodsUnitList).toMatchObject([
      { salePrice: 2.3, lowestTradePrice: null },
      { salePrice: 45 },
    ])
    expect(goodsClientItemList.map(({ price }) => price)).toEqual([1, 1.8, 43, 41])
  })

  test('changes nothing when one price would fall below zero', async () => {
    // The later key replaces 'mul', so 3 is taken off, and water at 2 would end at -1.
    const entry = { ...adjust(PriceType.sale, PriceType.sale, 3), calculateType: 'sub' } as const
    const { db, reply } = await reprice({ priceList: [entry] })
    expect(reply.content).toContain(water.name)
    // Tissue stands before water in the batch, so its old price shows that nothing was kept of the
    // work before the failure.
    expect(findGoods(db, tissue.id)?.tradePrice).toBe(tissue.price)
  })

  test('deletes nothing when one goods item is in use', async () => {
    const { db, asOwner } = testShop()
    const goodsList = JSON.stringify([unused, water])
    const reply = await asOwner('/admin/inner/goods/batchDeleteGoods.ac', { goodsList })
    expect(reply.statusCode).toBe(0)
    expect(findGoods(db, unused.id)).toBeDefined()
  })
})
