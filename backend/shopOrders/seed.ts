/*
 * Seeds a shop with buyers' addresses and with shop orders at various stages. seedShopOrders puts
 * in the addresses, then lets seedOthers make further buyers with random orders, and ends with the
 * fixed SHOP_ORDERS, which shopOrderSn finds again by their remarks. All orders are made by
 * placeOrder; the earlier ones are then carried on by toSaleOrder or by writing to their row.
 * Times count back from the moment of seeding, while the random picks come from a fixed seed.
 */
import { DeliveryServiceType } from '@/domain/documents/delivery/types'
import { MEMBER_ORDER_STATE, PAYMENT_TYPE, PURCHASE_MARKET } from '@/features/shopOrders/types'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { CLIENTS, DAY } from '../books/seed/fixed'
import { MEMBERS } from '../clients/members'
import type { SeedOptions } from '../frame/area'
import type { Database } from '../frame/database'
import { seededRandom } from '../frame/random'
import { shopItself } from './actor'
import { toSaleOrder } from './convert'
import { placeOrder, type PlacedOrder } from './place'
import { readShopOrder } from './read'

/**
 * Spread into address rows as it stands, so its keys have to be column names of memberAddresses.
 */
export const HANGZHOU = { provinceId: 330000, cityId: 330100, countyId: 330102 }
const NINGBO = { provinceId: 330000, cityId: 330200, countyId: 330212 }

/** Wang has two addresses; the others have one. */
const ADDRESSES = [
  [MEMBERS.wang, '王秀英', HANGZHOU, '望江街道秋涛路10号3幢201室'],
  [MEMBERS.wang, '王建国', NINGBO, '钟公庙街道四明中路999号'],
  [MEMBERS.neighbour, '方好', HANGZHOU, '清江路88号好邻居便利店'],
  [MEMBERS.zhou, '周雅琴', HANGZHOU, '小营街道解放路26号'],
  [MEMBERS.market, '何晓军', NINGBO, '首南街道学府路56号福满多超市'],
  [MEMBERS.newcomer, '陈南', HANGZHOU, '南星街道复兴路77号'],
] as const

const { chips, tissue, candle, apples } = GOODS
/**
 * A price given as `own` takes the place of the catalogue's, so that a known total holds:
 * line(chips, 3, 12.5) comes to 37.50 whatever chips cost.
 */
const line = (
  { id: goodsId, unitId, price }: typeof chips,
  unitQuantity: number,
  own?: number,
) => ({
  goodsId,
  unitId,
  unitQuantity,
  price: own ?? price,
})

const { wxpay, cod, qrcodeTransfer, balance } = PAYMENT_TYPE
const { selfPickUp } = DeliveryServiceType

/** Orders that journeys may rely on, by their remarks. All of them are of today. */
export const SHOP_ORDERS = {
  /** 59.50, paid by WeChat. */
  paid: {
    memberId: MEMBERS.wang.id,
    lines: [line(chips, 3, 12.5), line(apples, 2, 8)],
    paymentType: wxpay,
    isPaid: true,
    deliveryAmount: 6,
    businessRemark: '老客户，多送一包试吃',
  },
  /** The same buyer's, to her other address. */
  elsewhere: {
    memberId: MEMBERS.wang.id,
    address: 1,
    lines: [line(apples, 5, 8)],
    paymentType: balance,
    isPaid: true,
    businessRemark: '寄到公司',
  },
  /** Accepted, but more than there is in stock. */
  short: {
    memberId: MEMBERS.zhou.id,
    lines: [line(candle, 500)],
    paymentType: cod,
    isAccepted: true,
    businessRemark: '团购，先确认库存',
  },
  /** 3 × 12.50, 2 × 8.00 and a freight of 6 make 59.50. It waits to be accepted. */
  onDelivery: {
    memberId: MEMBERS.neighbour.id,
    lines: [line(chips, 3, 12.5), line(apples, 2, 8)],
    paymentType: cod,
    deliveryAmount: 6,
    businessRemark: '货到付款，送到后门',
  },
  byTransfer: {
    memberId: MEMBERS.wang.id,
    lines: [line(apples, 12.5)],
    paymentType: qrcodeTransfer,
    businessRemark: '已扫码转账，请查收',
  },
  unpaid: {
    memberId: MEMBERS.zhou.id,
    lines: [line(tissue, 1)],
    paymentType: wxpay,
    businessRemark: '下班后付款',
  },
  market: {
    memberId: MEMBERS.market.id,
    lines: [line(tissue, 20)],
    paymentType: wxpay,
    isPaid: true,
    originate: PURCHASE_MARKET,
    businessRemark: '采购市场来的单',
  },
  /** Her buyer is no client yet. */
  unlinked: {
    memberId: MEMBERS.newcomer.id,
    lines: [line(chips, 2)],
    paymentType: wxpay,
    isPaid: true,
    deliveryType: selfPickUp,
    businessRemark: '新会员自提',
  },
} satisfies Record<string, PlacedOrder>

/**
 * Needs each remark in SHOP_ORDERS to be unique, since the remark is all that the orders are found
 * by. A shop that was seeded without them gives an empty string.
 */
export function shopOrderSn(db: Database, name: keyof typeof SHOP_ORDERS): string {
  const sql = 'SELECT ordersSn FROM memberOrders WHERE businessRemark = ?'
  return db.value<string>(sql, SHOP_ORDERS[name].businessRemark) ?? ''
}

const WAITING = 18
const HOUR = DAY / 24

/** What buyers pick beside the fixed goods, which journeys count. */
const OTHER_GOODS = `
  SELECT goods.id AS goodsId, goods.unitId, tradePrice AS price FROM goods
  WHERE id > ? AND isOnSale = 1 AND tradePrice > 0 AND NOT batchEnable AND NOT serialnoEnable
    AND goods.unitId > 0 ORDER BY id LIMIT 40`

/** How far the earlier orders have come, a few of each. */
const EARLIER = [
  'converted',
  'sold',
  'sold',
  'shipped',
  'completed',
  'completed',
  'cancelled',
] as const

/** Buyers whose clients no journey relies on. */
function seedBuyers(db: Database): number[] {
  // The aliases are column names of shopMembers, because each row is inserted there just as it was
  // read. clientId links the new member to the client it was made from.
  const sql = `
    SELECT id AS clientId, clientName AS nickName, cellphone, createTime FROM clients
    WHERE id > ? AND status = 1 ORDER BY id LIMIT 6`
  type Buyer = Record<'clientId' | 'createTime', number> & Record<'nickName' | 'cellphone', string>
  return db.all<Buyer>(sql, CLIENTS.stopped.id).map((buyer, index) => {
    const memberId = db.insert('shopMembers', { ...buyer })
    const { nickName: consignee, cellphone: consigneeCellphone } = buyer
    const street = `秋涛路${120 + index * 18}号`
    db.insert('memberAddresses', { memberId, consignee, consigneeCellphone, street, ...HANGZHOU })
    return memberId
  })
}

function seedOthers(db: Database): void {
  // The draws follow one another in a single sequence, so a draw that is added or moved changes
  // the picks after it.
  const random = seededRandom(31)
  const goods = db.all<{ goodsId: number; unitId: number; price: number }>(
    OTHER_GOODS,
    Math.max(...GOODS.shirt.skuIds),
  )
  const members = seedBuyers(db)
  // Picks two goods, and the Set drops the second if it is the same row again, so an order has one
  // or two lines. Returns the order's number.
  const place = (createTime: number, paymentType: string) =>
    placeOrder(db, {
      memberId: random.pick(members),
      lines: [...new Set([random.pick(goods), random.pick(goods)])].map((item) => ({
        ...item,
        unitQuantity: random.integer(1, 6),
      })),
      paymentType,
      createTime,
      isPaid: true,
      deliveryAmount: random.pick([0, 6, 8]),
    })

  // One order every two hours, going back from a day ago. The last of the 18 is 24 + 34 = 58 hours
  // old, still younger than the earlier orders below, which start at six days.
  for (let index = 0; index < WAITING; index++) {
    place(Date.now() - DAY - index * 2 * HOUR, random.pick([wxpay, balance, PAYMENT_TYPE.alipay]))
  }
  EARLIER.forEach((fate, index) => {
    const time = Date.now() - (6 + index) * DAY
    // Read back through the view, as the number alone gives neither the row's id nor the client
    // that the buyer is linked to.
    const order = readShopOrder(db, place(time, wxpay))
    const { completed, cancelled } = MEMBER_ORDER_STATE
    // Returns before a sale is made, so this order gets no document.
    if (fate === 'cancelled') return db.update('memberOrders', order.id, { ownState: cancelled })
    const actor = { ...shopItself(db), time }
    const conversion = { ordersSns: [order.ordersSn], clientId: order.clientId }
    toSaleOrder(db, conversion, actor, { sells: fate !== 'converted' })
    // The view shows toReceive once shipTime is set, unless the sale is revoked.
    if (fate === 'shipped') db.update('memberOrders', order.id, { shipTime: time })
    // Written after the conversion. From then on the view shows this state, whatever becomes of
    // the sale.
    if (fate === 'completed') db.update('memberOrders', order.id, { ownState: completed })
  })
}

/** Only the two wholesalers have a micro-shop. */
export function seedShopOrders(db: Database, { shop }: SeedOptions): void {
  if (shop === 'retail' || shop === 'warehouse') return
  for (const [member, consignee, area, street] of ADDRESSES) {
    const phone = { consigneeCellphone: member.cellphone }
    db.insert('memberAddresses', { memberId: member.id, consignee, street, ...phone, ...area })
  }
  // The random orders go in before the fixed ones. Those lie a minute apart: the first is two
  // hours old, the eighth two hours and seven minutes.
  seedOthers(db)
  Object.values(SHOP_ORDERS).forEach((order, index) =>
    placeOrder(db, { ...order, createTime: Date.now() - 2 * HOUR - index * 60_000 }),
  )
}
