import type { BoughtGoods, PriceSyncRow } from '@/features/purchases/saveTypes'
import { groupBy } from '@/foundation/core/collections/collections'
import { divide, multiply, pricePrecisionOf } from '../books/amounts'
import { maySeePurchasePrices } from '../books/catalogue/read'
import { isAmount } from '../documents/checks'
import { type Call, endpoint, requireRight } from '../frame/area'
import { ok, refuse } from '../frame/replies'

/** The SKUs that share a purchase price: all of an item's, unless each has prices of its own. */
const SHARING = `
  SELECT skus.id FROM skus AS named JOIN spus ON spus.id = named.spuId JOIN skus ON skus.spuId = spus.id
  WHERE named.id = :goodId AND (skus.id = named.id OR NOT skuPriceEnable)`

const UNIT = `
  SELECT (SELECT min(id) FROM (${SHARING})) AS goodId, rate, goods.unit AS mainUnitName,
    iif((SELECT count(*) FROM (${SHARING})) > 1, originalName, name) AS goodName,
    coalesce(goodsUnits.factoryPrice, 0) AS unitPrice,
    (SELECT coalesce(factoryPrice, 0) FROM goodsUnits WHERE goodsId = goods.id AND main) AS factoryPrice
  FROM goods JOIN goodsUnits ON goodsId = goods.id WHERE goods.id = :goodId AND goodsUnits.unitId = :unitId`

type Unit = Omit<PriceSyncRow, `current${string}`> & { rate: number; unitPrice: number }

function differingPrices({ db, input, user }: Call): PriceSyncRow[] {
  const places = pricePrecisionOf(db)
  const sent = input.jsonList<BoughtGoods>({ goodId: 'number', unitId: 'number', price: 'number' })
  // Goods that came for nothing say nothing about their price.
  const bought = sent.flatMap(({ goodId, unitId, price }) => {
    const unit = price > 0 && maySeePurchasePrices(user) && db.get<Unit>(UNIT, { goodId, unitId })
    return unit ? { ...unit, price } : []
  })
  return [...groupBy(bought, (line) => line.goodId).values()].flatMap((lines) => {
    // An order takes the goods' price at the company's precision, or as a supplier's paper had it.
    const differing = lines.find(
      ({ price, unitPrice }) => price !== unitPrice && price !== multiply(unitPrice, 1, places),
    )
    if (!differing) return []
    const { goodId, goodName, mainUnitName, factoryPrice } = differing
    const prices = lines.map(({ price, rate }) => divide(price, rate, places))
    if (prices.every((price) => price === factoryPrice)) return []
    return {
      ...{ goodId, goodName, mainUnitName, factoryPrice },
      currentMinFactoryPrice: Math.min(...prices),
      currentMaxFactoryPrice: Math.max(...prices),
    }
  })
}

function writePrices({ db, input, user }: Call) {
  requireRight(user, 'goodsManPurchasePrice')
  const places = pricePrecisionOf(db)
  const followsRates = input.flag('isUpdatePriceByRelation')
  const rows = input.jsonList<PriceSyncRow>({ goodId: 'number', factoryPrice: 'number' })
  for (const { goodId, factoryPrice } of rows) {
    if (!isAmount(factoryPrice)) refuse('价格不正确')
    const sql = `SELECT id, rate, main FROM goodsUnits WHERE goodsId IN (${SHARING})`
    for (const unit of db.all<Record<'id' | 'rate' | 'main', number>>(sql, { goodId })) {
      if (!unit.main && !followsRates) continue
      db.update('goodsUnits', unit.id, { factoryPrice: multiply(factoryPrice, unit.rate, places) })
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
