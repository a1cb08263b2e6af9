/*
 * Serves the stock endpoints: stock per storehouse, stock counts, serial numbers and storage
 * locations. Both ways of sending a count end in the same function, which resolves and checks the
 * whole list before it books anything. Requests name goods by goodsSn or spuId while the books
 * work with SKU ids, so the handlers translate first and then join the results in memory. The
 * table at the end ties each path to its handler and, for some paths, to a right.
 */
import { seenStorehouse, stockScope } from '../../books/scope'
import type { CountedLine } from '@/domain/goods/types/list'
import type { SkuStock, StockCount } from '@/domain/goods/types/stock'
import { bookCount, readStock, readStockByStorehouse } from '../../books/stock'
import { type Call, endpoint } from '../../frame/area'
import { type Database, IN_LIST } from '../../frame/database'
import { ok, refuse } from '../../frame/replies'
import type { Shape } from '../../frame/shapes'
import { findGoodsBySn, readStorageLocations } from '../../books/catalogue/read'
import { readSerialRows } from './serialNos'
import { figureOf } from '../editing/storeSku'

/**
 * Relies on refuse not returning, since the id is read straight from the result.
 */
const goodsIdOf = (db: Database, goodsSn: string) =>
  (findGoodsBySn(db, goodsSn) ?? refuse('商品不存在')).id

function readSpuStock(call: Call, spuId: number): SkuStock[] {
  const { db } = call
  // Without a list every storehouse passes the filter below. A list of [2] drops the entries of
  // storehouse 1, and an empty list drops them all.
  const seen = stockScope(call)
  const sql = 'SELECT id, goodsSn FROM skus WHERE spuId = ? ORDER BY position'
  const skus = db.all<{ id: number; goodsSn: string }>(sql, spuId)
  const ids = skus.map(({ id }) => id)
  const stock = readStockByStorehouse(db, ids).filter(
    (entry) => seen?.includes(entry.storehouseId) ?? true,
  )
  // Built from the SKUs and not from the stock, so a SKU without visible stock stays in the answer
  // with an empty list, and the order by position is kept.
  return skus.map(({ id, goodsSn }) => ({
    goodsSn,
    goodsStoredVOList: stock
      .filter((entry) => entry.goodsId === id)
      .map(({ storehouseId, number }) => ({ storehouseId, number })),
  }))
}

function bookCounts({ db, user }: Call, counts: StockCount[]) {
  // An unknown goodsSn refuses the whole request here. The test on the figure uses ??, so it
  // catches only null and undefined, and a figure of 0 gets through.
  const counted = counts.map(({ goodsSn, storehouseId, number }) => ({
    goodsId: goodsIdOf(db, goodsSn),
    storehouseId,
    number: figureOf(number, '库存数量') ?? refuse('请输入库存数量'),
  }))
  // Goods 12 in storehouse 3 becomes "12-3"; the dash keeps it apart from goods 1 in storehouse
  // 23. A second line for the same pair leaves the set smaller than the list, and that is how a
  // duplicate shows.
  const pairs = new Set(counted.map(({ goodsId, storehouseId }) => `${goodsId}-${storehouseId}`))
  if (pairs.size < counted.length) refuse('同一商品在一个仓库只能盘点一次')
  // Reached only when every line has been resolved and no pair occurs twice.
  bookCount(db, counted, user)
  return ok()
}

const STOCK_COUNT_SHAPE: Shape<StockCount> = {
  goodsSn: 'text',
  storehouseId: 'number',
  number: 'number',
}

const correctStock = (call: Call) =>
  bookCounts(call, call.input.jsonList<StockCount>(STOCK_COUNT_SHAPE))

/** The difference is taken from the present stock, whatever the app had read before the count. */
function storeCount(call: Call) {
  const { storehouseId } = call.input.json<{ storehouseId: number }>(
    { storehouseId: 'number' },
    'storeOrder',
  )
  // The lines carry no storehouse of their own: the one from the storeOrder part is put on each of
  // them before they join the common path.
  const lines = call.input.jsonList<CountedLine>({ goodsSn: 'text', number: 'number' }, 'goods')
  return bookCounts(
    call,
    lines.map((line) => ({ ...line, storehouseId })),
  )
}

function readStoredCount(call: Call) {
  const { db, input } = call
  const { goodsSn, storehouseId } = input.json<Omit<StockCount, 'number'>>(
    { storehouseId: 'number', goodsSn: 'text' },
    'goodsStoredVO',
  )
  const goodsId = goodsIdOf(db, goodsSn)
  // readStock gives back a lookup by goods id, called here at once. The answer is the bare number,
  // without the wrapping that ok gives the other replies.
  return Response.json(readStock(db, [goodsId], seenStorehouse(call, storehouseId))(goodsId).number)
}

/** Every warehouse has an entry, also for a goods number that nobody has. */
function readLocationsByStorehouse({ db, input }: Call) {
  // The fallback to 0 keeps the handler going for an unknown goodsSn, where goodsIdOf would refuse
  // the request.
  const goodsId = findGoodsBySn(db, input.text('goodsSn'))?.id ?? 0
  const entries = readStorageLocations(db, [goodsId])(goodsId)
  // In SQLite instr gives 1 for an empty search text, so an empty storehouseName lists every
  // storehouse.
  const sql = `
    SELECT id AS storehouseId, name AS storehouseName FROM storehouses
    WHERE instr(name, ?) ORDER BY showOrder, id`
  const storehouses = db.all<{ storehouseId: number }>(sql, input.text('storehouseName'))
  // The order of the spreads matters: the empty list is a default that a found entry overwrites,
  // and a missing entry spreads to nothing.
  return ok(
    storehouses.map((storehouse) => ({
      ...storehouse,
      storageLocationNames: [],
      ...entries.find((entry) => entry.storehouseId === storehouse.storehouseId),
    })),
  )
}

/**
 * A goodsSn that no SKU has is simply absent from the result. The pairs suit both callers: one
 * makes an object keyed by goodsSn, the other flattens them to one row per location entry, where a
 * SKU without entries leaves no row.
 */
function locationsOfSkus({ db, input }: Call) {
  const skus = db.all<{ id: number; goodsSn: string }>(
    `SELECT id, goodsSn FROM skus WHERE goodsSn ${IN_LIST}`,
    JSON.stringify(input.list('goodsSns')),
  )
  const ids = skus.map(({ id }) => id)
  const locationsOf = readStorageLocations(db, ids)
  return skus.map(({ id, goodsSn }) => [goodsSn, locationsOf(id)] as const)
}

export const goodsStockEndpoints = [
  endpoint('/admin/inner/v2/goods/getSpuStored.ac', 'goodsManView', (call) =>
    ok({ goodsStoreHouoseDTOList: readSpuStock(call, call.input.requiredNumber('spuId')) }),
  ),
  endpoint('/admin/inner/storehouse/batchUpdateStoredNumber.ac', 'storeOrderConfirm', correctStock),
  endpoint('/admin/inner/storehouse/store.ac', 'storeOrderEdit', storeCount),
  endpoint('/admin/inner/storehouse/getGoodsStoredCount.ac', readStoredCount),
  endpoint('/admin/inner/goods/goodssn/goodsSnListJSON.ac', ({ db, input, user }) =>
    ok(
      readSerialRows(
        db,
        goodsIdOf(db, input.text('goodsSn')),
        input.number('storehouseId'),
        user.scope.stock,
      ),
    ),
  ),

  endpoint(
    '/admin/inner/storageLocation/queryStorageLocationsByGoodsSn.ac',
    readLocationsByStorehouse,
  ),
  endpoint('/admin/inner/storageLocation/batchQueryStorageLocationsByGoodsSns.ac', (call) =>
    ok(Object.fromEntries(locationsOfSkus(call))),
  ),
  endpoint('/admin/inner/storageLocation/queryStorageLocationsByGoodsSnList.ac', (call) =>
    ok(
      locationsOfSkus(call).flatMap(([goodsSn, entries]) =>
        entries.map((entry) => ({ goodsSn, ...entry })),
      ),
    ),
  ),
  endpoint(
    '/admin/inner/storageLocation/queryStorageLocationsByStorehouseId.ac',
    ({ db, input }) => {
      const sql = 'SELECT id, name FROM storageLocations WHERE storehouseId = ? ORDER BY name'
      return ok(db.all(sql, input.requiredNumber('storehouseId')))
    },
  ),
]
