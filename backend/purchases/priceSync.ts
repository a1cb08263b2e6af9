import type { BoughtGoods, PriceSyncRow } from '@/features/purchases/saveTypes'
import { groupBy } from '@/foundation/core/collections/collections'
import { divide, multiply, pricePrecisionOf } from '../books/amounts'
import { maySeePurchasePrices } from '../books/catalogue/read'
import { isAmount } from '../documents/checks'
import { type Call, endpoint, requireRight } from '../frame/area'
import type { Database } from '../frame/database'
import { ok, refuse } from '../frame/replies'

/** The SKUs that share a purchase price: all of an item's, unless each has prices of its own. */
const SHARING = `
  SELECT skus.id FROM skus AS named JOIN spus ON spus.id = named.spuId JOIN skus ON skus.spuId = spus.id
  WHERE named.id = :goodId AND (skus.id = named.id OR NOT skuPriceEnable)`

const UNIT = `
  SELECT (SELECT min(id) FROM (${SHARING})) AS goodId, rate, goodsUnits.unitId,
    coalesce(units.name, '') AS unitName, coalesce(goodsUnits.factoryPrice, 0) AS factoryPrice,
    iif((SELECT count(*) FROM (${SHARING})) > 1, originalName, goods.name) AS goodName
  FROM goods JOIN goodsUnits ON goodsId = goods.id LEFT JOIN units ON units.id = goodsUnits.unitId
  WHERE goods.id = :goodId`

type Unit = Omit<PriceSyncRow, 'paidUnitIds' | `current${string}`> & { rate: number }
type Line = Unit & { price: number }

/** What a unit costs where another one has this price, rounded once. */
const byRate = (price: number, from: number, to: number, places: number) =>
  divide(multiply(price, to, 12), from, places)

/**
 * The row tells the price of the largest unit that was bought. Where the other bought units do not
 * follow from it, the goods came at several prices, which are compared by the main unit.
 */
function rowOf(db: Database, bought: Line[]): PriceSyncRow[] {
  const places = pricePrecisionOf(db)
  // An order takes the goods' price at the company's precision, or as a supplier's paper had it.
  const isNew = ({ price, factoryPrice }: Line) =>
    price !== factoryPrice && price !== multiply(factoryPrice, 1, places)
  const unitIds = new Set(bought.filter(isNew).map(({ unitId }) => unitId))
  const lines = bought.filter(({ unitId }) => unitIds.has(unitId))
  const [largest] = lines.sort((one, other) => other.rate - one.rate)
  if (!largest) return []
  const ofLargest = lines.filter(({ unitId }) => unitId === largest.unitId)
  const isOnePrice = lines.every(
    (line) =>
      ofLargest.includes(line) ||
      line.price === byRate(largest.price, largest.rate, line.rate, places),
  )
  const unit = isOnePrice ? largest : db.get<Unit>(`${UNIT} AND main`, { goodId: largest.goodId })
  if (!unit) return []
  const { goodId, goodName, unitId, unitName, factoryPrice } = unit
  const prices = isOnePrice
    ? ofLargest.map(({ price }) => price)
    : lines.map(({ price, rate }) => divide(price, rate))
  return [
    {
      goodId,
      goodName,
      unitId,
      unitName,
      factoryPrice,
      currentMinFactoryPrice: Math.min(...prices),
      currentMaxFactoryPrice: Math.max(...prices),
      paidUnitIds: isOnePrice ? [...unitIds] : [],
    },
  ]
}

function differingPrices({ db, input, user }: Call): PriceSyncRow[] {
  const sent = input.jsonList<BoughtGoods>({ goodId: 'number', unitId: 'number', price: 'number' })
  const sql = `${UNIT} AND goodsUnits.unitId = :unitId`
  // Goods that came for nothing say nothing about their price.
  const bought = sent.flatMap(({ goodId, unitId, price }) => {
    const unit = price > 0 && maySeePurchasePrices(user) && db.get<Unit>(sql, { goodId, unitId })
    return unit ? { ...unit, price } : []
  })
  return [...groupBy(bought, ({ goodId }) => goodId).values()].flatMap((lines) => rowOf(db, lines))
}

/** The goods' units, each with the rate of the one whose price is written. */
const PRICED_UNITS = `
  SELECT goodsUnits.id, goodsUnits.unitId, goodsUnits.rate, priced.rate AS pricedRate
  FROM goodsUnits JOIN goodsUnits AS priced ON priced.goodsId = goodsUnits.goodsId
  WHERE priced.unitId = :unitId AND goodsUnits.goodsId IN (${SHARING})`

function writePrices({ db, input, user }: Call) {
  requireRight(user, 'goodsManPurchasePrice')
  const places = pricePrecisionOf(db)
  const followsRates = input.flag('isUpdatePriceByRelation')
  const rows = input.jsonList<PriceSyncRow>({
    goodId: 'number',
    unitId: 'number',
    factoryPrice: 'number',
    paidUnitIds: ['number'],
  })
  for (const { goodId, unitId, factoryPrice, paidUnitIds = [unitId] } of rows) {
    if (!isAmount(factoryPrice)) refuse('价格不正确')
    const units = db.all<Record<'id' | 'unitId' | 'rate' | 'pricedRate', number>>(PRICED_UNITS, {
      goodId,
      unitId,
    })
    for (const { id, rate, pricedRate, ...unit } of units) {
      const isPaid = paidUnitIds.includes(unit.unitId)
      if (!isPaid && unit.unitId !== unitId && !followsRates) continue
      const isExact = isPaid && unit.unitId === unitId
      db.update('goodsUnits', id, {
        factoryPrice: isExact ? factoryPrice : byRate(factoryPrice, pricedRate, rate, places),
      })
    }
    // A goods editor that is open still shows the former price.
    const raise = `UPDATE skus SET optimisticLockVersion = optimisticLockVersion + 1 WHERE id IN (${SHARING})`
    db.run(raise, { goodId })
  }
  return ok()
}

/** After a purchase: which of its prices differ from the goods' records, and writing them there. */
export const priceSyncEndpoints = [
  endpoint(
    '/admin/inner/orders/purchase/getSynchronizeGoodsPurchasePricesInfo.ac',
    'goodsManEdit',
    (call) => {
      const rows = differingPrices(call)
      const isSpread = (row: PriceSyncRow) =>
        row.currentMinFactoryPrice < row.currentMaxFactoryPrice
      return ok({ rows, existSkusFactoryPrice: rows.some(isSpread) })
    },
  ),
  endpoint('/admin/inner/goods/editGoodsFactoryPriceBatch.ac', 'goodsManEdit', writePrices),
]
