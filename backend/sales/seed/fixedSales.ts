import { readDocument, revokeDocument } from '../../books/documents'
import { CLIENTS, DAY } from '../../books/seed/fixed'
import { storeOut } from '../../books/stock'
import { STATE } from '../../books/types'
import type { Database } from '../../frame/database'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { ACCOUNTS } from '../../session/accounts'
import { bookSale, seedLine } from './bookSale'
import { seedCoupons } from './coupons'

/** The limited-time discount that is running. */
export const ACTIVITY = { id: 1, activityName: '礼盒限时八折', activityDiscount: 80 }

/**
 * Orders that journeys may rely on, by their remarks. Of the fixed goods they take only water,
 * candles and tissues, and all but the two on credit are those of `CLIENTS.regular`.
 */
export const FIXED_ORDERS = {
  /** `CLIENTS.debtor` owes 240 and 360 for 6 and 9 boxes of water at 40. */
  firstOnCredit: '月底结账',
  secondOnCredit: '月底一起结',
  /** 2 tissues and 1 box of water for 82.80, paid in cash. */
  yesterday: '下午自提',
  /** 3 tissues. */
  draft: '等客户确认数量',
  /** 5 candles. */
  revoked: '客户临时取消',
  /** 1 tissue comes back. */
  returned: '包装破损退回',
  /** 10 candles, none stored out. */
  waiting: '明早出库',
  /** 10 boxes of candles, 4 of them stored out, and 20 bottles of water. Nothing is paid. */
  partlyOut: '先提走四盒',
}

export function fixedOrderSn(db: Database, name: keyof typeof FIXED_ORDERS): string {
  const sql = 'SELECT ordersSn FROM documents WHERE remark = ? ORDER BY id'
  return db.value<string>(sql, FIXED_ORDERS[name]) ?? ''
}

function seedDiscount(db: Database): void {
  const { activityDiscount, ...activity } = ACTIVITY
  db.insert('activities', {
    ...activity,
    validBegin: Date.now() - 7 * DAY,
    validEnd: Date.now() + 365 * DAY,
    synWechatShop: 1,
    updaterName: ACCOUNTS.owner.name,
  })
  const { spuId, unitId } = GOODS.giftBox
  db.insert('activityGoods', { activityId: activity.id, spuId, unitId, activityDiscount })
}

export function seedFixedSales(db: Database): void {
  seedDiscount(db)
  seedCoupons(db)
  const { tissue, water, candle } = GOODS
  const waterBox = { ...water, ...water.box }
  const daysAgo = (days: number) => ({ id: ACCOUNTS.owner.id, time: Date.now() - days * DAY })
  const book = (
    name: keyof typeof FIXED_ORDERS,
    days: number,
    order: Parameters<typeof bookSale>[1],
  ) =>
    bookSale(
      db,
      { clientId: CLIENTS.regular.id, remark: FIXED_ORDERS[name], ...order },
      daysAgo(days),
    )

  const onCredit = (boxes: number) => ({
    clientId: CLIENTS.debtor.id,
    lines: [seedLine({ ...waterBox, price: 40 }, boxes)],
    paid: 0,
  })
  book('firstOnCredit', 12, onCredit(6))
  book('secondOnCredit', 5, onCredit(9))

  const revoked = book('revoked', 4, { lines: [seedLine(candle, 5)] })
  revokeDocument(db, readDocument(db, revoked), daysAgo(4))
  book('returned', 3, { kind: 'saleReturn', lines: [seedLine(tissue, 1)] })

  const lines = [seedLine({ ...candle, ...candle.box }, 10), seedLine(water, 20)]
  const partlyOut = readDocument(db, book('partlyOut', 2, { lines, isDeferred: 1, paid: 0 }))
  const fourBoxes = partlyOut.lines.slice(0, 1).map(({ id, rate }) => [id, 4 * rate] as const)
  storeOut(db, partlyOut, daysAgo(2), new Map(fourBoxes))

  book('yesterday', 1, { lines: [seedLine(tissue, 2), seedLine(waterBox, 1)] })
  book('waiting', 0, { lines: [seedLine(candle, 10)], isDeferred: 1 })
  book('draft', 0, { lines: [seedLine(tissue, 3)], state: STATE.draft })
}
