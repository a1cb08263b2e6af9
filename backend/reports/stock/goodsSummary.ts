/*
 * Lists SKUs with what was bought and sold in the period beside what is in stock now. The
 * request's filters limit the booked lines that OWN adds up, while withStock looks the stock up
 * separately for each row, so the period has no bearing on it. The units are added last, for the
 * rows of the page alone.
 */
import { readUnits } from '../../books/catalogue/read'
import { GOODS, type Group, type LineQuery } from '../../books/lineReport'
import { stockWithin } from '../../books/scope'
import { type Call, endpoint } from '../../frame/area'
import { readTime } from '../../frame/days'
import { listLines } from '../lists/listLines'
import { askedLines } from './asked'

/**
 * Covers purchases and their returns. The figures below treat all else as sales, which holds
 * because summary asks for four kinds only. Sales leave the stock with direction -1 and are
 * negated: 5 sold and 2 returned show as 3.
 */
const isPurchase = "kind LIKE 'purchase%'"

/** Net of returns. What came in of a deferred purchase is what has passed the warehouse's door. */
const OWN = {
  purchaseNumber: `total(iif(${isPurchase}, line.direction * line.quantity, 0))`,
  saleNumber: `total(iif(${isPurchase}, 0, -line.direction * line.quantity))`,
  purchaseActualInNumber: `total(iif(${isPurchase}, line.direction * iif(isDeferred,
    (SELECT outNumber + inNumber FROM orderLines WHERE orderLines.id = line.id), line.quantity), 0))`,
}

/** What is there now, in the warehouses that are asked for and that she may see. */
function withStock({ input, user }: Call): Group {
  const storehouseId = input.number('storeHouseId')
  const storeId = input.number('storeId')
  // The user's scope is always the first condition, and a warehouse or shop asked for can only
  // narrow it. These limits are needed here again, because the stock is read apart from the lines
  // that the query filters.
  const places = [
    stockWithin(user.scope.stock),
    ...(storehouseId === undefined ? [] : [`storehouseId = ${storehouseId}`]),
    ...(storeId === undefined
      ? []
      : [`storehouseId IN (SELECT id FROM storehouses WHERE storeId = ${storeId})`]),
  ].join(' AND ')
  // Adds up the stock of the row's SKU over the permitted places; goods without a stock row there
  // get 0.
  const held = (figure: string) => `(SELECT round(total(stock.${figure}), 6) + 0 FROM stock
    WHERE stock.goodsId = groupId AND ${places})`
  return {
    by: 'skus.id',
    join: 'JOIN goods ON goods.id = groupId',
    names: {
      ...GOODS,
      specs: 'specs',
      currentStoreNumber: held('number'),
      availableNumber: held('availableNumber'),
    },
  }
}

function summary(call: Call) {
  const { input, user } = call
  // Goods without any booking in the period are listed too, because of withUnmoved, and show their
  // stock beside zeros.
  const query: LineQuery = {
    kinds: ['purchase', 'purchaseReturn', 'sale', 'saleReturn'],
    counts: 'in',
    user,
    own: OWN,
    withUnmoved: true,
    filters: {
      ...askedLines(call),
      isOnSale: input.number('isOnSale'),
      fromSupplier: input.number('supplierId'),
      updatedFrom: readTime(input, 'updateTimeBegin'),
      updatedUntil: readTime(input, 'updateTimeEnd'),
    },
  }
  const page = listLines(call, query, withStock(call), [])
  // Reads the units of the whole page in one go, rather than once per row.
  const unitsOf = readUnits(
    call.db,
    page.rows.map(({ goodsId }) => Number(goodsId)),
  )
  const rows = page.rows.map((row) => ({
    ...row,
    unitInfoList: unitsOf(Number(row.goodsId)).map(({ unitName, rate }) => ({ unitName, rate })),
  }))
  return { ...page, rows }
}

export const goodsSummaryEndpoints = [
  endpoint('/admin/inner/report/goodsSummary/goodsSummaryListJSON.ac', 'goodsStoredView', summary),
]
