/*
 * Reads quotations for the list and for a single view. Both take the header columns from one query
 * and work out the totals from the stored lines, as no total is kept in the tables. The single
 * view also turns each stored line into what the app gets, with the attributes of its goods and,
 * if asked for, its stock.
 */
import type { ListedQuotation, Quotation, QuotationLine } from '@/features/sales/quotations/types'
import type { Sent } from '@/foundation/core/http/sent'
import { add, divide, multiply, pricePrecisionOf } from '../../books/amounts'
import { seenStorehouse } from '../../books/scope'
import { readStock } from '../../books/stock'
import type { Call } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok, paging, refuse, rowsPage } from '../../frame/replies'

/**
 * A line as the query gives it. The two extra fields are for use here: readQuotation takes them
 * out before it sends the line.
 */
interface StoredLine extends QuotationLine {
  rate: number
  attributes: string
}

type StoredQuotation = Omit<Quotation, 'responsePriceOrderDts' | 'quantityTotal' | 'priceTotal'>

const HEADERS = `
  SELECT id, priceOrderSn, clientId, clientName, remark, currencySymbol, templateId, createTime,
    optimisticLockVersion FROM priceOrders`

/**
 * The left joins keep a line whose unit is 0 or is no longer one of its goods' units: the unit's
 * name is then empty and the rate 1. The inner query sorts the spec values by property before they
 * are joined with '/'. Ordering by line id keeps the order in which the lines were saved.
 */
const LINES = `
  SELECT priceOrderLines.id, goods.goodsSn, goods.id AS goodsId, goods.spuId,
    goods.originalName AS name,
    coalesce((SELECT group_concat(name, '/') FROM (
      SELECT specValues.name FROM skuSpecValues JOIN specValues ON specValues.id = propertyValueId
      WHERE goodsId = goods.id ORDER BY skuSpecValues.propertyId)), '') AS spuPropertyValue,
    quantity, price, priceOrderLines.unitId, coalesce(units.name, '') AS unit,
    goods.imgUrl, goods.imgUrl AS spuImgUrl, coalesce(rate, 1) AS rate,
    (SELECT attributes FROM spus WHERE id = goods.spuId) AS attributes
  FROM priceOrderLines JOIN goods ON goods.id = priceOrderLines.goodsId
  LEFT JOIN units ON units.id = priceOrderLines.unitId
  LEFT JOIN goodsUnits
    ON goodsUnits.goodsId = goods.id AND goodsUnits.unitId = priceOrderLines.unitId
  WHERE priceOrderId = ? ORDER BY priceOrderLines.id`

/**
 * Each line's amount is rounded to the shop's price places before adding, so the total agrees with
 * the amounts of the lines. At 2 places, three lines of 1 × 0.333 come to 0.99, not 1.00.
 */
function totalsOf(db: Database, lines: Pick<QuotationLine, 'quantity' | 'price'>[]) {
  const places = pricePrecisionOf(db)
  return {
    quantityTotal: add(...lines.map(({ quantity }) => quantity)),
    priceTotal: add(...lines.map(({ quantity, price }) => multiply(quantity, price, places))),
  }
}

const linesOf = (db: Database, id: number) => db.all<StoredLine>(LINES, id)

export function listQuotations({ db, input }: Call) {
  const page = paging(input.number('pageNo'))
  const searchKey = `%${input.text('searchKey')}%`
  // The page and the count share this condition, so that the number of records fits the pages. An
  // empty search becomes '%%', which matches every quotation because none of the three columns can
  // be null.
  const found =
    'priceOrderSn LIKE :searchKey OR clientName LIKE :searchKey OR remark LIKE :searchKey'
  const sql = `${HEADERS} WHERE ${found} ORDER BY id DESC LIMIT :size OFFSET :offset`
  const { size, offset } = page
  const rows = db
    .all<StoredQuotation>(sql, { searchKey, size, offset })
    .map((row): Sent<ListedQuotation> => {
      const { id, priceOrderSn, clientId, clientName, remark, createTime } = row
      // This reads the lines once for each row of the page, so its cost grows with the page size
      // and not with the number of quotations.
      const { priceTotal } = totalsOf(db, linesOf(db, id))
      return { id, priceOrderSn, clientId, clientName, remark, createTime, priceTotal }
    })
  const records =
    db.value<number>(`SELECT count(*) FROM priceOrders WHERE ${found}`, { searchKey }) ?? 0
  return { ...ok(), ...rowsPage(rows, records, page), records }
}

/** The stock of each line in its own unit, in one warehouse or in all. */
function stockReader(call: Call, lines: StoredLine[]) {
  const { db, input, user } = call
  // Without the flag no stock is read, and the empty object adds no fields to a line, not even
  // undefined ones.
  if (!input.flag('showGoodsStoreFlag')) return () => ({})
  const asked = input.number('storehouseId')
  const storehouseId = asked === undefined ? undefined : seenStorehouse(call, asked)
  const goodsIds = lines.map(({ goodsId }) => goodsId)
  const stockOf = readStock(db, goodsIds, storehouseId, user.scope.stock)
  return ({ goodsId, rate }: StoredLine) => {
    const { number, availableNumber } = stockOf(goodsId)
    // Stock is counted in the main unit. With a rate of 24, a stock of 60 is 2.5 of the line's
    // unit.
    const inUnit = (main: number) => divide(main, rate, 2)
    return { currentNumber: inUnit(number), availableNumber: inUnit(availableNumber) }
  }
}

export function readQuotation(call: Call) {
  const { db, input } = call
  const id = input.requiredNumber('id')
  const header = db.get<StoredQuotation>(`${HEADERS} WHERE id = ?`, id) ?? refuse('报价单不存在')
  const lines = linesOf(db, id)
  const stockOf = stockReader(call, lines)
  return ok({
    ...header,
    ...totalsOf(db, lines),
    responsePriceOrderDts: lines.map((line) => {
      // The attributes are spread first, so that a field of the line wins over an attribute of the
      // same name. A stored unit of 0 goes out as an empty string, the form in which saving
      // accepts it.
      const { rate, attributes, unitId, ...sent } = line
      return { ...JSON.parse(attributes), ...sent, unitId: unitId || '', ...stockOf(line) }
    }),
  })
}
