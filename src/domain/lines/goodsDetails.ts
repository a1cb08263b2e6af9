import { setting } from '@/domain/company/settings'
import { draftStockQuery } from '@/domain/goods/api/batches'
import { diraServices, unlessRefused } from '@/foundation/core/http'
import type { LineStore } from './store/lineStore'
import type { GoodsUnitRow, StockFigures } from './rules/types'

const IDS_PER_PAGE = 300
const PAUSE_BETWEEN_PAGES = 300
const UNITS_PER_GOODS = 30

/** The document for which goods are loaded. */
export interface GoodsContext {
  clientId: number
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

async function getExactGoods(wanted: object, goodsCount: number, context: GoodsContext) {
  const { clientId, storehouseId = -1, ordersSn } = context
  const units = setting('unitNumberLimitObjConfigValue')
  const pageSize = goodsCount * (units || UNITS_PER_GOODS)
  const reply = await diraServices.postEncode<{ optionList?: GoodsUnitRow[] }>(
    '/admin/inner/goods/goodsExactSelectForOrder.ac',
    { ...wanted, clientId, storehouseId, pageSize, ...draftStockQuery(ordersSn) },
  )
  return unlessRefused(reply).optionList ?? []
}

/** Every unit of the SKUs that have this barcode or goods number. */
export const getGoodsByExactCode = (barCode: string, context: GoodsContext) =>
  getExactGoods({ barCode }, 1, context)

/** Every unit of these SKUs, with stock and prices, ready for `addGoods`. */
export async function getGoodsDetailsByPage(ids: number[], context: GoodsContext) {
  const rows: GoodsUnitRow[] = []
  for (let start = 0; start < ids.length; start += IDS_PER_PAGE) {
    if (start > 0) await new Promise((resume) => setTimeout(resume, PAUSE_BETWEEN_PAGES))
    const page = ids.slice(start, start + IDS_PER_PAGE)
    rows.push(...(await getExactGoods({ ids: page }, page.length, context)))
  }
  return rows
}

/**
 * Brings the stock of all loaded goods up to date, and adds the units that a saved order's goods
 * lack. An answer for a warehouse or client that the document has left meanwhile is dropped.
 */
export async function reloadStock(store: LineStore, contextNow: () => GoodsContext) {
  const asked = { ...contextNow() }
  const ids = store.loadedGoods.map((entry) => entry.goodId)
  const rows = await getGoodsDetailsByPage(ids, asked)
  if (contextNow().storehouseId !== asked.storehouseId) return
  store.refreshStock(rows.filter((row) => row.main))
  if (contextNow().clientId === asked.clientId) store.addGoods(rows)
}

/** The stock in one warehouse by goods number. Goods that are missing have none. */
export async function getGoodsListStoredCount(storehouseId: number, goodsSns: string[]) {
  const goodsList = JSON.stringify(goodsSns.map((goodsSn) => ({ storehouseId, goodsSn })))
  const entries = await diraServices.postEncode<(StockFigures & { serialNo: string })[]>(
    '/admin/inner/storehouse/getGoodsListStoredCount.ac',
    { goodsList },
  )
  const prefix = `${storehouseId}-`
  return new Map(entries.map(({ serialNo, ...stock }) => [serialNo.slice(prefix.length), stock]))
}
