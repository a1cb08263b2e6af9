/*
 * Serves the goods list, the SKUs of one goods item and the stock of a SKU by warehouse. For the
 * list, the ids of all matching items are found and sorted first, then cut to a page, and only
 * that page's SKUs, pictures and units are read and folded into one row per item. Sorting by stock
 * and the stock shown use the same choice of warehouses, so that the order agrees with the
 * figures.
 */
import { stockScope, stockWithin } from '../books/scope'
import type { Sent } from '@/foundation/core/http/sent'
import type { ListedGoods } from '@/domain/goods/types/wire'
import { groupBy } from '@/foundation/core/collections/collections'
import type { Flag } from '@/domain/goods/types'
import { add } from '../books/amounts'
import { type Area, type Call, endpoint } from '../frame/area'
import { ok, paging, rowsPage, sliceOf } from '../frame/replies'
import { type GoodsRow, maySeePurchasePrices, readUnits } from '../books/catalogue/read'
import { type Database, IN_LIST } from '../frame/database'
import { goodsClause, idsIn } from '../books/catalogue/search'
import { readSkuOptions } from './skuOptions'

/** Its mark takes the chosen warehouses, or null for all. */
const IN_STOREHOUSES = `
  coalesce((SELECT max(value = storehouseId) FROM json_each(?)), 1)`

/**
 * Maps a sort key of the request to SQL, so that the request's own text never enters the
 * statement. An item with several SKUs sorts by the number of its first one and by its lowest main
 * unit price. Only 'number' contains a parameter mark, which `findSpuIds` must fill.
 */
const SORT_VALUES = new Map([
  ['name', 'spus.name'],
  ['createTime', 'spus.createTime'],
  ['updateTime', 'spus.updateTime'],
  ['goodsSn', '(SELECT goodsSn FROM skus WHERE spuId = spus.id ORDER BY position LIMIT 1)'],
  [
    'tradePrice',
    `(SELECT min(salePrice) FROM skus JOIN goodsUnits ON goodsId = skus.id AND main
      WHERE spuId = spus.id)`,
  ],
  [
    'number',
    `(SELECT total(number) FROM skus CROSS JOIN stockMoves ON goodsId = skus.id
      WHERE spuId = spus.id AND ${IN_STOREHOUSES})`,
  ],
])

/**
 * Sorts Chinese text by pinyin and digits by their value, so that 2 comes before 10.
 */
const byPinyin = new Intl.Collator('zh', { numeric: true })

/**
 * Gives the warehouses to count as JSON text, or null for all. A user with a limited scope gets
 * the overlap: '2,3' sent by one who sees 3 and 4 becomes [0,3].
 */
function storehousesOf(call: Call): string | null {
  const sent = call.input.text('storehouseIdsStr')
  const chosen = sent ? idsIn(sent) : null
  const seen = stockScope(call)
  if (!seen) return chosen
  const within = seen.filter((id) => !chosen || JSON.parse(chosen).includes(id))
  // An empty list would stand for all.
  return JSON.stringify([0, ...within])
}

/** The ids of all matching goods items, by default the newest first. */
function findSpuIds(call: Call): number[] {
  const { db, input, user } = call
  // The condition and its values come together, and the values must be passed in the order given.
  const [where, ...values] = goodsClause(input, user)
  const sidx = input.text('sidx')
  const rows = db.all<{ id: number; sortValue: string | number }>(
    `SELECT id, ${SORT_VALUES.get(sidx) ?? 0} AS sortValue FROM spus WHERE ${where}
     ORDER BY showOrder, createTime DESC, id DESC`,
    ...(sidx === 'number' ? [storehousesOf(call)] : []),
    ...values,
  )
  // Anything but 'asc' sorts downwards, a missing `sord` too.
  const direction = input.text('sord') === 'asc' ? 1 : -1
  const compare = (a: string | number, b: string | number) =>
    typeof a === 'number' ? a - Number(b) : byPinyin.compare(a, String(b))
  // The sort is stable, so equal values keep the order of the query. An unknown or empty `sidx`
  // makes each value 0 and thus leaves that order whole.
  return rows.sort((a, b) => direction * compare(a.sortValue, b.sortValue)).map(({ id }) => id)
}

type ListedSku = GoodsRow &
  Record<'number' | 'availableNumber' | 'isSought', number> & { postStatus: 0 | 1 }

function readListedSkus(call: Call, spuIds: number[]): ListedSku[] {
  // `total` gives 0 for a SKU without stock moves, where `sum` would give null. Rounding removes
  // the remainders of floating point sums.
  const stock = (figure: string) => `(
    SELECT round(total(${figure}), 6) FROM stockMoves WHERE goodsId = goods.id AND ${IN_STOREHOUSES}
  ) AS ${figure}`
  const sql = `
    SELECT goods.*, (SELECT postStatus FROM spus WHERE id = spuId) AS postStatus,
      ${stock('number')}, ${stock('availableNumber')},
      goodsSn = ? OR id IN (SELECT goodsId FROM goodsUnits WHERE barCode = ?) AS isSought
    FROM goods WHERE spuId ${IN_LIST} ORDER BY position`
  // Passed twice, because each of the two stock figures has its own mark, and both stand before
  // the marks for the codes.
  const storehouses = storehousesOf(call)
  // An empty barcode becomes null, which equals nothing in SQL. As an empty text it would match
  // units stored with an empty barcode.
  const codes = [call.input.text('skuSn'), call.input.text('skuBarCode') || null]
  return call.db.all(sql, storehouses, storehouses, ...codes, JSON.stringify(spuIds))
}

function readMainPictures(db: Database, spuIds: number[]): Map<number, string> {
  // Sorted from the least to the most wanted: pictures of the whole item come after those of a
  // SKU, covers after others, and the lowest `showOrder` last.
  const rows = db.all<{ spuId: number; url: string }>(
    `SELECT spuId, url FROM goodsMedia WHERE spuId ${IN_LIST} AND videoId IS NULL
     ORDER BY goodsId IS NULL, cover, showOrder DESC, id DESC`,
    JSON.stringify(spuIds),
  )
  // The last row of a goods item wins.
  return new Map(rows.map(({ spuId, url }) => [spuId, url]))
}

/**
 * The first SKU gives the row its id, number and price, while the others count only in the ranges,
 * sums and sale flags.
 */
function toListRow(first: ListedSku, skus: ListedSku[], showsCost: boolean) {
  const { id, goodsSn, originalName, specs, skuEnable, tradePrice, postStatus } = first
  const prices = skus.map((sku) => sku.tradePrice)
  const costs = skus.map((sku) => sku.factoryPrice)
  // `goodId` is the SKU whose number or barcode was searched for exactly, else the first. Without
  // `showsCost` the cost keys are absent altogether.
  return {
    id,
    goodsSn,
    name: originalName,
    specs,
    skuEnable,
    tradePrice,
    postStatus,
    imagine: first.imgUrl,
    goodId: skus.find((sku) => sku.isSought)?.id ?? id,
    isOnSale: skus.some((sku) => sku.isOnSale) ? 1 : 2,
    wechatShopOnsaleStatus: skus.some((sku) => sku.wechatShopOnsaleStatus) ? 1 : 0,
    skuMinTradePrice: Math.min(...prices),
    skuMaxTradePrice: Math.max(...prices),
    ...(showsCost && {
      factoryPrice: first.factoryPrice,
      skuMinFactoryPrice: Math.min(...costs),
      skuMaxFactoryPrice: Math.max(...costs),
    }),
    number: add(...skus.map((sku) => sku.number)),
    availableNumber: add(...skus.map((sku) => sku.availableNumber)),
  } as const
}

function listGoods(call: Call) {
  const page = paging(call.input.number('page'), call.input.number('pageSize'))
  // All ids are needed even for one page, since sorting happens here and the reply tells the
  // total.
  const allIds = findSpuIds(call)
  const spuIds = sliceOf(allIds, page)
  const skusBySpu = groupBy(readListedSkus(call, spuIds), (sku) => sku.spuId)
  const pictures = readMainPictures(call.db, spuIds)
  const showsCost = maySeePurchasePrices(call.user)
  const firstIds = [...skusBySpu.values()].flatMap(([first]) => first?.id ?? [])
  const unitsOf = readUnits(call.db, firstIds)
  // Walks the sorted ids, because the SKUs were read by position and not in the order of the list.
  // An item without SKUs gives no row.
  const rows = spuIds.flatMap((spuId): Sent<ListedGoods>[] => {
    const skus = skusBySpu.get(spuId) ?? []
    const [first] = skus
    if (!first) return []
    const unitInfoList = unitsOf(first.id).map(({ unitName, rate }) => ({ unitName, rate }))
    const spuImgUrl = pictures.get(spuId) ?? ''
    return [{ ...toListRow(first, skus, showsCost), spuImgUrl, unitInfoList }]
  })
  return { ...rowsPage(rows, allIds.length, page), records: allIds.length }
}

/** Nothing waits to come in, because purchases are stored in when they are booked. */
const stockRows = (onlyStore?: number) => `
  SELECT storehouseId, round(sum(number), 6) AS number,
    round(sum(availableNumber), 6) AS availableNumber,
    round(sum(woutNumber), 6) AS woutNumber,
    coalesce(nullif(round(sum(winNumber), 6), 0), '') AS winNumber
  FROM stockMoves
  WHERE goodsId = (SELECT id FROM skus WHERE goodsSn = ?) AND ? IN (-1, storehouseId)
    AND ${stockWithin(onlyStore)}
  GROUP BY storehouseId`

function listSkus({ db, input, user }: Call) {
  const spuId = input.requiredNumber('spuId')
  const options = readSkuOptions(db, user, [spuId])(spuId)
  // The flag only narrows the choice; without it, SKUs that are off sale are offered too.
  const optionList = input.flag('isOnSale') ? options.filter((sku) => sku.isOnSale) : options
  const sql = 'SELECT skuPriceEnable FROM spus WHERE id = ?'
  const spuVo = db.get<{ skuPriceEnable: Flag }>(sql, spuId)
  return ok({ spuVo, skuSelectVOList: { optionList } })
}

/**
 * In the stock query, a `storehouseId` of -1 asks for all warehouses, still within the user's
 * scope.
 */
const endpoints = [
  endpoint('/admin/inner/goods/getSpuDetail.ac', listSkus),
  endpoint('/admin/inner/goods/goodsListJSON.ac', 'goodsManView', listGoods),
  endpoint('/admin/inner/storehouse/getGoodsStoredCountInfo.ac', ({ db, input, user }) =>
    db.all(
      stockRows(user.scope.stock),
      input.text('goodsSn'),
      input.requiredNumber('storehouseId'),
    ),
  ),
]

export const goodsListArea: Area = { endpoints }
