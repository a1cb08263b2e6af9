/*
 * Fills the database with a fixed set of coupons: some in a client's hands, some not, and others
 * not yet begun, expired or ended. COUPONS fixes their ids and figures, and seedCoupons inserts
 * them with periods counted from the moment of seeding, then ties goods and a client group to them
 * by id.
 */
import { CLIENT_ITEMS, CLIENTS, DAY } from '../../books/seed/fixed'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import type { Database } from '../../frame/database'
import { handOver } from '../../lines/coupons'

/** `CLIENTS.member` has the first three. Each `couponCode` is hers. */
export const COUPONS = {
  small: {
    id: 1,
    couponCode: 'YHQ1000002',
    couponName: '满50减10',
    minConsume: 50,
    benifitAmount: 10,
  },
  large: {
    id: 2,
    couponCode: 'YHQ2000002',
    couponName: '满500减60',
    minConsume: 500,
    benifitAmount: 60,
  },
  /** Only tissues and candles count towards it. */
  household: {
    id: 3,
    couponCode: 'YHQ3000002',
    couponName: '纸巾蜡烛满100减8',
    minConsume: 100,
    benifitAmount: 8,
  },
  /** Nobody has it yet. */
  thanks: { id: 4, couponName: '老客户回馈', minConsume: 88, benifitAmount: 8 },
  /** For wholesale clients alone. */
  wholesale: { id: 5, couponName: '批发客户专享', minConsume: 1000, benifitAmount: 100 },
  upcoming: { id: 6, couponName: '下月上新预热', minConsume: 200, benifitAmount: 20 },
  expired: { id: 7, couponName: '秋季满减', minConsume: 100, benifitAmount: 5 },
  ended: { id: 8, couponName: '开业酬宾', minConsume: 30, benifitAmount: 3 },
}

export function seedCoupons(db: Database): void {
  // The period is given in days from now, so 20 and 50 mean that it begins in 20 days and ends in
  // 50. Fields in more override the rest.
  const add = (coupon: { id: number; couponName: string }, from: number, to: number, more = {}) => {
    // The code is kept out of the coupon's row. Having one means that the coupon is handed to the
    // member, once its row is there.
    const { couponCode, ...row } = { couponCode: undefined, ...coupon }
    const period = { validBegin: Date.now() + from * DAY, validEnd: Date.now() + to * DAY }
    db.insert('coupons', { grantCount: 200, ...row, ...period, ...more })
    if (couponCode) handOver(db, row.id, CLIENTS.member.id)
  }
  const { small, large, household, thanks, wholesale, upcoming, expired, ended } = COUPONS
  for (const coupon of [small, large, household]) add(coupon, -7, 365)
  for (const { id: goodsId } of [GOODS.tissue, GOODS.candle]) {
    db.insert('couponGoods', { couponId: household.id, goodsId })
  }
  add(thanks, -2, 28, { promotionMessage: '感谢一路支持，送您一张优惠券！' })
  // The flag is turned off and the one client group is named in its own table.
  add(wholesale, -2, 60, { allMemberItem: 0 })
  db.insert('couponClientItems', {
    couponId: wholesale.id,
    clientItemId: CLIENT_ITEMS.wholesale.id,
  })
  add(upcoming, 20, 50)
  add(expired, -90, -30)
  // Its period runs for another 30 days, so the flag alone marks it as ended, unlike the expired
  // one.
  add(ended, -60, 30, { isEnded: 1 })
}
