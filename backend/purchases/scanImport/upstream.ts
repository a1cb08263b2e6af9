/*
 * Stores the sale orders of other companies and says which of the shop's goods and suppliers they
 * correspond to. An order is kept whole as JSON under the company's id and the order number, and
 * is reached from a QR code through a short link. The seed adds one sample order along with two
 * goods links, so that a fresh shop has something to scan.
 */
import { drawingUrl } from '../../books/catalogue/drawings'
import { toEan13 } from '../../books/catalogue/ean'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import type { Database } from '../../frame/database'
import { refuse } from '../../frame/replies'
import { OTHER_COMPANY } from '../../suppliers/chain'

/**
 * Deleting a purchase only clears purchaseId, so the order can be imported anew, whereas deleting
 * goods or a supplier removes the links to them.
 */
export const upstreamSchema = `
  -- Sale orders of other companies in the same cloud, each as JSON.
  CREATE TABLE upstreamOrders (
    sourceCid INTEGER NOT NULL,
    ordersSn TEXT NOT NULL,
    json TEXT NOT NULL,
    purchaseId INTEGER REFERENCES documents ON DELETE SET NULL,
    PRIMARY KEY (sourceCid, ordersSn)
  );
  CREATE TABLE upstreamGoodsLinks (
    sourceCid INTEGER NOT NULL,
    sourceGoodsSn TEXT NOT NULL,
    goodsId INTEGER NOT NULL REFERENCES skus ON DELETE CASCADE,
    PRIMARY KEY (sourceCid, sourceGoodsSn)
  );
  CREATE TABLE upstreamSuppliers (
    sourceCid INTEGER PRIMARY KEY,
    supplierId INTEGER NOT NULL REFERENCES suppliers ON DELETE CASCADE
  );
`

export interface SoldUnit {
  unit: string
  /**
   * How many main units go into this one: 1 for the main unit, 12 for a box of 12 bottles.
   */
  rate: number
  barCode: string
  /**
   * In this unit, not in main units. It is 0 for a unit that the goods has but the order did not
   * sell.
   */
  quantity: number
  /** What the order charges, and what the merchant asks of his other customers. */
  price: number
  salePrice: number
}

export interface SoldGoods {
  goodsSn: string
  name: string
  /** The main unit first. */
  units: [SoldUnit, ...SoldUnit[]]
  picture?: string
  category?: string
  brand?: string
  specs?: string
  shelfLife?: number
  originAddress?: string
  ages?: [from: number, to: number]
}

export interface SoldOrder {
  ordersSn: string
  otherCost: number
  discountPrice: number
  goods: SoldGoods[]
}

/**
 * Refuses when that company has no order of this number. The JSON is returned as parsed, so its
 * shape rests on what insertUpstreamOrder wrote.
 */
export function readUpstreamOrder(db: Database, sourceCid: number, ordersSn: string): SoldOrder {
  const sql = 'SELECT json FROM upstreamOrders WHERE sourceCid = ? AND ordersSn = ?'
  return JSON.parse(db.value<string>(sql, sourceCid, ordersSn) ?? refuse('供应商的单据不存在'))
}

/** The supplier whom an import or an account link has bound to that merchant. */
export function boundSupplier(db: Database, sourceCid: number) {
  // A binding made by an import wins over an account link. With neither, coalesce gives NULL,
  // which equals no id, and the result is empty.
  const sql = `
    SELECT id AS supplierId, supplierName FROM suppliers WHERE id = coalesce(
      (SELECT supplierId FROM upstreamSuppliers WHERE sourceCid = :sourceCid),
      (SELECT supplierId FROM supplierChains WHERE supplierCid = :sourceCid))`
  return db.get<{ supplierId: number; supplierName: string }>(sql, { sourceCid })
}

/** Gives the path of the short link that the order's QR code holds. */
export function insertUpstreamOrder(db: Database, order: SoldOrder): string {
  const { ordersSn } = order
  db.insert('upstreamOrders', {
    sourceCid: OTHER_COMPANY.cid,
    ordersSn,
    json: JSON.stringify(order),
  })
  // Has to precede shortPathOf, which looks the link up to learn its id.
  db.insert('shortLinks', { longUrl: longPathOf(ordersSn) })
  return shortPathOf(db, ordersSn)
}

/**
 * The path doubles as the key for finding the short link, so storing and looking up must both
 * build it here, to the letter.
 */
const longPathOf = (ordersSn: string) =>
  `/brd/static/view#/offlineOrderDetail?sn=${ordersSn}&cid=${OTHER_COMPANY.cid}`

export const shortPathOf = (db: Database, ordersSn: string) =>
  `/share/s?id=${db.value<number>('SELECT id FROM shortLinks WHERE longUrl = ?', longPathOf(ordersSn))}`

/**
 * The rate comes last and defaults to 1, so a main unit can leave it out.
 */
const sold = (
  unit: string,
  barCode: string,
  quantity: number,
  price: number,
  salePrice: number,
  rate = 1,
): SoldUnit => ({ unit, barCode, quantity, price, salePrice, rate })
/**
 * Eleven fixed digits and the number make the twelve that an EAN-13 has before its check digit, so
 * the number must be a single digit.
 */
const ownCode = (number: number) => toEan13(`69710000000${number}`)
const { chips, water, tissue, stopped } = GOODS

/** It has goods of every group, by number and by barcode alike. They come to 681.00. */
export const SAMPLE_ORDER: SoldOrder = {
  ordersSn: 'XS2600718',
  otherCost: 0,
  discountPrice: 1,
  goods: [
    {
      goodsSn: 'FH1001',
      name: '联丰 桂花乌龙茶',
      units: [sold('瓶', ownCode(1), 6, 3.5, 5), sold('箱', ownCode(2), 5, 40, 56, 12)],
      picture: drawingUrl('teacup-without-handle'),
      brand: '联丰',
      category: '茶饮',
      specs: '500ml',
      shelfLife: 270,
      originAddress: '浙江杭州',
    },
    {
      goodsSn: tissue.goodsSn,
      name: '联丰 竹浆卷纸',
      units: [sold('提', tissue.barCode, 10, 15, 22)],
      picture: drawingUrl('roll-of-paper'),
    },
    { goodsSn: chips.goodsSn, name: chips.name, units: [sold('袋', chips.barCode, 20, 4, 6.5)] },
    {
      goodsSn: 'FH2003',
      name: '清泉山 矿泉水 550ml',
      units: [sold('瓶', ownCode(3), 0, 1, 2), sold('箱', ownCode(4), 5, 24, 45, 24)],
    },
    { goodsSn: 'FH3001', name: '文博 台历', units: [sold('本', ownCode(5), 10, 6, 12)] },
    {
      goodsSn: stopped.goodsSn,
      name: '联丰 线圈记事本',
      units: [sold('本', stopped.barCode, 10, 5, 9)],
      ages: [6, 18],
    },
  ],
}

export function seedUpstream(db: Database): void {
  insertUpstreamOrder(db, SAMPLE_ORDER)
  const sourceCid = OTHER_COMPANY.cid
  // These two goods carry numbers and names of the merchant's own, so the links are what relates
  // them to goods of the shop.
  db.insert('upstreamGoodsLinks', { sourceCid, sourceGoodsSn: 'FH2003', goodsId: water.id })
  db.insert('upstreamGoodsLinks', { sourceCid, sourceGoodsSn: 'FH3001', goodsId: stopped.id })
}
