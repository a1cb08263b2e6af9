/*
 * Searches goods on sale by text, goods item, barcode or serial number, for the client and
 * warehouse in the context. `ask` puts the client in the URL and the warehouse, or -1 where there
 * is none, in the body, then passes the reply through `unlessRefused`. The barcode search builds
 * its own request, with the client in the body, and unwraps it with `accepted`.
 */
import { accepted, diraServices, type Envelope, unlessRefused } from '@/foundation/core/http'
import type { GoodsContext } from './goodsDetails'
import { MUL_SPEC_DATA, type SelectModel } from './preferences'
import type { GoodsUnitRow } from './rules/types'
import type { FoundGoods, GoodsPage, GoodsQuery, SerialNoRow } from './searchTypes'

const SPU_SEARCH = '/admin/inner/goods/es/searchGoodsForSpu.ac'
const SKU_SEARCH = '/admin/inner/goods/es/searchGoods.ac'

/**
 * The warehouse is written after the spread, so the context wins over a `storehouseId` in
 * `fields`.
 */
async function ask<Row>(path: string, fields: object, { clientId, storehouseId }: GoodsContext) {
  const reply = await diraServices.postEncode<GoodsPage<Row>>(
    path,
    { ...fields, storehouseId: storehouseId ?? -1 },
    { params: { clientId } },
  )
  return unlessRefused(reply)
}

export function searchGoods(
  model: SelectModel,
  query: GoodsQuery & { page: number },
  context: GoodsContext,
) {
  const path = model === MUL_SPEC_DATA.GOOD_MODEL ? SPU_SEARCH : SKU_SEARCH
  return ask<FoundGoods>(path, query, context)
}

/** Every unit of every SKU of these goods items that is on sale. */
export async function getGoodsBySpuIds(spuIds: number[], context: GoodsContext) {
  // A page row carries just the first SKU of a goods item, so the units are taken from
  // `goodsExactList`.
  return (await ask(SPU_SEARCH, { spuIds, closePager: 1 }, context)).goodsExactList
}

/** The units that carry a barcode; failing that, the SKUs of an item's barcode or a goods number. */
export async function searchByBarcode(barCode: string, context: GoodsContext, page = 1) {
  const { clientId, storehouseId = -1 } = context
  const reply = await diraServices.postEncode<Envelope<{ sku: GoodsPage<GoodsUnitRow> }>>(
    '/admin/inner/v2/goods/optimizeSearchByBarcode.ac',
    { barCode, clientId, storehouseId, page },
  )
  return accepted(reply).sku
}

export function searchBySerialNo(searchKey: string, context: GoodsContext) {
  const path = '/admin/inner/goods/goodsSelectForOrderBySerialNo.ac'
  return ask<SerialNoRow>(path, { searchKey, page: 1 }, context)
}
