/*
 * Answers the stock list, the list of warnings and the sums over stock. All of them go through
 * findStock, which selects SKUs in SQL, adds up what the visible warehouses hold of each and then
 * filters by quantity. Each row keeps its entries in `held`, from which costs and totals are
 * worked out later. Sorting and paging come last, so that counts and sums cover all rows found and
 * not one page.
 */
import type { StockRow, StockSummary } from '@/features/stock/queries/types'
import { add } from '../../books/amounts'
import { readStorageLocations } from '../../books/catalogue/read'
import { idsIn } from '../../books/catalogue/search'
import { stockCostOf } from '../../books/cost'
import { seenStorehouse, stockScope } from '../../books/scope'
import { readStockByStorehouse } from '../../books/stock'
import { type Call, endpoint } from '../../frame/area'
import { paging, rowsPage, sliceOf } from '../../frame/replies'
import { pinyinOrder } from '../../frame/words'
import { countExpiringGoods } from '../../goods/stock/batchSearch'
import { goodsHoldWords, goodsWords } from '../../goods/goodsWords'

/** A condition on the view `goods`, for the values of `goodsFilters`. */
export const GOODS_PASS = `${goodsHoldWords()} AND (:blandId IS NULL OR blandId = :blandId)
  AND (:categoryIds IS NULL OR spuId IN (SELECT spuId FROM spuCategories
    WHERE categoryId IN (SELECT value FROM json_each(:categoryIds))))`

/**
 * The keys are the named parameters of GOODS_PASS, so the two have to change together. An empty
 * category text gives null, which switches that condition off.
 */
export function goodsFilters({ input }: Call, categoryField: string) {
  const categories = input.text(categoryField)
  const categoryIds = categories ? idsIn(categories) : null
  return { ...goodsWords(input), blandId: input.number('blandId'), categoryIds }
}

/** The warehouse that the request names, if it names one. */
export function namedStorehouse(call: Call): number | undefined {
  // A missing id, 0 or a negative number all mean that no warehouse is named. Any other id has to
  // go through seenStorehouse with the caller's request.
  const id = call.input.number('storehouseId')
  return id && id > 0 ? seenStorehouse(call, id) : undefined
}

export const seesCosts = ({ user }: Call) => user.can('goodsStoredPurchasePrice')

/**
 * With no warehouse named, coalesce compares storehouseId with itself, so a location of that name
 * counts in whichever warehouse it is. The order by id is what the list keeps when no sorting is
 * asked for.
 */
const GOODS = `
  SELECT id AS goodsId, goodsSn, name AS goodsName, specs, imgUrl, unit, serialnoEnable, batchEnable,
    warnNumberLow, warnNumberTop
  FROM goods WHERE ${GOODS_PASS} AND (isOnSale = 1 OR NOT :hidesStopped)
    AND (instr(lower(specs), lower(:specs)) OR skuEnable AND instr(lower(name), lower(:specs)))
    AND (:location = '' OR id IN (SELECT goodsId FROM goodsStorageLocations
      JOIN storageLocations ON storageLocations.id = locationId
      WHERE storageLocations.name = :location AND storehouseId = coalesce(:storehouseId, storehouseId)))
  ORDER BY id`

type Goods = Omit<StockRow, 'number' | 'storageLocationNames'>

/**
 * Two equal flags, both set or both unset, filter nothing. With zeroNumber alone a row needs
 * exactly 0. With existsNumber alone it needs anything but 0, so a negative quantity passes too.
 * The bounds are inclusive, and a missing one is infinite.
 */
function hasWantedStock({ input }: Call) {
  const [exists, zero] = [input.flag('existsNumber'), input.flag('zeroNumber')]
  const [min = -Infinity, max = Infinity] = [input.number('minNumber'), input.number('maxNumber')]
  return ({ number }: { number: number }) =>
    (exists === zero || (number === 0) === zero) && number >= min && number <= max
}

/** The warehouses that may count: those of the store that the request names, if it names one. */
function countedStorehouses(call: Call): number[] | undefined {
  // Undefined stands for no restriction, while an empty array lets no warehouse count. A store
  // without visible warehouses gives the empty array, so its quantities come out as 0.
  const seen = stockScope(call)
  const storeId = call.input.number('storeId')
  if (storeId === undefined) return seen
  const ofStore = call.db.all<{ id: number }>(
    'SELECT id FROM storehouses WHERE storeId = ?',
    storeId,
  )
  return ofStore.map(({ id }) => id).filter((id) => seen?.includes(id) ?? true)
}

/** The SKUs that pass the request's filters, each with what the warehouses in question hold. */
function findStock(call: Call, hidesStopped = call.input.flag('disabledStoredFilterFlag')) {
  const { db, input } = call
  const storehouseId = namedStorehouse(call)
  // A named warehouse takes precedence, and the request's storeId is then not looked at.
  const seen = storehouseId ? [storehouseId] : countedStorehouses(call)
  // Goes back to the caller along with the rows, because listStock must hide storage locations by
  // the same rule as stock.
  const isSeen = (place: { storehouseId: number }) => seen?.includes(place.storehouseId) ?? true
  const goods = db.all<Goods>(GOODS, {
    ...goodsFilters(call, 'categoryId'),
    storehouseId,
    specs: input.text('specs'),
    location: input.text('storageLocationName'),
    hidesStopped,
  })
  const ids = goods.map(({ goodsId }) => goodsId)
  const stock = readStockByStorehouse(db, ids).filter(isSeen)
  // Each SKU starts with an empty list, so one without stock stays in the result with quantity 0.
  // The slice makes a new empty array of the right element type for each.
  const heldOf = new Map(ids.map((id) => [id, stock.slice(0, 0)]))
  for (const entry of stock) heldOf.get(entry.goodsId)?.push(entry)
  const rows = goods.map((sku) => {
    const held = heldOf.get(sku.goodsId) ?? []
    const number = add(...held.map((entry) => entry.number))
    const availableNumber = add(...held.map((entry) => entry.availableNumber))
    return { ...sku, storehouseId, number, availableNumber, held }
  })
  return { rows: rows.filter(hasWantedStock(call)), isSeen }
}

type Found = ReturnType<typeof findStock>['rows'][number]

/**
 * Without the right to see costs the result is undefined and not 0, which would read as a real
 * amount.
 */
const costOf = (call: Call, held: Found['held']) =>
  seesCosts(call) ? stockCostOf(call.db, held) : undefined

/**
 * The keys are the values of `sidx` that can be sorted by. With any other value the rows stay in
 * the order of their ids.
 */
const ORDERS = new Map<string, (a: Found, b: Found) => number>([
  ['number', (a, b) => a.number - b.number],
  ['goodsName', (a, b) => pinyinOrder.compare(a.goodsName, b.goodsName)],
  ['goodsSn', (a, b) => pinyinOrder.compare(a.goodsSn, b.goodsSn)],
])

function listStock(call: Call, { rows: found, isSeen } = findStock(call)) {
  const { db, input } = call
  const order = ORDERS.get(input.text('sidx'))
  // Descending order swaps the arguments instead of reversing the result. As the sort is stable,
  // rows that compare equal stay in order of id both ways.
  if (order) found.sort(input.text('sord') === 'desc' ? (a, b) => order(b, a) : order)
  const page = paging(input.number('page'))
  // Locations and costs are read after this cut, so that work is done for the shown rows alone.
  const shown = sliceOf(found, page)
  const ids = shown.map(({ goodsId }) => goodsId)
  const locationsOf = readStorageLocations(db, ids)
  const toRow = ({ held, ...row }: Found): StockRow => ({
    ...row,
    totalCost: costOf(call, held),
    storageLocationNames: locationsOf(row.goodsId)
      .filter(isSeen)
      .flatMap((place) => place.storageLocationNames),
  })
  return rowsPage(shown.map(toRow), found.length, page)
}

/**
 * The limits themselves are still fine: with a lower limit of 200, 199 is low and 200 is not. A
 * limit that is null never triggers.
 */
const isBeyondLimits = ({ number, warnNumberLow, warnNumberTop }: Found) =>
  number < (warnNumberLow ?? -Infinity) || number > (warnNumberTop ?? Infinity)

/** Nobody reorders goods that are stopped. */
function listWarnings(call: Call) {
  // The rows are narrowed before listStock pages them, so the reported count is that of the
  // warnings.
  const { rows, isSeen } = findStock(call, true)
  return listStock(call, { rows: rows.filter(isBeyondLimits), isSeen })
}

/**
 * Uses the same filters as the list, but no paging. `storehouseInfoDetail` names each warehouse
 * once, and just those with a stock entry among the rows found.
 */
function sumStock(call: Call): StockSummary {
  const held = findStock(call).rows.flatMap((row) => row.held)
  const storehouseIds = new Set(held.map((entry) => entry.storehouseId))
  return {
    totalQuantity: held.reduce((sum, entry) => add(sum, entry.number), 0),
    totalPurchaseAmount: costOf(call, held),
    storehouseInfoDetail: [...storehouseIds].map((storehouseId) => ({ storehouseId })),
  }
}

/** All that there is, with the goods that are low, piled up or about to expire. */
export function stockTotals(call: Call) {
  // Follows the request's own flag on stopped goods. The count of warnings needs a second search,
  // since it leaves stopped goods out whatever the request says.
  const { rows } = findStock(call)
  const held = rows.flatMap((row) => row.held)
  return {
    totalQuantity: add(...held.map((entry) => entry.number)),
    totalPurchaseAmount: costOf(call, held),
    // Sold-out goods are behind a switch of the warnings' list.
    storeWarnCount: findStock(call, true).rows.filter((row) => row.number && isBeyondLimits(row))
      .length,
    expiredWarnGoodsNum: countExpiringGoods(call),
  }
}

const RIGHT = 'goodsStoredView'

export const stockListEndpoints = [
  endpoint('/admin/inner/storehouse/goodsStoredListJSON.ac', RIGHT, (call) => listStock(call)),
  endpoint('/admin/inner/storehouse/goodsStoredWarnListJSON.ac', RIGHT, listWarnings),
  endpoint('/admin/inner/storehouse/getGoodsStoredSumData.ac', RIGHT, sumStock),
]
