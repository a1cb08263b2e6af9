/*
 * Answers the requests by which a document picks its goods, and bundles them with the tables they
 * need into one area. Most go in two steps: ids are found first, by search, code or serial number,
 * and rows are then built for those ids with the context that `contextOf` reads from the call. A
 * search pages while it finds ids, so units dropped from the rows later do not change its count.
 * Records of past trade go their own way through `findRecords`.
 */
import { seenStorehouse } from '../books/scope'
import type { WireGoods } from '@/domain/lines/wire'
import { type Area, type Call, endpoint } from '../frame/area'
import { ok, optionListPage, type Paging, paging, sliceOf } from '../frame/replies'
import { findRecords } from './bought'
import { couponsSchema, goodsOfCoupon } from './coupons'
import { discountsSchema } from './discounts'
import type { OrderContext } from './offers'
import { itemRows, skuRows, unitRows } from './rows'
import { holdersOfSerialNo, unitsOfCode } from './codes'
import { findGoodsPage } from './search'
import { searchImagesSchema, withImageStatus } from './searchImages'
import { serialNoEndpoints } from './serialNos'

/**
 * The page size asked for when the pager is closed: a very large page, not the absence of one.
 */
const UNPAGED = 100_000
/**
 * Also the number of units that `selectUnits` hands back at most when the call names no size.
 */
const GOODS_PER_PAGE = 30
const CANDIDATES_PER_PAGE = 50

function contextOf(call: Call): OrderContext {
  const { input, user } = call
  // A missing warehouse and an id of 0 or less both end as undefined, which means all warehouses
  // the user may see. Only a positive id goes through `seenStorehouse`.
  const storehouseId = input.number('storehouseId') ?? -1
  return {
    user,
    asksCost: input.text('storeTransferOrderPrice') === 'storeCostPrice',
    storehouseId: storehouseId > 0 ? seenStorehouse(call, storehouseId) : undefined,
  }
}

/**
 * `count` is that of all hits, not of the rows on this page.
 */
function pageOf(rows: WireGoods[], count: number, page: Paging) {
  return { ...optionListPage(rows, count, page), currentPage: page.page }
}

/**
 * `bySpu` must steer the search and the row builder alike, since it decides what the ids stand
 * for. `among` holds the goods that a coupon is limited to, and is undefined when there is no such
 * limit.
 */
function search(call: Call, bySpu: boolean, among?: number[]) {
  const { db, input } = call
  const context = contextOf(call)
  const size = input.number('pageSize') ?? GOODS_PER_PAGE
  const page = paging(input.number('page'), input.flag('closePager') ? UNPAGED : size)
  const { ids, count } = findGoodsPage(db, input, { bySpu, context, paging: page, among })
  if (input.flag('isOnlyShowImageGoods')) {
    const rows = unitRows(db, ids, context).filter((row) => row.main)
    return pageOf(withImageStatus(db, rows), count, page)
  }
  return pageOf((bySpu ? itemRows : skuRows)(db, ids, context), count, page)
}

/** The SKUs on sale, each in its main unit. */
function selectGoods(call: Call) {
  const { db, input } = call
  const context = contextOf(call)
  const page = paging(input.number('page'))
  const { ids, count } = findGoodsPage(db, input, { bySpu: false, context, paging: page })
  // The ids are already cut to the page, so this filter only thins out the units of each SKU.
  const rows = unitRows(db, ids, context).filter((row) => row.main)
  return pageOf(rows, count, page)
}

function searchByBarcode(call: Call) {
  const page = paging(call.input.number('page'), CANDIDATES_PER_PAGE)
  const matches = unitsOfCode(call.db, call.input.text('barCode'))
  // Several units of one SKU may share a code. The set keeps each id at its first place, so
  // matches 5/1, 5/2 and 9/1 become 5 and 9, and the count is 2 SKUs rather than 3 units.
  const ids = [...new Set(matches.map((match) => match.goodsId))]
  const rows = skuRows(call.db, sliceOf(ids, page), contextOf(call))
  return ok({ sku: pageOf(rows, ids.length, page) })
}

function searchBySerialNo(call: Call) {
  const context = contextOf(call)
  const holders = holdersOfSerialNo(call.db, call.input.text('searchKey'), context)
  // One lookup for each holder, so goods whose number is held in two warehouses come twice, told
  // apart by `snStorehouseId`. The other figures still belong to the warehouse that was asked for.
  const optionList = holders.flatMap(({ goodsId, storehouseId }) =>
    skuRows(call.db, [goodsId], context).map(({ storageLocation, ...row }) => ({
      ...row,
      snStorehouseId: storehouseId,
    })),
  )
  return { optionList }
}

/** By ids, every unit of those SKUs; by a code, only the units that it stands for. */
function selectUnits(call: Call) {
  const { db, input } = call
  const matches = unitsOfCode(db, input.text('barCode'))
  const ids = [...input.list('ids'), ...input.list('id')].map(Number)
  const rows = unitRows(db, [...ids, ...matches.map((match) => match.goodsId)], contextOf(call))
  // A box's barcode fetches every unit of its SKU, but only the box stays, unless the SKU was also
  // asked for by id. `unitMain` narrows both ways to main units.
  const optionList = rows.filter(
    ({ goodId, unitId, main }) =>
      (main || !input.flag('unitMain')) &&
      (ids.includes(goodId) ||
        matches.some((match) => match.goodsId === goodId && match.unitId === unitId)),
  )
  // Rows beyond the size are left off without a count that would tell of them.
  return { optionList: optionList.slice(0, input.number('pageSize') ?? GOODS_PER_PAGE) }
}

/** How a document finds its goods: by search, by barcode and by serial number. */
export const pickerArea: Area = {
  schema: couponsSchema + discountsSchema + searchImagesSchema,
  resets: [{ businessRecord: ['coupons', 'activities'] }],
  endpoints: [
    ...serialNoEndpoints,
    endpoint('/admin/inner/goods/es/searchGoods.ac', (call) => search(call, false)),
    endpoint('/admin/inner/goods/es/searchGoodsForSpu.ac', (call) => search(call, true)),
    endpoint('/admin/inner/goods/goodsSelectForOrder.ac', selectGoods),
    endpoint('/admin/inner/v2/goods/optimizeSearchByBarcode.ac', searchByBarcode),
    endpoint('/admin/inner/goods/goodsSelectForOrderBySerialNo.ac', searchBySerialNo),
    endpoint('/admin/inner/goods/goodsExactSelectForOrder.ac', selectUnits),
    endpoint('/admin/inner/sale/queryClientSaleRecord.ac', (call) => findRecords(call, 'sale')),
    endpoint('/admin/inner/orders/purchase/querySupplierPurchaseRecord.ac', (call) =>
      findRecords(call, 'purchase'),
    ),
    endpoint('/admin/coupon/getSaleApplyCouponGoods.ac', (call) =>
      search(call, false, goodsOfCoupon(call.db, call.input.number('couponId'))),
    ),
  ],
}
