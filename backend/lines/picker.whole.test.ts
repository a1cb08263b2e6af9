/*
 * Checks which goods the picker finds by search, barcode and serial number, by calling the
 * functions of the domain against a shop from `connectShop`. That shop is connected before every
 * test, and tests reach under it through `db` to change rows or to work out what to expect. Most
 * expected ids come from the seed's `GOODS`, so a change to the seed can move these results.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import { AppContext } from '@/foundation/core/appContext'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { checkDigit } from '@/foundation/core/codes/barcodes'
import { CLIENT_PARTY, type GoodsSource, SUPPLIER_PARTY } from '@/domain/lines/rules/policy'
import { lookUpBarcode, lookUpSerialNo } from '@/domain/lines/scan/lookUpCode'
import { getUnitsOf } from '@/domain/lines/goodsDetails'
import { searchGoods } from '@/domain/lines/search/api'
import type { GoodsQuery } from '@/domain/lines/search/types'
import { CLIENTS, DAY, SPEAKER_SERIAL_NOS, STOREHOUSES } from '../books/seed/fixed'
import { SUPPLIERS } from '../suppliers/seed'
import { connectShop } from '../connectShop'
import type { Database } from '../frame/database'
import { GOODS } from '../books/catalogue/seed/fixedGoods'

const { apples, candle, chips, shirt, speaker, stopped, tissue, unused, water } = GOODS
/**
 * The usual asker, a client at the main warehouse. Tests that need another party, source or
 * warehouse spread it and replace that part.
 */
const context = {
  partyId: CLIENTS.regular.id,
  storehouseId: STOREHOUSES.main.id,
  source: {
    party: CLIENT_PARTY,
  },
} as const
let db: Database

// `void` keeps the database from becoming the hook's return value, where Vitest looks for a
// cleanup function.
beforeEach(() => void (db = connectShop()))

/**
 * `page` comes after the spread, so it wins over a page in the query.
 */
const search = (query: GoodsQuery, page = 1) => searchGoods('single', { ...query, page }, context)

// The rows with an empty result matter as much as the others: a goods number is not found when
// `dimensions` leaves it out, and a percent sign is plain text, not a wildcard. A sort key that
// names no column must still give the goods. Of the three goods the client bought, only the candle
// falls within the last half day.
it.each<[GoodsQuery, number[]]>([
  [
    {
      searchKey: '纯棉圆领 蓝色',
      minSalesPrice: 59,
      maxSalesPrice: 59,
      sidx: 'goodsSn',
      sord: 'desc',
    },
    [16, 15, 14],
  ],
  [{ searchKey: water.box.barCode }, [water.id]],
  [{ searchKey: chips.goodsSn.toLowerCase() }, [chips.id]],
  [{ searchKey: chips.goodsSn, dimensions: 'name,code' }, []],
  [{ searchKey: stopped.name }, []],
  [{ searchKey: '%' }, []],
  [{ searchKey: unused.goodsSn, sidx: '1; DROP TABLE skus' }, [unused.id]],
  [{ searchKey: unused.goodsSn, zeroNumber: 1 }, []],
  [{ searchKey: unused.goodsSn, existsNumber: 1, stockField: 'availableNumber' }, []],
  [{ customerBought: true, sidx: 'saleQuantity', sord: 'desc' }, [candle.id, water.id, tissue.id]],
  [{ customerBought: true, createTimeBegin: Date.now() - DAY / 2 }, [candle.id]],
])('finds by %j', async (query, ids) => {
  // `toEqual` minds the order, so each list also pins the sorting.
  expect((await search(query)).rows.map((row) => row.goodId)).toEqual(ids)
})

it('finds stopped goods, by name and by code, only where they can come back', async () => {
  AppContext.rights = new Set(['goodsManView'])
  const finds = async (source: GoodsSource) => {
    const asker = { ...context, source }
    const { rows } = await searchGoods('goods', { searchKey: stopped.name, page: 1 }, asker)
    const { units } = await lookUpBarcode(stopped.barCode, asker)
    return [...rows, ...units].map(({ goodId }) => goodId)
  }
  expect(await finds(context.source)).toEqual([])
  // The id is expected twice, once from the search by name and once from the barcode. A single one
  // would mean that one of the two ways ignores `takesStopped`.
  expect(await finds({ ...context.source, takesStopped: true })).toEqual([stopped.id, stopped.id])
})

it('pages by stock, with every unit of the goods on the page', async () => {
  const pages = await Promise.all(
    [1, 2].map((page) => search({ sidx: 'number', sord: 'desc' }, page)),
  )
  const units = await getUnitsOf(
    pages.flatMap((page) => page.rows),
    context,
  )
  // Other units belong to the same goods, so without this filter goods with several units would be
  // counted more than once in the list of stocks.
  const mainUnits = units.filter((row) => row.main)
  const stock = mainUnits.map(({ number = NaN }) => number)
  // A SKU that came on both pages would bring this below 60.
  expect(new Set(mainUnits.map((row) => row.goodId)).size).toBe(60)
  // `sort` changes its array in place, so a copy is sorted; otherwise the list would be compared
  // with itself.
  expect(stock).toEqual([...stock].sort((a, b) => b - a))
})

it('sums goods with specs over the SKUs that are on sale', async () => {
  // The expected 2500 is what the remaining SKUs hold, so the stock of SKU 16 must not be in it.
  db.update('skus', 16, { isOnSale: 0 })
  const { rows } = await searchGoods('goods', { searchKey: shirt.goodsSn, page: 1 }, context)
  expect(rows).toMatchObject([{ spu: { name: shirt.name, spuNumber: 2500 } }])
})

describe('with scale codes on', () => {
  // Thirteen digits in the layout set below: 21, five for the goods, five for the figure 01500 and
  // the check digit. 70001 gives 217000101500 and its check digit.
  const scaleCode = (goodsCode: string) => `21${goodsCode}01500${checkDigit(`21${goodsCode}01500`)}`

  // Runs after the outer hook, so `db` is already the shop of this test when its rows are changed.
  beforeEach(() => {
    ServerConfig.companyConfigData = {
      electronicWeigher: { enable: 1, bacodeType: 'FFWWWWWNNNNNC' },
    }
    db.run("UPDATE goodsUnits SET barCode = '70001' WHERE goodsId = ?", apples.id)
    // 70002 is set as a goods number only, while the apples have 70001 as a barcode. The scale
    // case without units below relies on this difference.
    db.update('skus', tissue.id, { goodsSn: '70002' })
    db.update('spus', shirt.spuId, { spuBarCode: 'SHIRT' })
  })

  // The box's barcode gives the box, the goods number only the main unit, and the code of the
  // whole goods item each of its SKUs. A scale code keeps its type even when no goods match.
  it.each([
    [water.box.barCode, 'barcode', [`${water.id}箱`]],
    [water.goodsSn, 'barcode', [`${water.id}瓶`]],
    ['SHIRT', 'barcode', shirt.skuIds.map((id) => `${id}件`)],
    [scaleCode('70001'), 'scale', [`${apples.id}斤`]],
    [scaleCode('70002'), 'scale', []],
    [stopped.goodsSn, 'barcode', []],
  ])('reads %s as a %s code of %j', async (code, type, units) => {
    const match = await lookUpBarcode(code, context)
    expect([match.type, match.units.map((unit) => unit.goodId + unit.unitName)]).toEqual([
      type,
      units,
    ])
  })
})

it('finds a serial number only in the warehouse that holds it', async () => {
  const [serialNo = ''] = SPEAKER_SERIAL_NOS
  const found = [{ goodId: speaker.id }]
  expect(await lookUpSerialNo(serialNo, context)).toMatchObject({
    units: found,
  })
  // An empty result alone could also mean an unknown number; `isElsewhere` tells that another
  // warehouse holds it.
  const elsewhere = { ...context, storehouseId: STOREHOUSES.south.id }
  expect(await lookUpSerialNo(serialNo, elsewhere)).toMatchObject({
    units: [],
    isElsewhere: true,
  })
})

it('lists what a supplier has sold to the shop, and nothing without one', async () => {
  const boughtFrom = async (partyId: number) => {
    const query = { customerBought: true, sidx: 'purchaseQuantity', sord: 'desc', page: 1 } as const
    const asker = { ...context, partyId, source: { party: SUPPLIER_PARTY } }
    return (await searchGoods('single', query, asker)).rows.map((row) => row.goodId)
  }
  // The expected goods are worked out from the purchases in the database. Equal sums are settled
  // by the goods id, the same tie-break that `findRecords` uses.
  const sql = `SELECT goodsId FROM documents JOIN documentLines ON documents.id = documentId
    WHERE kind = 'purchase' AND state = 2 AND supplierId = ? GROUP BY goodsId
    ORDER BY sum(quantity) DESC, goodsId LIMIT 1`
  const most = db.get<{ goodsId: number }>(sql, SUPPLIERS.regular.id)?.goodsId
  // If the supplier had no purchases, both sides would be undefined and the test would pass on
  // nothing. The text makes it fail then.
  expect((await boughtFrom(SUPPLIERS.regular.id))[0]).toBe(most ?? 'a purchase')
  expect(await boughtFrom(0)).toEqual([])
})
