/*
 * Prepares a supplier's order for the user to decide on, without changing anything. The order's
 * goods are compared one by one with the shop's catalogue, put into one of five groups and given
 * the details of the matching goods. A link from an earlier import counts first, and after it the
 * number or the barcode, depending on a setting. The import uses the same setting and barcode
 * search, so both steps judge a match alike.
 */
import type {
  ImportGoodsReply,
  ImportGroup,
  UpstreamOrderReply,
} from '@/features/purchases/importTypes'
import { add, moneyPlacesOf, multiply } from '../../books/amounts'
import { findGoodsBySn, type GoodsRow, maySeePurchasePrices } from '../../books/catalogue/read'
import { STATE } from '../../books/types'
import type { Call } from '../../frame/area'
import { type Database, IN_LIST } from '../../frame/database'
import { readSetting } from '../../frame/settings'
import { boundSupplier, readUpstreamOrder, type SoldGoods } from './upstream'

/**
 * True when goods are matched by number; with another value of the setting they are matched by
 * barcode.
 */
export const matchesByNumber = (db: Database) =>
  readSetting(db, 'scanImportRule') === 'matchGoodsSn'

/**
 * Finds the shop's units that hold one of the barcodes, with a row for each unit found. Empty
 * codes are filtered out, so units without a barcode do not match each other.
 */
export function skusWithBarCodes(db: Database, barCodes: string[]) {
  const sql = `
    SELECT goodsUnits.barCode, goodsSn, name AS goodsName
    FROM goodsUnits JOIN goods ON goods.id = goodsId WHERE goodsUnits.barCode ${IN_LIST}`
  return db.all<{ barCode: string; goodsSn: string; goodsName: string }>(
    sql,
    JSON.stringify(barCodes.filter(Boolean)),
  )
}

/**
 * A match is related when it is surely the same goods, and merely repeated when just the number or
 * barcode agrees. Goods that are off sale get groups of their own, as they must be enabled before
 * an import can use them.
 */
function groupOf(own: GoodsRow | undefined, isRelated: boolean): ImportGroup {
  if (!own) return 'addGoods'
  if (own.isOnSale) return isRelated ? 'relatedGoods' : 'repeatedGoods'
  return isRelated ? 'disabledRelatedGoods' : 'disabledUnRelatedGoods'
}

function sortGoods(
  { db, user }: Call,
  sourceCid: number,
  goods: SoldGoods,
): { group: ImportGroup; reply: ImportGoodsReply } {
  const { goodsSn, name, units } = goods
  const repeated = skusWithBarCodes(
    db,
    units.map((unit) => unit.barCode),
  )
  const linked = db.get<GoodsRow>(
    `SELECT * FROM goods WHERE id = (
      SELECT goodsId FROM upstreamGoodsLinks WHERE sourceCid = ? AND sourceGoodsSn = ?)`,
    sourceCid,
    goodsSn,
  )
  // If the units' barcodes lead to different goods, the first one found decides.
  const own =
    linked ?? findGoodsBySn(db, matchesByNumber(db) ? goodsSn : (repeated[0]?.goodsSn ?? ''))
  // The unitId here is the unit's place in the order counted from 1, not an id from the units
  // table; the import finds the user's decision for a unit by the same count. The number to relate
  // by is a goods number or a barcode, as the setting has it. Purchase prices are left out for
  // users who may not see them.
  const reply = {
    goodsSn,
    goodsName: name,
    imgUrl: goods.picture,
    goodsSkus: units.map(({ unit, rate, barCode, quantity, price, salePrice }, place) => ({
      goodsSn,
      unitId: place + 1,
      barCode,
      main: place === 0 ? 1 : 0,
      rate,
      unitName: unit,
      mainUnitName: units[0].unit,
      skuQuantity: quantity,
      skuFactoryPrice: price,
      skuSalePrice: salePrice,
      skuBarCodeRepeatSku: repeated.find((sku) => sku.barCode === barCode),
    })),
    totalSkuQuantity: add(...units.map((unit) => unit.quantity)),
    totalSkuTrueAmount: add(
      ...units.map((unit) => multiply(unit.quantity, unit.price, moneyPlacesOf(db))),
    ),
    relatedGoodsSn: own?.goodsSn,
    relatedGoodsTradePrice: own?.tradePrice,
    relatedGoodsUnitFactoryPrice: maySeePurchasePrices(user) ? own?.factoryPrice : undefined,
    relationGoodsSn: matchesByNumber(db) ? own?.goodsSn : own?.barCode,
  }
  // The same number or barcode under the same name is the same goods.
  return { group: groupOf(own, linked !== undefined || own?.name === name), reply }
}

export function readOrderInfo(call: Call): UpstreamOrderReply {
  const { db, input } = call
  const sourceCid = input.requiredNumber('sourceCid')
  const { ordersSn, otherCost, discountPrice, goods } = readUpstreamOrder(
    db,
    sourceCid,
    input.text('ordersSn'),
  )
  // Finds the purchase that an earlier import made of this order. A revoked one does not count, so
  // the order then appears as not yet imported.
  const earlier = `
    SELECT documents.ordersSn FROM upstreamOrders JOIN documents ON documents.id = purchaseId
    WHERE sourceCid = ? AND upstreamOrders.ordersSn = ? AND state != ?`
  const sorted = goods.map((one) => sortGoods(call, sourceCid, one))
  // Keeps the order's own sequence within each group.
  const listOf = (wanted: ImportGroup) =>
    sorted.flatMap(({ group, reply }) => (group === wanted ? reply : []))
  // A merchant without a bound supplier adds no members, because spreading undefined gives
  // nothing.
  return {
    supplierCid: sourceCid,
    orderSn: ordersSn,
    ...boundSupplier(db, sourceCid),
    isAnonymousClient: 0,
    otherCost,
    discountPrice,
    purchaseSn: db.value<string>(earlier, sourceCid, ordersSn, STATE.revoked),
    addGoods: listOf('addGoods'),
    repeatedGoods: listOf('repeatedGoods'),
    relatedGoods: listOf('relatedGoods'),
    disabledRelatedGoods: listOf('disabledRelatedGoods'),
    disabledUnRelatedGoods: listOf('disabledUnRelatedGoods'),
  }
}
