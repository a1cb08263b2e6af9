import { getSpuDetail } from '@/domain/goods/api/goods'
import { getGoodsList } from '@/domain/goods/api/list'
import { noGoodsFilters } from '@/domain/goods/rules/goodsQuery'
import { getUserAccResource } from '@/foundation/core/appContext'
import { uniqueArray } from '@/foundation/core/collections/collections'
import {
  accepted,
  diraServices,
  type Envelope,
  givenFields,
  pageOf,
  type RowsPage,
  unlessRefused,
} from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { type GoodsAsker, type GoodsContext, partyQuery, stockQuery } from '../goodsDetails'
import { MUL_SPEC_DATA, type SelectModel } from '../preferences'
import type { GoodsKey, GoodsSource } from '../rules/policy'
import type { FoundGoods, GoodsPage, GoodsQuery } from './types'
import { toFoundGoods, toFoundItem, toUnitRows, type WireGoodsPage } from '../wire'

const SPU_SEARCH = '/admin/inner/goods/es/searchGoodsForSpu.ac'
const SKU_SEARCH = '/admin/inner/goods/es/searchGoods.ac'
const RECORDS_PER_PAGE = 10

type PageQuery = GoodsQuery & { page: number }

/** A goods item or SKU is listed once, however many of its units the reply names. */
function goodsPageOf(
  reply: Sent<WireGoodsPage> | null | undefined,
  asker: GoodsAsker,
  toFound = toFoundGoods,
) {
  const { rows, total } = pageOf(reply, (row) => toFound(row, asker.storehouseId))
  return { rows: uniqueArray(rows, 'goodsSn'), total }
}

async function searchCatalogue(model: SelectModel, fields: object, asker: GoodsAsker) {
  const { orderType } = asker.source
  const byItem = model === MUL_SPEC_DATA.GOOD_MODEL
  const reply = await diraServices.postEncode<WireGoodsPage>(
    byItem ? SPU_SEARCH : SKU_SEARCH,
    givenFields({ ...fields, orderType, ...stockQuery(asker) }),
    { params: partyQuery(asker) },
  )
  return goodsPageOf(unlessRefused(reply), asker, byItem ? toFoundItem : toFoundGoods)
}

async function searchCouponGoods({ couponId, ...fields }: PageQuery, asker: GoodsAsker) {
  const { storehouseId = -1, source } = asker
  const reply = await diraServices.postEncode<WireGoodsPage>(
    '/admin/coupon/getSaleApplyCouponGoods.ac',
    givenFields({ ...fields, orderType: source.orderType, storehouseId, unitMain: 1 }),
    { params: { couponId } },
  )
  return goodsPageOf(unlessRefused(reply), asker)
}

/** The cloud takes the field in `sortParams` and the direction in `sidx`; quantities end in a blank. */
function recordOrder({ sidx, sord }: GoodsQuery) {
  return sidx ? { sortParams: sidx.replace(/Quantity$/, '$& '), sidx: sord } : {}
}

/** A walk-in client has records too, but there is no such supplier. */
export const lacksSupplier = ({ party }: GoodsSource, { partyId }: GoodsContext) =>
  party?.idField === 'supplierId' && !partyId

/** Each page of records may name a goods item with specs again, by another of its SKUs. */
export const latestTraded = (known: FoundGoods, again: FoundGoods) =>
  (known.businessTime ?? 0) > (again.businessTime ?? 0) ? known : again

/** The records only name goods numbers, so their goods are searched for in a second step. */
async function searchBought(
  model: SelectModel,
  query: PageQuery,
  asker: GoodsAsker,
): Promise<GoodsPage> {
  const { party } = asker.source
  if (!party || lacksSupplier(asker.source, asker)) return { rows: [], total: 0 }
  const { page, searchKey, createTimeBegin, createTimeEnd } = query
  type Reply = RowsPage<{ goodsSn: string; spuId: number; businessTime: number }>
  const reply = await diraServices.post<Reply>(party.recordsPath, {
    page,
    pageSize: RECORDS_PER_PAGE,
    createTimeBegin,
    createTimeEnd,
    searchKey: searchKey || undefined,
    ...recordOrder(query),
    [party.idField]: asker.partyId,
  })
  const { rows: records, total } = pageOf(unlessRefused(reply))
  const goodsSns = records.flatMap(({ goodsSn }) => goodsSn ?? [])
  if (goodsSns.length === 0) return { rows: [], total: 0 }

  const { categoryIdsStr } = query
  const found = await searchCatalogue(model, { goodsSns, categoryIdsStr, closePager: 1 }, asker)
  const rows = found.rows.map((goods) => {
    const rank = records.findIndex(
      ({ goodsSn, spuId }) => goodsSn === goods.goodsSn || (goods.spu && spuId === goods.spuId),
    )
    const businessTime = records[rank]?.businessTime ?? undefined
    return { ...goods, rank: rank < 0 ? Infinity : rank, businessTime }
  })
  // A cloud may list other goods too. Of goods with specs, only a record's `spuId` can tell.
  const isTold = ({ spu }: FoundGoods) => !spu?.hasSpecs || records.some(({ spuId }) => spuId)
  const bought = rows.filter((goods) => goods.rank < Infinity || !isTold(goods))
  return { rows: bought.sort((a, b) => a.rank - b.rank), total }
}

/**
 * The stopped SKUs of the first goods items that match. The searches for documents leave them out, so
 * they come from the goods list, for who may see that.
 */
export async function searchStopped(searchKey: string): Promise<FoundGoods[]> {
  if (!getUserAccResource('goodsManView')) return []
  const named = { ...noGoodsFilters(), name: searchKey }
  const { rows } = await getGoodsList(named, { page: 1, pageSize: RECORDS_PER_PAGE })
  const items = await Promise.all(rows.map(({ id }) => getSpuDetail({ goodsId: id })))
  return items
    .flatMap(({ goodsSkuList }) => goodsSkuList.map(({ goodsVO }) => goodsVO))
    .filter(({ isOnSale }) => isOnSale === 0)
    .map(({ id, goodsSn, spuId }) => ({ goodId: id, goodsSn, spuId }))
}

/** One page of the picker. Its rows name goods; `getUnitsOf` brings their units and prices. */
export async function searchGoods(
  model: SelectModel,
  query: PageQuery,
  asker: GoodsAsker,
): Promise<GoodsPage> {
  if (query.couponId) return searchCouponGoods(query, asker)
  if (query.customerBought) return searchBought(model, query, asker)
  const found = await searchCatalogue(model, query, asker)
  const { page, searchKey } = query
  const mayBeStopped = asker.source.takesStopped && page === 1 && found.rows.length === 0
  return mayBeStopped && searchKey ? { rows: await searchStopped(searchKey), total: 1 } : found
}

/** These goods items, in whichever page of a search they would stand. */
export const getItems = (spuIds: readonly number[], asker: GoodsAsker) =>
  searchCatalogue(MUL_SPEC_DATA.GOOD_MODEL, { spuIds, closePager: 1 }, asker)

/** Finds the ids of goods that a saved document names by their number alone. */
export async function withGoodIds<Goods extends GoodsKey>(
  goods: readonly Goods[],
  asker: GoodsAsker,
): Promise<Goods[]> {
  const goodsSns = goods.filter(({ goodId }) => !goodId).map(({ goodsSn }) => goodsSn)
  if (goodsSns.length === 0) return [...goods]
  const { SINGLE_MODEL } = MUL_SPEC_DATA
  const { rows } = await searchCatalogue(SINGLE_MODEL, { goodsSns, closePager: 1 }, asker)
  const ids = new Map(rows.map(({ goodsSn, goodId }) => [goodsSn, goodId]))
  return goods
    .map((each) => ({ ...each, goodId: each.goodId || (ids.get(each.goodsSn) ?? 0) }))
    .filter(({ goodId }) => goodId)
}

/** One page of SKUs, as documents without a party ask for it. */
export async function selectGoods(fields: object, asker: GoodsAsker): Promise<GoodsPage> {
  const reply = await diraServices.postEncode<WireGoodsPage>(
    '/admin/inner/goods/goodsSelectForOrder.ac',
    givenFields({
      ...fields,
      orderType: asker.source.orderType,
      ...stockQuery(asker),
      unitMain: 1,
    }),
  )
  return goodsPageOf(unlessRefused(reply), asker)
}

/** The SKUs of a goods item that can enter the document. */
export async function getSkusOfItem(spuId: number, asker: GoodsAsker): Promise<FoundGoods[]> {
  const { storehouseId = -1, source } = asker
  const isOnSale = source.takesStopped ? 0 : 1
  const reply = await diraServices.get<Envelope<{ skuSelectVOList: WireGoodsPage }>>(
    '/admin/inner/goods/getSpuDetail.ac',
    { params: { spuId, storehouseId, isOnSale, ...partyQuery(asker) } },
  )
  return goodsPageOf(accepted(reply)?.skuSelectVOList, asker).rows
}

/** A SKU that a code leads to, and those of its units that the search names as carrying the code. */
export interface CodedGoods extends FoundGoods {
  unitIds: number[]
}

/** The SKUs with a unit that carries a barcode; failing that, of an item's barcode or a goods number. */
export async function searchByBarcode(
  barCode: string,
  asker: GoodsAsker,
  page = 1,
): Promise<CodedGoods[]> {
  const reply = await diraServices.postEncode<Envelope<{ sku: WireGoodsPage }>>(
    '/admin/inner/v2/goods/optimizeSearchByBarcode.ac',
    { barCode, page, storehouseId: asker.storehouseId ?? -1, ...partyQuery(asker) },
  )
  const sku = accepted(reply)?.sku
  const { rows, total } = goodsPageOf(sku, asker)
  const carriers = toUnitRows(sku?.optionList ?? []).filter((row) => row.barCode === barCode)
  const found = rows.map((goods) => {
    const own = carriers.filter(({ goodsSn }) => goodsSn === goods.goodsSn)
    return { ...goods, unitIds: own.map(({ unitId }) => unitId) }
  })
  const hasMore = rows.length > 0 && page < total
  return hasMore ? [...found, ...(await searchByBarcode(barCode, asker, page + 1))] : found
}

/** The SKUs that have this serial number in stock, each with the warehouse that holds it. */
export async function searchBySerialNo(searchKey: string, asker: GoodsAsker) {
  const { storehouseId } = asker
  const reply = await diraServices.postEncode<WireGoodsPage>(
    '/admin/inner/goods/goodsSelectForOrderBySerialNo.ac',
    { searchKey, page: 1, storehouseId: storehouseId ?? -1, ...partyQuery(asker) },
  )
  return (unlessRefused(reply).optionList ?? []).map((row) => ({
    ...toFoundGoods(row, storehouseId),
    snStorehouseId: row.snStorehouseId ?? undefined,
  }))
}
