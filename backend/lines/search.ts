import type { FoundGoods, SpuSummary } from '@/domain/lines/searchTypes'
import { groupBy } from '@/foundation/core/collections/collections'
import { add } from '../books/amounts'
import { readStock } from '../books/stock'
import type { Input } from '../frame/input'
import type { Paging } from '../frame/replies'
import type { GoodsRow } from '../books/catalogue/read'
import { type Database, IN_LIST } from '../frame/database'
import { categoryClause, type Clause, holds } from '../books/catalogue/search'
import type { OrderContext } from './offers'

const DIMENSIONS: Record<string, string[]> = {
  name: [
    holds('spus.name'),
    `spus.skuEnable AND EXISTS (SELECT 1 FROM skuSpecValues JOIN specValues ON specValues.id = propertyValueId
      WHERE goodsId = skus.id AND ${holds('specValues.name')})`,
  ],
  number: [holds('goodsSn')],
  code: [
    holds('spuBarCode'),
    `skus.id IN (SELECT goodsId FROM goodsUnits WHERE ${holds('barCode')})`,
  ],
  specs: [holds('spus.specs')],
  remark: [holds('spus.remark')],
}

/** Each word must stand in one of the fields, so "T恤 红色" finds the red ones. */
function keywordClauses(input: Input): Clause[] {
  const asked = input.text('dimensions').split(',')
  const known = Object.entries(DIMENSIONS)
  const chosen = known.filter(([key]) => asked.includes(key))
  const tests = (chosen.length > 0 ? chosen : known).flatMap(([, sql]) => sql)
  const words = input.text('searchKey').split(/\s+/).filter(Boolean)
  return words.map((word) => [tests.join(' OR '), ...tests.map(() => word)])
}

const stockOf = (field: string) =>
  `(SELECT round(total(${field === 'availableNumber' ? field : 'number'}), 6) FROM stockMoves
    WHERE goodsId = skus.id AND storehouseId = coalesce(?, storehouseId))`

function filterClauses(input: Input, { storehouseId }: OrderContext): Clause[] {
  const byText = (field: string, sql: string): Clause[] =>
    input.text(field) ? [[sql, input.text(field)]] : []
  const byNumber = (field: string, sql: string): Clause[] =>
    input.text(field) ? [[sql, input.number(field)]] : []
  const byStock = (flag: string, test: string): Clause[] =>
    input.flag(flag) ? [[`${stockOf(input.text('stockField'))} ${test}`, storehouseId]] : []
  const spuIds = input.list('spuIds').map(Number)
  const bySpuIds: Clause[] = spuIds.length ? [[`spus.id ${IN_LIST}`, JSON.stringify(spuIds)]] : []
  const categoryIds = input.text('categoryIdsStr')
  return [
    ...bySpuIds,
    ...(categoryIds ? [categoryClause(categoryIds)] : []),
    ...byText('specs', holds('spus.specs')),
    ...byText('remark', holds('spus.remark')),
    ...byNumber('blandId', 'blandId = ?'),
    ...byNumber('minSalesPrice', 'salePrice >= ?'),
    ...byNumber('maxSalesPrice', 'salePrice <= ?'),
    ...keywordClauses(input),
    ...byStock('zeroNumber', '<> 0'),
    ...byStock('existsNumber', '> 0'),
  ]
}

function boughtJoin(input: Input, { clientId }: OrderContext): Clause {
  const sql = `JOIN (
    SELECT goodsId, max(businessTime) AS businessTime, sum(quantity) AS saleQuantity
    FROM documents CROSS JOIN documentLines ON documents.id = documentId
    WHERE clientId = ? AND +kind = 'sale' AND state = 2 AND businessTime BETWEEN ? AND ?
    GROUP BY goodsId) AS bought ON bought.goodsId = skus.id`
  const begin = input.number('createTimeBegin') ?? 0
  return [sql, clientId, begin, input.number('createTimeEnd') ?? Number.MAX_SAFE_INTEGER]
}

const ORDERS = new Map([
  ['name', 'spus.name'],
  ['goodsSn', 'min(goodsSn)'],
  ['tradePrice', 'max(salePrice)'],
  ['skuMaxTradePrice', 'max(salePrice)'],
  ['updateTime', 'spus.updateTime'],
])
const BOUGHT_ORDERS = new Map([
  ...ORDERS,
  ['businessTime', 'max(businessTime)'],
  ['saleQuantity', 'sum(saleQuantity)'],
])

function orderClause(input: Input, { storehouseId }: OrderContext): Clause {
  const field = input.text('sidx')
  const direction = input.text('sord') === 'desc' ? 'DESC' : 'ASC'
  if (['number', 'availableNumber'].includes(field)) {
    return [`sum(${stockOf(field)}) ${direction}`, storehouseId]
  }
  const isBought = input.flag('customerBought')
  const column = (isBought ? BOUGHT_ORDERS : ORDERS).get(field)
  if (column) return [`${column} ${direction}`]
  return [isBought ? 'max(businessTime) DESC' : 'spus.showOrder']
}

/** One page of the goods on sale, with a row for each SKU or for each goods item. */
export function findGoodsPage(
  db: Database,
  input: Input,
  { bySpu, context, paging }: { bySpu: boolean; context: OrderContext; paging: Paging },
) {
  const isBought = input.flag('customerBought')
  const join: Clause = isBought ? boughtJoin(input, context) : ['']
  const filters = filterClauses(input, context)
  const order = orderClause(input, context)
  const sql = `
    SELECT min(skus.id) AS goodId, min(goodsSn) AS goodsSn, spus.id AS spuId, spus.skuEnable,
      ${isBought ? 'max(businessTime)' : 'NULL'} AS businessTime, count(*) OVER () AS count
    FROM skus JOIN spus ON spus.id = skus.spuId
    JOIN goodsUnits ON goodsUnits.goodsId = skus.id AND main = 1 ${join[0]}
    WHERE isOnSale = 1 ${filters.map(([test]) => `AND (${test})`).join(' ')}
    GROUP BY ${bySpu ? 'spus.id' : 'skus.id'}
    ORDER BY ${order[0]}, spus.id, min(skus.position) LIMIT ? OFFSET ?`
  const values = [join, ...filters, order].flatMap(([, ...marks]) => marks)
  type Row = FoundGoods & { skuEnable: number; count: number }
  const rows = db.all<Row>(sql, ...values, paging.size, paging.offset)

  const withSpecs = rows.filter((row) => bySpu && row.skuEnable).map((row) => row.spuId)
  const summaries = readSpuSummaries(db, withSpecs, context)
  const found = rows.map(({ goodId, goodsSn, spuId, businessTime }): FoundGoods => ({
    goodId,
    goodsSn,
    spuId,
    businessTime: businessTime ?? undefined,
    spu: summaries.get(spuId),
  }))
  return { found, count: rows[0]?.count ?? 0 }
}

export function skusOnSale(db: Database, spuIds: number[]): GoodsRow[] {
  const sql = `SELECT * FROM goods WHERE spuId ${IN_LIST} AND isOnSale = 1 ORDER BY spuId, position`
  return db.all<GoodsRow>(sql, JSON.stringify(spuIds))
}

function readSpuSummaries(db: Database, spuIds: number[], { storehouseId }: OrderContext) {
  const all = skusOnSale(db, spuIds)
  const stock = readStock(
    db,
    all.map((sku) => sku.id),
    storehouseId,
  )
  const summaries = new Map<number, SpuSummary>()
  for (const [spuId, skus] of groupBy(all, (sku) => sku.spuId)) {
    const [first] = skus
    if (!first) continue
    const prices = skus.map((sku) => sku.tradePrice)
    summaries.set(spuId, {
      name: first.originalName,
      specs: first.specs,
      imagine: first.imgUrl,
      mainUnitName: first.unit,
      skuCount: skus.length,
      spuNumber: add(...skus.map((sku) => stock(sku.id).number)),
      spuAvailableNumber: add(...skus.map((sku) => stock(sku.id).availableNumber)),
      skuMinTradePrice: Math.min(...prices),
      skuMaxTradePrice: Math.max(...prices),
    })
  }
  return summaries
}
