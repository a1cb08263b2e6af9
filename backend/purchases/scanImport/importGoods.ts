/*
 * Turns a supplier's sale order into a purchase draft of this shop. For each goods the user has
 * chosen, it creates, enables or looks up the shop's own goods, records the link to the supplier's
 * goods, and converts the sold units into purchase lines. The lines are then totalled and booked
 * as one document, whose id is noted on the upstream order. Quantities and charged prices come
 * from the stored order, while the request decides which goods to take and how to match them.
 * Anything unacceptable ends the import through refuse, which does not return.
 */
import {
  BARCODE_RULE,
  type GoodsToImport,
  type ImportRequest,
} from '@/features/purchases/importTypes'
import { ScanImportGoodsStatus } from '@/foundation/core/constants/scanImport'
import {
  add,
  checkAmount,
  divide,
  moneyPlacesOf,
  multiply,
  pricePrecisionOf,
} from '../../books/amounts'
import { libraryPictureOf } from '../../books/catalogue/drawings'
import { findGoodsBySn, raiseLockVersions, readUnits } from '../../books/catalogue/read'
import { bookDocument } from '../../books/documents'
import { DIRECTION, type NewLine, STATE } from '../../books/types'
import { readSupplier, type SupplierRow } from '../../books/suppliers'
import { type Call, requireRight } from '../../frame/area'
import type { Database } from '../../frame/database'
import { refuse } from '../../frame/replies'
import type { Shape } from '../../frame/shapes'
import { agreedPrice } from '../../lines/agreedPrice'
import { supplierPriceRows } from '../supplierPrices'
import { matchesByNumber, skusWithBarCodes } from './readOrder'
import { boundSupplier, readUpstreamOrder, type SoldGoods } from './upstream'

const SHAPE: Shape<ImportRequest> = {
  sourceCid: 'number',
  ordersSn: 'text',
  bindSupplierId: 'number',
  storehouseId: 'number',
  purchaseOtherCost: 'number',
  purchaseOtherAccountItem: 'number',
  purchaseDiscountPrice: 'number',
  purchaseTrueTotalAmount: 'number',
  importGoods: [
    {
      goodsSn: 'text',
      importType: 'number',
      relationGoodsSn: 'text',
      skus: [
        {
          unitId: 'number',
          barCode: 'text',
          updateSkuFactoryPrice: 'number',
          updateSkuSalePrice: 'number',
        },
      ],
    },
  ],
}

/** The id of a unit, brand or category of that name, which is made where there is none. */
const idByName = (db: Database, table: 'units' | 'brands' | 'categories', name: string) =>
  db.value<number>(`SELECT id FROM ${table} WHERE name = ?`, name) ?? db.insert(table, { name })

/** What the user has decided for the sold unit at this place. */
const skuAt = (asked: GoodsToImport, place: number) =>
  asked.skus?.find((sku) => sku.unitId === place + 1)

/**
 * A missing price stays undefined, which later means that the stored price is kept. A price given
 * is checked against the upper limit and the shop's number of price places.
 */
function checkedPrice(db: Database, price: number | undefined) {
  if (price == null) return undefined
  if (price < 0) refuse('价格不能小于0')
  return checkAmount(db, Number(price), 9_999_999_999, pricePrecisionOf(db))
}

/**
 * Where goods are matched by number, a taken number is refused, as a changed one would no longer
 * match. Otherwise _1 is appended until the number is free: A1 becomes A1_1, and then A1_1_1.
 */
function freeNumber(db: Database, wanted: string): string {
  if (!findGoodsBySn(db, wanted || refuse('货号不能为空'))) return wanted
  return matchesByNumber(db) ? refuse(`货号 ${wanted} 已存在`) : freeNumber(db, `${wanted}_1`)
}

/**
 * Gives the barcode to store on a new unit, or undefined for none. An empty code has no holders
 * and is stored as none. A code in use is dropped from the new goods, unless the request's rule is
 * to clear it from the goods that hold it now.
 */
function freeBarCode(db: Database, request: ImportRequest, barCode = ''): string | undefined {
  const holders = skusWithBarCodes(db, [barCode])
  if (holders.length === 0) return barCode || undefined
  if (request.barcodeProcessingRule !== BARCODE_RULE.clearCompanyGoods) return undefined
  // The holders lose their barcode below, so their lock versions go up as with the other changes
  // to existing goods here.
  raiseLockVersions(
    db,
    holders.flatMap(({ goodsSn }) => findGoodsBySn(db, goodsSn)?.id ?? []),
  )
  db.run('UPDATE goodsUnits SET barCode = NULL WHERE barCode = ?', barCode)
  return barCode
}

/**
 * Inserts the spu first, then its sku and units, as each needs the id of the one before. Details
 * such as brand or shelf life are copied just where the request asks for them; a false condition
 * spreads nothing into the row.
 */
function createGoods(db: Database, request: ImportRequest, sold: SoldGoods, asked: GoodsToImport) {
  const createTime = Date.now()
  const spuId = db.insert('spus', {
    name: sold.name,
    createTime,
    updateTime: createTime,
    ...(request.isSyncBland && sold.brand && { blandId: idByName(db, 'brands', sold.brand) }),
    ...(request.isSyncSpecs && { specs: sold.specs ?? '' }),
    ...(request.isSyncShelfLife && { shelfLife: sold.shelfLife }),
    ...(request.isSyncOriginAddress && { originAddress: sold.originAddress ?? '' }),
    ...(request.isSyncSuitableAge && { startingAge: sold.ages?.[0], endAge: sold.ages?.[1] }),
  })
  const goodsId = db.insert('skus', { spuId, goodsSn: freeNumber(db, asked.relationGoodsSn) })
  // The first unit becomes the main one, and the others are converted to it: a box with rate 12
  // gets the bottle as unitTo and 12 as switchRate. Barcodes are those the user sent, found by
  // position, and not those of the order.
  sold.units.forEach(({ unit, rate, price, salePrice }, position) => {
    db.insert('goodsUnits', {
      goodsId,
      unitId: idByName(db, 'units', unit),
      main: position === 0,
      position,
      rate,
      ...(position > 0 && { unitTo: idByName(db, 'units', sold.units[0].unit), switchRate: rate }),
      barCode: freeBarCode(db, request, skuAt(asked, position)?.barCode),
      salePrice,
      factoryPrice: price,
    })
  })
  if (request.isSyncCategory && sold.category) {
    db.insert('spuCategories', { spuId, categoryId: idByName(db, 'categories', sold.category) })
  }
  if (request.isSyncImg && sold.picture) {
    const { id: imgId, url } = libraryPictureOf(db, sold.picture)
    db.insert('goodsMedia', { spuId, goodsId, imgId, url, cover: 1 })
  }
  return goodsId
}

/**
 * Finds or makes the shop's goods for one sold goods. Creating and enabling change the catalogue,
 * so they need the right to edit goods on top of the right to save purchases; plain linking does
 * not.
 */
function goodsIdFor(
  { db, user }: Call,
  request: ImportRequest,
  sold: SoldGoods,
  asked: GoodsToImport,
) {
  const { add: create, enable } = ScanImportGoodsStatus
  if (asked.importType === create.val || asked.importType === enable.val)
    requireRight(user, 'goodsManEdit')
  if (asked.importType === create.val) return createGoods(db, request, sold, asked)
  const own = findGoodsBySn(db, asked.relationGoodsSn) ?? refuse(`“${sold.name}”关联的商品不存在`)
  // Goods already on sale are taken as they are, even when the request says to enable them.
  if (own.isOnSale) return own.id
  if (asked.importType !== enable.val) refuse(`“${own.name}”已停用`)
  db.update('skus', own.id, { isOnSale: 1 })
  raiseLockVersions(db, [own.id])
  return own.id
}

/** What the order charges, as a line with the discount that its supplier gives. */
function chargedPrice(
  db: Database,
  supplier: SupplierRow,
  { goodsId, unitId = 0 }: { goodsId: number; unitId?: number },
  truePrice: number,
) {
  // Goods without a unit are looked up under unit id 0.
  const prices = supplierPriceRows(db, supplier.id, [goodsId]).find((row) => row.unitId === unitId)
  const usualPrices = [prices?.supplierPrice, prices?.thisFactoryPrice]
  // The charged price is fixed and the price before discount is derived from it: 4.00 with a
  // discount of 95 gives 4.21. The supplier's known prices go along as the usual ones.
  return agreedPrice(db, truePrice, { discount: supplier.discount, usualPrices })
}

/** A sold unit comes in as the company's unit of the same rate, or else in its main unit. */
function takeUnits(
  { db, user }: Call,
  supplier: SupplierRow,
  goodsId: number,
  sold: SoldGoods,
  asked: GoodsToImport,
) {
  const units = readUnits(db, [goodsId])(goodsId)
  // Without a unit of the same rate, 5 boxes of 24 at 24.00 become 5 × 24 = 120 main units at 24 /
  // 24 = 1.00.
  return sold.units.flatMap(({ rate, quantity, price: soldPrice }, place): NewLine[] => {
    const same = units.find((unit) => unit.rate === rate)
    const salePrice = checkedPrice(db, skuAt(asked, place)?.updateSkuSalePrice)
    const factoryPrice = checkedPrice(db, skuAt(asked, place)?.updateSkuFactoryPrice)
    // New prices are written when at least one is given and the unit has a counterpart. The
    // coalesce in the statement keeps the price that was left out.
    if (same && (salePrice ?? factoryPrice) !== undefined) {
      requireRight(user, 'goodsManEdit')
      const sql = `UPDATE goodsUnits
        SET salePrice = coalesce(?, salePrice), factoryPrice = coalesce(?, factoryPrice) WHERE id = ?`
      db.run(sql, salePrice, factoryPrice, same.id)
      raiseLockVersions(db, [goodsId])
    }
    // Comes after the price update, so a unit that was not sold can still have its prices changed
    // but yields no line.
    if (quantity === 0) return []
    // The price is rounded here and the amount below is worked out from the rounded price, so the
    // line agrees with itself.
    const truePrice = same ? soldPrice : divide(soldPrice, rate, pricePrecisionOf(db))
    const unitQuantity = same ? quantity : multiply(quantity, rate)
    const unitId = (same ?? units[0])?.unitId
    return [
      {
        goodsId,
        unitId,
        rate: same?.rate ?? 1,
        unitQuantity,
        direction: DIRECTION.in,
        ...chargedPrice(db, supplier, { goodsId, unitId }, truePrice),
        trueAmount: multiply(unitQuantity, truePrice, moneyPlacesOf(db)),
      },
    ]
  })
}

/** Makes or links the goods, and saves the order as a purchase draft. */
export function importGoodsByScanCode(call: Call) {
  const { db, input, user } = call
  requireRight(user, 'purchaseOrderSaveDraft')
  const request = input.jsonWith<ImportRequest>(SHAPE, 'sourceCid', 'ordersSn', 'importGoods')
  const { sourceCid, ordersSn, bindSupplierId: supplierId, storehouseId } = request
  const order = readUpstreamOrder(db, sourceCid, ordersSn)
  const supplier = readSupplier(db, supplierId)
  if (supplier.status !== 1) refuse('供应商不存在或已停用')
  if (!db.get('SELECT 1 FROM storehouses WHERE id = ? AND status = 1', storehouseId))
    refuse('请选择仓库')
  if (request.importGoods.length === 0) refuse('当前无商品导入')
  // A merchant already bound, be it by an earlier import or an account link, keeps that supplier,
  // even if this purchase is booked on another one.
  if (request.isBindSupplier === 1 && !boundSupplier(db, sourceCid)) {
    db.insert('upstreamSuppliers', { sourceCid, supplierId })
  }

  const lines = request.importGoods.flatMap((asked) => {
    const sold =
      order.goods.find(({ goodsSn }) => goodsSn === asked.goodsSn) ?? refuse('单据中没有该商品')
    const goodsId = goodsIdFor(call, request, sold, asked)
    // Goods of the shop are linked to one source company at a time, so links from other companies
    // go first.
    db.run(
      'DELETE FROM upstreamGoodsLinks WHERE goodsId = ? AND sourceCid != ?',
      goodsId,
      sourceCid,
    )
    // The key is the source company with its goods number, so importing the same goods again moves
    // the link instead of adding a second.
    db.run(
      'INSERT OR REPLACE INTO upstreamGoodsLinks VALUES (?, ?, ?)',
      sourceCid,
      sold.goodsSn,
      goodsId,
    )
    return takeUnits(call, supplier, goodsId, sold, asked)
  })

  // Covers the imported goods alone; what the user left out of the order is not charged.
  const total = add(...lines.map((line) => line.trueAmount ?? 0))
  const { otherCost } = order
  // The discount is for the whole order, so it is capped at what the imported part costs. Chips
  // alone come to 80 with a discount of 1, giving a needAmount of -79; goods for 0.50 would be
  // reduced to 0 and not below.
  const wipeZero = Math.min(order.discountPrice, add(total, otherCost))
  const id = bookDocument(
    db,
    {
      kind: 'purchase',
      state: STATE.draft,
      supplierId,
      storehouseId,
      lines,
      totalAmount: total,
      trueTotalAmount: total,
      otherCost,
      wipeZero,
      needAmount: -add(total, otherCost, -wipeZero),
      remark: `扫码导入 ${ordersSn}`,
    },
    user,
  )
  // Lets the next scan of this order show that it has been imported. A repeated import overwrites
  // the id with that of the newest purchase.
  const sql = 'UPDATE upstreamOrders SET purchaseId = ? WHERE sourceCid = ? AND ordersSn = ?'
  db.run(sql, id, sourceCid, ordersSn)
  return {
    importGoodsCount: request.importGoods.length,
    purchaseSn: db.value<string>('SELECT ordersSn FROM documents WHERE id = ?', id),
  }
}
