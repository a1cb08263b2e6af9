import { setting } from '@/domain/company/settings'
import { draftStockQuery } from '@/domain/goods/api/batches'
import { uniqueArray } from '@/foundation/core/collections/collections'
import {
  diraServices,
  givenFields,
  listOf,
  pauseInSession,
  RequestError,
  unlessRefused,
} from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { getStorageLocationsByGoodsSnList } from '@/domain/goods/api/locations'
import type { BatchPlace } from '@/domain/goods/types/batches'
import { CLIENT_PARTY, type GoodsKey, type GoodsSource, type LinePricing } from './rules/policy'
import { toUnitRows, type WireGoodsPage } from './wire'
import type { LineStore } from './store/lineStore'
import type { GoodsUnitRow, StockFigures } from './rules/types'

const IDS_PER_PAGE = 300
const PAUSE_BETWEEN_PAGES = 300
const USUAL_MOST_UNITS = 30

/** The document for which goods are loaded. */
export interface GoodsContext {
  /** Its client or supplier; 0 for none, and for one who is not on file. */
  partyId: number
  storehouseId?: number
  storehouseName?: string
  /** Its number, once it is saved. */
  ordersSn?: string
  /** Writes into the editor's step log. */
  logStep?: (hint: string, params: Record<string, string | number>) => void
}

/** A document as its line windows get it. */
export interface LineHost {
  store: LineStore
  context: GoodsContext
}

/** All that a request for goods depends on. It needs no line store. */
export interface GoodsAsker extends GoodsContext {
  source: GoodsSource
  pricing?: LinePricing
}

export const askerOf = ({ store, context }: LineHost): GoodsAsker => ({
  ...context,
  source: store.policy.source,
  pricing: store.pricing,
})

export const batchPlaceOf = ({ store, context }: LineHost): BatchPlace => ({
  storehouseId: context.storehouseId,
  ordersSn: context.ordersSn,
  isForSale: store.policy.source.party === CLIENT_PARTY && !store.policy.incoming,
})

/** The requests for goods know only clients: any other document asks as the anonymous one. */
export function partyQuery({ source: { party }, partyId }: GoodsAsker) {
  return { clientId: party?.idField === 'clientId' ? partyId : 0 }
}

export function stockQuery({ source, storehouseId = -1, ordersSn }: GoodsAsker) {
  return {
    storehouseId,
    ...(source.isNetOfDrafts && draftStockQuery(ordersSn)),
    ...(source.asksCostPrice && storehouseId >= 0 && { storeTransferOrderPrice: 'storeCostPrice' }),
  }
}

/** A lower limit holds for adding units. Goods keep those that they had before. */
const mostUnits = () => Math.max(setting('unitNumberLimitObjConfigValue') ?? 0, USUAL_MOST_UNITS)

async function askForGoods(wanted: object, goodsCount: number, asker: GoodsAsker) {
  const pageSize = goodsCount * mostUnits()
  const reply = await diraServices.postEncode<WireGoodsPage>(
    '/admin/inner/goods/goodsExactSelectForOrder.ac',
    givenFields({ ...wanted, pageSize, ...partyQuery(asker), ...stockQuery(asker) }),
  )
  return unlessRefused(reply).optionList
}

/** The units that have this barcode or goods number, without the party's prices. */
export const getGoodsByExactCode = async (barCode: string, asker: GoodsAsker) =>
  toUnitRows((await askForGoods({ barCode }, 1, asker)) ?? [])

async function getGoodsDetailsByPage(ids: number[], asker: GoodsAsker, mayLackAll = false) {
  const rows: GoodsUnitRow[] = []
  for (let start = 0; start < ids.length; start += IDS_PER_PAGE) {
    if (start > 0) await pauseInSession(PAUSE_BETWEEN_PAGES)
    const page = ids.slice(start, start + IDS_PER_PAGE)
    const found = await askForGoods({ ids: page }, page.length, asker)
    // Goods that a list leaves out are deleted, and a document loses their lines.
    if (!found && !mayLackAll) throw new RequestError('badReply')
    rows.push(...toUnitRows(found ?? []))
  }
  return rows
}

type WantedGoods = GoodsKey & { storageLocationName?: string }

/** Asks only for what the search has not told. A document can do without them. */
async function getLocationsOf(goods: readonly WantedGoods[], { storehouseId }: GoodsAsker) {
  const names = new Map(goods.map((sku) => [sku.goodsSn, sku.storageLocationName]))
  const untold = [...names.keys()].filter((goodsSn) => names.get(goodsSn) === undefined)
  if (untold.length === 0 || !storehouseId) return names
  for (const row of await getStorageLocationsByGoodsSnList(untold).catch(() => [])) {
    if (row.storehouseId === storehouseId)
      names.set(row.goodsSn, String(row.storageLocationNames ?? ''))
  }
  return names
}

async function withOffers(
  goods: readonly WantedGoods[],
  units: GoodsUnitRow[] | Promise<GoodsUnitRow[]>,
  asker: GoodsAsker,
): Promise<GoodsUnitRow[]> {
  const [rows, offers, locations] = await Promise.all([
    units,
    goods.length > 0 ? asker.pricing?.getOffers?.(goods) : undefined,
    getLocationsOf(goods, asker),
  ])
  return rows.map((row) => ({
    ...row,
    ...offers?.(row),
    storageLocationName: locations.get(row.goodsSn) ?? '',
  }))
}

/**
 * Every unit of these SKUs with its stock and the party's prices, ready for `addGoods`. The
 * requests go side by side, once for all the goods, and without the prices there are no rows.
 * With `mayLackAll` a reply that lists no goods says that there are none any more.
 */
export function getUnitsOf(
  goods: readonly WantedGoods[],
  asker: GoodsAsker,
  { mayLackAll = false } = {},
) {
  const ids = goods.map(({ goodId }) => goodId)
  return withOffers(goods, getGoodsDetailsByPage(ids, asker, mayLackAll), asker)
}

/** Puts SKUs of which only the ids are known on offer, and gives their units. */
export async function offerGoodsById(host: LineHost, ids: number[]): Promise<GoodsUnitRow[]> {
  const asker = askerOf(host)
  const units = await getGoodsDetailsByPage(ids, asker)
  const goods = uniqueArray(units, 'goodId').map(({ goodId, goodsSn }) => ({ goodId, goodsSn }))
  const rows = await withOffers(goods, units, asker)
  host.store.addGoods(rows)
  return rows
}

/**
 * Brings the stock of all loaded goods up to date, and adds the units that a saved order's goods
 * lack. An answer for a warehouse or party that the document has left meanwhile is dropped.
 */
export async function reloadStock(store: LineStore, contextNow: () => GoodsContext) {
  const asked = askerOf({ store, context: contextNow() })
  const goods = store.loadedGoods.map(({ goodId, goodsSn }) => ({ goodId, goodsSn }))
  const isCurrent = () => contextNow().storehouseId === asked.storehouseId
  const rows = await getUnitsOf(goods, asked).catch((error: unknown) => {
    if (isCurrent()) store.forgetStock(goods)
    throw error
  })
  if (!isCurrent()) return
  store.refreshStock(rows.filter((row) => row.main))
  if (store.pricing === asked.pricing) store.addGoods(rows)
}

/** `serialNo` is the warehouse's id and the goods number, joined by "-". */
export type StockRecord = StockFigures & { serialNo: string }

export const stockRequestList = (storehouseId: number, goodsSns: string[]) =>
  JSON.stringify(goodsSns.map((goodsSn) => ({ storehouseId, goodsSn })))

/** The stock of these goods in one warehouse. A reply that is no list is an empty one. */
export async function getGoodsListStoredCount(storehouseId: number, goodsSns: string[]) {
  const records = await diraServices.postEncode<StockRecord[]>(
    '/admin/inner/storehouse/getGoodsListStoredCount.ac',
    { goodsList: stockRequestList(storehouseId, goodsSns) },
  )
  return stockByGoodsSn(storehouseId, goodsSns, listOf(records))
}

/** Of goods that the list leaves out: there are none, and maybe there never were. */
export const NO_STOCK: StockFigures = { number: 0, availableNumber: 0 }

export function stockByGoodsSn(
  storehouseId: number,
  goodsSns: string[],
  records: Sent<StockRecord>[],
) {
  const prefix = `${storehouseId}-`
  const told = new Map(
    records.map(({ serialNo, number, availableNumber }): [string, StockFigures] => [
      (serialNo ?? '').slice(prefix.length),
      { number: number ?? undefined, availableNumber: availableNumber ?? number ?? undefined },
    ]),
  )
  return new Map(goodsSns.map((goodsSn) => [goodsSn, told.get(goodsSn) ?? NO_STOCK]))
}
