/*
 * Stores an order from the buyers' shop and works out what its lines cost there. withPromotion
 * prices a line before it is ordered; placeOrder takes the prices as they are handed in and does
 * not apply promotions itself. It copies the buyer's address into the order, then writes the
 * lines, and opens a trade where the order was paid online.
 */
import { DeliveryServiceType } from '@/domain/documents/delivery/types'
import { MEMBER_ORDER_STATE, PAYMENT_TYPE } from '@/features/shopOrders/types'
import { multiply, pricePrecisionOf } from '../books/amounts'
import { findClient } from '../books/clients'
import { readMember } from '../clients/members'
import { areaText } from '../delivery/shipping/areaText'
import type { Database } from '../frame/database'
import { wallClock } from '../frame/days'
import { refuse } from '../frame/replies'
import { readSetting } from '../frame/settings'
import { flashOfferOf } from '../goods/flashSales'
import { percentOf } from '../lines/agreedPrice'
import { shopDiscountOf } from '../lines/discounts'
import { flashSoldOf } from './flashSold'
import { readShopOrder, type ShopOrderRow, totalOf } from './read'

/**
 * Without a truePrice the line sells at price. The promotion fields are set by withPromotion.
 */
interface PlacedLine {
  goodsId: number
  unitId: number
  rate?: number
  unitQuantity: number
  price: number
  truePrice?: number
  promotionType?: string
  promotionDiscount?: number
}

export interface PlacedOrder {
  memberId: number
  /** Which of her addresses, from 0. */
  address?: number
  lines: PlacedLine[]
  paymentType: string
  /** Her payment has come with the order. */
  isPaid?: boolean
  /** The shop takes her money on delivery. */
  isAccepted?: boolean
  deliveryAmount?: number
  deliveryType?: number
  originate?: number
  createTime?: number
  businessRemark?: string
}

interface MemberAddress {
  consignee: string
  consigneeCellphone: string
  provinceId: number | null
  cityId: number | null
  countyId: number | null
  street: string
}

const { toPay, toConfirm } = MEMBER_ORDER_STATE
const ONLINE: string[] = [PAYMENT_TYPE.wxpay, PAYMENT_TYPE.alipay]

/**
 * Records the payment of an order that is stored already, for its total. The number carries the
 * day of the order and a running count over all trades, so the twelfth ends in 000012.
 */
function openTrade(db: Database, order: ShopOrderRow): string {
  const { ordersSn: businessSn, createTime, paymentType: payType } = order
  const count = db.value<number>('SELECT count(*) + 1 FROM trades')
  const tradeSn = `T${wallClock(createTime).format('YYYYMMDD')}${String(count).padStart(6, '0')}`
  db.insert('trades', {
    tradeSn,
    businessSn,
    payType,
    amount: totalOf(db, order),
    tradeStatus: 'success',
    createTime,
    updateTime: createTime,
  })
  return tradeSn
}

/** The price of the flash sale that is running, while it has that many left for this buyer. */
function flashPriceOf(db: Database, memberId: number, line: PlacedLine): number | undefined {
  const { goodsId, unitId, unitQuantity } = line
  const offer = flashOfferOf(db, goodsId, unitId)
  if (!offer) return undefined
  const unit = { goodsSn: offer.goodsSn, unitId }
  // What all buyers together have left of the offer.
  const left = offer.quantity - flashSoldOf(db, offer, unit)
  // What this buyer may still take. A limit that is missing or 0 means no limit, hence Infinity.
  const hers = (offer.restrictionQuantity || Infinity) - flashSoldOf(db, offer, unit, memberId)
  // The line is taken whole or not at all. With 5 on offer and 4 sold, a line of 1 gets the flash
  // price and a line of 2 gets none.
  return unitQuantity <= Math.min(left, hers) ? offer.flashPrice : undefined
}

/** The line at what the buyers' shop asks just now: a flash sale goes before a limited-time discount. */
export function withPromotion(db: Database, memberId: number, line: PlacedLine): PlacedLine {
  const { goodsId, unitId, price } = line
  const flashPrice = flashPriceOf(db, memberId, line)
  // Compared with undefined, so that a flash price of 0 would count as an offer.
  if (flashPrice !== undefined) {
    const promotionDiscount = percentOf(price, flashPrice)
    return { ...line, truePrice: flashPrice, promotionType: 'flashSale', promotionDiscount }
  }
  const promotionDiscount = shopDiscountOf(db, goodsId, unitId)
  // With no promotion the line goes back untouched, without a truePrice.
  if (promotionDiscount === undefined) return line
  // The discount is a percentage: 12 times 80 times 0.01 is 9.6. The last step rounds to the
  // shop's price precision.
  const truePrice = multiply(multiply(price, promotionDiscount), 0.01, pricePrecisionOf(db))
  return { ...line, truePrice, promotionType: 'activity', promotionDiscount }
}

/** Stores an order as the buyers' shop hands it over, and gives its number. */
export function placeOrder(db: Database, placed: PlacedOrder): string {
  // What is left in fields goes into the order's row under its own names, so a field added to
  // PlacedOrder needs a column or must be taken out here.
  const { lines, isPaid, isAccepted, address = 0, createTime = Date.now(), ...fields } = placed
  const member = readMember(db, fields.memberId)
  const addresses = 'SELECT * FROM memberAddresses WHERE memberId = ? ORDER BY id LIMIT 1 OFFSET ?'
  // The address is picked by its place in the list, 0 being her oldest by id. Without one at that
  // place the order is refused before anything is written.
  const to = db.get<MemberAddress>(addresses, member.id, address) ?? refuse('请填写收货地址')
  const { consignee, consigneeCellphone, provinceId, cityId, countyId, street } = to
  // With this setting on, the order goes to the salesperson of the client behind the member;
  // otherwise it has none.
  const takesOwnSaler = Number(readSetting(db, 'memberOrdersSelectClientBelongSaler')) === 1
  // deliveryType stands before the placed fields so that they can override it. What follows them
  // cannot be overridden. The address is copied, so a later change to hers leaves the order alone.
  const id = db.insert('memberOrders', {
    deliveryType: DeliveryServiceType.normal,
    ...fields,
    consignee,
    consigneeCellphone,
    provinceId,
    cityId,
    countyId,
    street,
    createTime,
    consigneeAddress: areaText(provinceId, cityId, countyId) + street,
    ordersSn: '',
    ownState: isPaid || isAccepted ? toConfirm : toPay,
    paymentStatus: isPaid ? 1 : 0,
    salerId: takesOwnSaler ? findClient(db, member.clientId ?? 0)?.userId : null,
  })
  // The number is built from the row's id, which exists only after the insert; until then it is
  // empty. Order 7 ends in 0007.
  const ordersSn = `WD${wallClock(createTime).format('YYYYMMDD')}${String(id).padStart(4, '0')}`
  db.update('memberOrders', id, { ordersSn })
  for (const line of lines) {
    // A missing truePrice becomes the price itself, so each stored line has both, and a discount
    // worked out from the two.
    const truePrice = line.truePrice ?? line.price
    const discount = percentOf(line.price, truePrice)
    // A rate of 1 applies unless the line brings its own, while truePrice and discount replace
    // whatever it brought.
    db.insert('memberOrderLines', { rate: 1, ...line, truePrice, discount, orderId: id })
  }
  // Comes last, as the trade needs the order's number and its total. Paid orders of other payment
  // types get no trade.
  if (isPaid && ONLINE.includes(placed.paymentType)) {
    db.update('memberOrders', id, { tradeSn: openTrade(db, readShopOrder(db, ordersSn)) })
  }
  return ordersSn
}
