import type { GoodsUnitRow } from '@/domain/lines/rules/types'
import type { GoodsPage, SerialNoRow } from '@/domain/lines/searchTypes'
import { type Area, type Call, endpoint } from '../frame/area'
import { ok, optionListPage, type Paging, paging, sliceOf } from '../frame/replies'
import { goodsUnitRows, type OrderContext } from './offers'
import { holdersOfSerialNo, unitsOfCode } from './codes'
import { findGoodsPage, skusOnSale } from './search'
import { serialNoEndpoints } from './serialNos'

const UNPAGED = 100_000
const GOODS_PER_PAGE = 30
const CANDIDATES_PER_PAGE = 50

function contextOf({ input, user }: Call): OrderContext {
  const storehouseId = input.number('storehouseId') ?? -1
  return {
    user,
    clientId: input.number('clientId'),
    storehouseId: storehouseId > 0 ? storehouseId : undefined,
  }
}

function pageOf<Row>(
  rows: Row[],
  count: number,
  page: Paging,
  goodsExactList: GoodsUnitRow[],
): GoodsPage<Row> {
  return { ...optionListPage(rows, count, page), currentPage: page.page, goodsExactList }
}

/** The SKUs of goods with specs come along only for goods items that were asked for by id. */
function search(call: Call, bySpu: boolean) {
  const { db, input } = call
  const context = contextOf(call)
  const page = paging(input.number('page'), input.flag('closePager') ? UNPAGED : GOODS_PER_PAGE)
  const { found, count } = findGoodsPage(db, input, { bySpu, context, paging: page })
  const ids = input.text('spuIds')
    ? skusOnSale(
        db,
        found.map((row) => row.spuId),
      ).map((sku) => sku.id)
    : found.filter((row) => !row.spu).map((row) => row.goodId)
  return pageOf(found, count, page, goodsUnitRows(db, ids, context))
}

function searchByBarcode(call: Call) {
  const page = paging(call.input.number('page'), CANDIDATES_PER_PAGE)
  const all = unitsOfCode(call.db, call.input.text('barCode'))
  const matches = sliceOf(all, page)
  const rows = goodsUnitRows(
    call.db,
    matches.map((match) => match.goodsId),
    contextOf(call),
  )
  const units = rows.filter((row) =>
    matches.some(({ goodsId, unitId }) => row.goodId === goodsId && row.unitId === unitId),
  )
  return ok({ sku: pageOf(units, all.length, page, rows) })
}

function searchBySerialNo(call: Call) {
  const context = contextOf(call)
  const holders = holdersOfSerialNo(call.db, call.input.text('searchKey'), context.storehouseId)
  const rows = goodsUnitRows(
    call.db,
    holders.map((holder) => holder.goodsId),
    context,
  )
  const units = holders.flatMap(({ goodsId, storehouseId }): SerialNoRow[] =>
    rows
      .filter((row) => row.goodId === goodsId && row.main)
      .map((row) => ({ ...row, snStorehouseId: storehouseId })),
  )
  return pageOf(units, units.length, paging(1, UNPAGED), rows)
}

/** How a document finds its goods: by search, by barcode and by serial number. */
export const pickerArea: Area = {
  endpoints: [
    ...serialNoEndpoints,
    endpoint('/admin/inner/goods/es/searchGoods.ac', (call) => search(call, false)),
    endpoint('/admin/inner/goods/es/searchGoodsForSpu.ac', (call) => search(call, true)),
    endpoint('/admin/inner/v2/goods/optimizeSearchByBarcode.ac', searchByBarcode),
    endpoint('/admin/inner/goods/goodsSelectForOrderBySerialNo.ac', searchBySerialNo),
  ],
}
