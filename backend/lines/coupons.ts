/*
 * Stores coupons, the goods and client categories they are limited to, and who holds them, and
 * tells whether a client may still receive one. Coupon rows come out through `readCoupons`, which
 * counts the holders on each read, so a row's `receiveCount` is as old as the row. `hindranceOf`
 * judges such a row for one client. `handOver` writes the holding without asking it, so a caller
 * has to check first.
 */
import type { ClientRow } from '../books/clients'
import { type Database, IN_LIST } from '../frame/database'
import { refuse } from '../frame/replies'

/**
 * `CouponRow` reads these columns by `SELECT coupons.*`, so a column renamed here, odd spelling
 * included, must be renamed there too.
 */
export const couponsSchema = `
  CREATE TABLE coupons (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    couponName TEXT NOT NULL,
    type INTEGER NOT NULL DEFAULT 1,
    minConsume REAL NOT NULL,
    benifitAmount REAL NOT NULL,
    validBegin INTEGER NOT NULL,
    validEnd INTEGER NOT NULL,
    grantCount INTEGER NOT NULL,
    allMemberItem INTEGER NOT NULL DEFAULT 1,
    defaultJoinState INTEGER NOT NULL DEFAULT 0,
    isUseWechatShop INTEGER NOT NULL DEFAULT 1,
    isUseOfflineStore INTEGER NOT NULL DEFAULT 1,
    promotionMessage TEXT NOT NULL DEFAULT '',
    isEnded INTEGER NOT NULL DEFAULT 0
  );
  -- A coupon that has no row here holds for all goods.
  CREATE TABLE couponGoods (
    couponId INTEGER NOT NULL REFERENCES coupons ON DELETE CASCADE,
    goodsId INTEGER NOT NULL,
    PRIMARY KEY (couponId, goodsId)
  );
  -- The client categories that may receive a coupon which is not for all.
  CREATE TABLE couponClientItems (
    couponId INTEGER NOT NULL REFERENCES coupons ON DELETE CASCADE,
    clientItemId INTEGER NOT NULL REFERENCES clientItems ON DELETE CASCADE,
    PRIMARY KEY (couponId, clientItemId)
  );
  -- A client has each coupon once. It is used while a booked sale of hers names it.
  CREATE TABLE clientCoupons (
    couponId INTEGER NOT NULL REFERENCES coupons ON DELETE CASCADE,
    clientId INTEGER NOT NULL REFERENCES clients ON DELETE CASCADE,
    couponCode TEXT NOT NULL UNIQUE,
    receiveTime INTEGER NOT NULL,
    PRIMARY KEY (couponId, clientId)
  );
`

/**
 * A row of `coupons` and `receiveCount`, which is no column but a count of `clientCoupons`. Flags
 * are the numbers 0 and 1, so comparing them with `true` would fail.
 */
export interface CouponRow {
  id: number
  couponName: string
  type: number
  minConsume: number
  benifitAmount: number
  validBegin: number
  validEnd: number
  grantCount: number
  receiveCount: number
  allMemberItem: 0 | 1
  defaultJoinState: 0 | 1
  isUseWechatShop: 0 | 1
  isUseOfflineStore: 0 | 1
  promotionMessage: string
  isEnded: 0 | 1
}

const FOR_NEW_CLIENTS = 2

/** All coupons that a condition lets through, the newest first. */
export const readCoupons = (
  db: Database,
  where = 'true',
  params: Record<string, number | string | undefined> = {},
) =>
  db.all<CouponRow>(
    `SELECT coupons.*, (
       SELECT count(*) FROM clientCoupons WHERE couponId = coupons.id) AS receiveCount
     FROM coupons WHERE ${where} ORDER BY id DESC`,
    params,
  )

/**
 * The condition is pasted into the SQL as it stands, so the id travels as a named parameter. An id
 * without a row gives an empty list, and `refuse` is called instead of handing back undefined.
 */
export const readCoupon = (db: Database, id: number) =>
  readCoupons(db, 'id = :id', { id })[0] ?? refuse('优惠券不存在')

/** The goods that a coupon is limited to, if it is. */
export function goodsOfCoupon(db: Database, couponId: number | undefined): number[] | undefined {
  // The rowid order is that of insertion; the primary key would suggest an order by goods id.
  const sql = 'SELECT goodsId FROM couponGoods WHERE couponId = ? ORDER BY rowid'
  const rows = db.all<{ goodsId: number }>(sql, couponId)
  // No rows means no limit, so an empty list must not get out: it would read as a coupon for no
  // goods at all.
  return rows.length > 0 ? rows.map(({ goodsId }) => goodsId) : undefined
}

/** The client categories that may receive one of these coupons. */
export const clientItemsOfCoupons = (db: Database, couponIds: number[]) =>
  db
    .all<{ clientItemId: number }>(
      `SELECT DISTINCT clientItemId FROM couponClientItems WHERE couponId ${IN_LIST}`,
      JSON.stringify(couponIds),
    )
    .map(({ clientItemId }) => clientItemId)

export const holdersOfCoupon = (db: Database, couponId: number | undefined) =>
  db
    .all<{ clientId: number }>('SELECT clientId FROM clientCoupons WHERE couponId = ?', couponId)
    .map(({ clientId }) => clientId)

/** Why a client who does not have it yet cannot receive a coupon now, if so. */
export function hindranceOf(
  db: Database,
  coupon: CouponRow,
  client: Pick<ClientRow, 'id' | 'clientItem'>,
): string | undefined {
  // `validEnd` is in milliseconds and itself still counts; only a later moment is too late.
  if (coupon.isEnded || coupon.validEnd < Date.now()) return '优惠券已结束，不能再领取'
  // With a `grantCount` of 100, the hundredth client still passes at 99 holders and the next is
  // turned away at 100.
  if (coupon.receiveCount >= coupon.grantCount) return '优惠券已领完'
  if (
    !coupon.allMemberItem &&
    !clientItemsOfCoupons(db, [coupon.id]).includes(client.clientItem ?? 0)
  ) {
    return '该客户不在适用范围'
  }
  // The plus sign keeps SQLite from using an index on `kind`, which leaves the search to
  // `clientId`. The query runs only for coupons of the type for new clients, and a single such
  // sale is enough.
  const hasBought = `SELECT 1 FROM documents WHERE clientId = ? AND +kind = 'sale' AND state = 2`
  return coupon.type === FOR_NEW_CLIENTS && db.value(hasBought, client.id)
    ? '新用户专享，该客户已有消费'
    : undefined
}

/** Each holder has a code of her own, by which the till finds her coupon. */
export function handOver(db: Database, couponId: number, clientId: number): void {
  // Coupon 12 and client 345 give YHQ12000345. While client ids fit into six digits, the last six
  // characters are the client, so no two holdings share a code.
  const couponCode = `YHQ${couponId}${String(clientId).padStart(6, '0')}`
  db.insert('clientCoupons', { couponId, clientId, couponCode, receiveTime: Date.now() })
}
