/*
 * Reports what one client has bought, by goods, by document line and by order. The three queries
 * share the joins and filters of `LINES`, whose named parameters `conditionOf` fills from the
 * request. `report` turns a query into a handler that runs it and cuts the asked page out of the
 * rows. Returns come out below 0, so adding up a column gives sales less returns.
 */
import { REPORT_ORDER_TYPE, type BoughtReply } from '@/features/clients/buyingTypes'
import { STATE } from '../books/types'
import { readTime } from '../frame/days'
import { endpoint, type Call } from '../frame/area'
import type { Input } from '../frame/input'
import { paging, rowsPage, sliceOf } from '../frame/replies'
import { idsIn } from '../books/catalogue/search'

/** What leaves the shop is bought, what comes back counts against it. */
const BOUGHT = '-line.direction'

/**
 * A filter that is null lets every row pass, and an empty search text does too, since `instr`
 * finds it at position 1. The order type passes when it is the number for all or the one of the
 * row's kind; another number, such as 0, finds nothing. `endTime` itself is excluded. Payments and
 * categories are tested in subqueries, because joining them would repeat a line that has several.
 */
const LINES = `
  FROM documents
  JOIN documentLines AS line ON line.documentId = documents.id
  JOIN goods ON goods.id = line.goodsId
  LEFT JOIN units ON units.id = line.unitId
  LEFT JOIN staff AS saler ON saler.id = salerId
  WHERE clientId = :clientId AND state = :orderStatus AND +kind IN ('sale', 'saleReturn')
    AND :orderType IN (${REPORT_ORDER_TYPE.all},
      iif(kind = 'sale', ${REPORT_ORDER_TYPE.sale}, ${REPORT_ORDER_TYPE.saleReturn}))
    AND (:beginTime IS NULL OR businessTime >= :beginTime)
    AND (:endTime IS NULL OR businessTime < :endTime)
    AND (:storeId IS NULL OR storeId = :storeId)
    AND (:storehouseId IS NULL OR storehouseId = :storehouseId)
    AND (:salerId IS NULL OR salerId = :salerId)
    AND (:handlerId IS NULL OR handlerId = :handlerId)
    AND (:blandId IS NULL OR blandId = :blandId)
    AND (:accountId IS NULL OR documents.id IN (
      SELECT documentId FROM documentPayments WHERE accountId = :accountId))
    AND (:categoryIds IS NULL OR spuId IN (
      SELECT spuId FROM spuCategories WHERE categoryId IN (SELECT value FROM json_each(:categoryIds))))
    AND instr(ordersSn, upper(:ordersSn))
    AND (instr(lower(goods.name || ' ' || goodsSn || ' ' || ordersSn), lower(:searchKey))
      OR line.goodsId IN (SELECT goodsId FROM goodsUnits WHERE barCode = :searchKey))`

const GOODS = 'line.goodsId, goodsSn, goods.name AS goodsName, imgUrl'

/**
 * Quantities are in main units here, so lines entered in different units can be added. Rounding to
 * 6 places removes the noise of floating-point sums.
 */
const BY_GOODS = `
  SELECT ${GOODS}, goods.unit AS unitName, round(total(${BOUGHT} * line.quantity), 6) AS quantity,
    round(total(${BOUGHT} * trueAmount), 6) AS trueAmount
  ${LINES} GROUP BY line.goodsId ORDER BY trueAmount DESC, line.goodsId`

/**
 * Here the quantity is in the line's own unit, the one `unitName` names.
 */
const BY_LINE = `
  SELECT ${GOODS}, ordersSn, businessTime, coalesce(units.name, '') AS unitName, truePrice,
    ${BOUGHT} * unitQuantity AS quantity, ${BOUGHT} * trueAmount AS trueAmount
  ${LINES} ORDER BY businessTime DESC, documents.id DESC, line.showOrder`

/**
 * The filters only choose which orders appear: amount and quantity are of the whole order. One
 * with 3 tissues at 10.1 and a candle at 7 shows 37.3 even when the search was for the candle.
 */
const BY_ORDER = `
  SELECT ordersSn, businessTime, coalesce(saler.name, '') AS salerName,
    iif(kind = 'sale', 1, -1) * trueTotalAmount AS trueTotalAmount,
    (SELECT round(total(${BOUGHT} * unitQuantity), 6) FROM documentLines AS line
      WHERE documentId = documents.id) AS quantity
  ${LINES} GROUP BY documents.id ORDER BY businessTime DESC, documents.id DESC`

/**
 * The defaults replace only a missing value, so an order type of 0 stays 0 and does not turn into
 * all.
 */
const conditionOf = (input: Input) => ({
  clientId: input.requiredNumber('clientId'),
  orderStatus: input.number('orderStatus') ?? STATE.booked,
  orderType: input.number('orderType') ?? REPORT_ORDER_TYPE.all,
  beginTime: readTime(input, 'beginTime'),
  endTime: readTime(input, 'endTime'),
  storeId: input.number('storehouseStoreId'),
  storehouseId: input.number('storeHouseId'),
  salerId: input.number('salerId'),
  handlerId: input.number('handlerId'),
  blandId: input.number('blandId'),
  accountId: input.number('accountId'),
  categoryIds: input.text('categoryId') ? idsIn(input.text('categoryId')) : undefined,
  ordersSn: input.text('ordersSn'),
  searchKey: input.text('searchKey'),
})

function report(sql: string) {
  return ({ db, input }: Call) => {
    // The whole result is read before it is sliced, so `records` counts the matches of all pages.
    const rows = db.all<BoughtReply>(sql, conditionOf(input))
    const asked = paging(input.number('page'))
    return { ...rowsPage(sliceOf(rows, asked), rows.length, asked), records: rows.length }
  }
}

/** The sale reports, for one client. */
export const buyingEndpoints = [
  endpoint('/admin/inner/report/sale/saleGroupByGoodListJSON.ac', 'clientView', report(BY_GOODS)),
  endpoint('/admin/inner/report/sale/saleDetailListJSON.ac', 'clientView', report(BY_LINE)),
  endpoint('/admin/inner/report/sale/saleGroupByOrderListJSON.ac', 'clientView', report(BY_ORDER)),
]
