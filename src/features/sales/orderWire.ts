/*
 * Turns the back end's reply for a sale order or return into the order detail the app works with.
 * Missing members are filled from blanks, then lines and payments are converted, because the
 * direction of the money and the sum still open are worked out from them. The header comes last
 * and takes in those sums, together with names looked up by id. Nothing is kept between calls.
 */
import { filled, type Sent } from '@/foundation/core/http/sent'
import { add, leftOrZero, sumBy, toNumber } from '@/foundation/core/numbers/exact'
import { phoneNumber } from '@/foundation/core/text/phoneNumbers'
import type { Trade } from '@/domain/documents/online/types'
import { type CombinedPay, newPayment, totalPaid } from '@/domain/documents/rules/payments'
import { getTotalAmount } from '@/domain/documents/rules/savedDocuments'
import { loadedDelivery } from '@/domain/documents/rules/delivery'
import { ORDER_STATE } from '@/domain/documents/types'
import { GOODS_TRADE_TYPE } from '@/domain/lines/rules/types'
import { toSavedRow } from '@/domain/lines/wire'
import type { Delivery } from '@/domain/documents/delivery/types'
import { moneyWaysOf } from './rules/exchange'
import type { OrderDetail, OrderGood, SaleOrder } from './types'

/** The members of a loaded order's header. */
export const ORDER_MEMBERS = [
  'id',
  'ordersSn',
  'state',
  'optimisticLockVersion',
  'businessTime',
  'updateTime',
  'pickUpTime',
  'clientId',
  'clientName',
  'cellPhone',
  'depotId',
  'depotName',
  'salerId',
  'handlerId',
  'handlerName',
  'remark',
  'printCounts',
  'trueTotalAmount',
  'otherCost',
  'otherAccountItemId',
  'wipeZero',
  'promotionTypeArr',
  'promotionDiscount',
  'promotionAmount',
  'couponPromotionAmount',
  'promotionId',
  'payOrCharge',
  'isAssociationWout',
  'receiptRemain',
  'scoreChange',
  'preOrdersType',
  'preOrdersSn',
  'sourceSn',
] as const

/** The members of its lines. They say nothing of what the goods cost today. */
export const LINE_MEMBERS = [
  'id',
  'goodId',
  'goodsSn',
  'goodName',
  'spuId',
  'specs',
  'skuProperty',
  'barCode',
  'imgUrl',
  'categoryIds',
  'number',
  'unit',
  'unitId',
  'main',
  'rate',
  'mainUnitName',
  'type',
  'unitQuantity',
  'quantity',
  'price',
  'discount',
  'truePrice',
  'trueAmount',
  'isGift',
  'remark',
  'serialnoEnable',
  'batchEnable',
  'batchId',
  'batchSn',
  'batchStored',
  'produceDate',
  'expireDate',
  'outNumber',
  'outUnitNumber',
  'storageLocationName',
  'copyTimeStamp',
] as const

/**
 * Tied to the list above: a name added there joins this type, and one that SaleOrder lacks does
 * not compile.
 */
type WireOrder = Pick<SaleOrder, (typeof ORDER_MEMBERS)[number]>

/**
 * The places per warehouse exist only in the reply; toOrderGood boils them down to one
 * storageLocationName.
 */
type WireLine = Pick<OrderGood, (typeof LINE_MEMBERS)[number]> & {
  storageLocations?: { storehouseId: number; storageLocationNames: string[] | string }[]
}

/** A sale order or sale return. */
export interface OrderReply {
  order: WireOrder
  orderGood: WireLine[]
  saleCombinedPays: CombinedPay[]
  orderDelivery?: Delivery
  expressInfo?: { printCounts: number | string }
  salePayTrade?: Trade
  /** Of a sale that several orders of the micro-shop were merged into. */
  memberOrdersRelationshipList?: { memberOrdersSn: string }[]
}

/** What the reply only gives ids for. */
interface Names {
  /**
   * The key may be undefined or null, so an order without a salesperson can be looked up without a
   * check.
   */
  staff: ReadonlyMap<number | undefined | null, string>
  accountItems: readonly { id: number; name: string }[]
}

/**
 * A member without a blank stays absent when the reply lacks it. That matters for receiptRemain: a
 * blank 0 would read as nothing left to pay, and lacksReceipts could no longer tell that the
 * figure was missing.
 */
const BLANK_ORDER = {
  id: 0,
  ordersSn: '',
  state: ORDER_STATE.sold,
  businessTime: 0,
  updateTime: 0,
  clientId: 0,
  clientName: '',
  depotId: 0,
  depotName: '',
  handlerId: 0,
  handlerName: '',
  remark: '',
  trueTotalAmount: 0,
  otherCost: 0,
  wipeZero: 0,
  promotionTypeArr: [],
  promotionAmount: 0,
  couponPromotionAmount: 0,
  isAssociationWout: 'false',
} satisfies Partial<SaleOrder>

const BLANK_LINE = {
  id: 0,
  type: 1,
  goodName: '',
  imgUrl: '',
  unit: '',
  quantity: 0,
  price: 0,
  discount: 100,
  truePrice: 0,
  trueAmount: 0,
  isGift: 0,
  outUnitNumber: 0,
} satisfies Partial<OrderGood>

/** Only the blanks are sure to be there. */
type Header = Partial<WireOrder> & Pick<SaleOrder, keyof typeof BLANK_ORDER>
type Line = Partial<WireLine> & Pick<OrderGood, keyof typeof BLANK_LINE>

/**
 * Members set later win: what toSavedRow works out goes over the sent line, and the four below go
 * over both. A unitQuantity of 0 or none falls back to quantity.
 */
export function toOrderGood(
  { storageLocations, ...sent }: Sent<WireLine>,
  depotId?: number,
): OrderGood {
  const line = filled<Line>(BLANK_LINE, sent)
  // A warehouse may be listed more than once, and its last entry counts. Without a match, the
  // line's own storageLocationName is used. A list of names becomes one text joined by commas.
  const here = storageLocations?.filter((place) => place.storehouseId === depotId).at(-1)
  return {
    ...line,
    ...toSavedRow({ ...line, tradePrice: line.price }),
    mainUnitName: line.mainUnitName ?? '',
    storageLocationName: String(here?.storageLocationNames ?? line.storageLocationName ?? ''),
    unitQuantity: line.unitQuantity || line.quantity,
    goodsRemark: '',
  }
}

/**
 * Gives an empty list for a reply without payments, so the sums over it need no check. Each
 * payment is filled from a newPayment of its own.
 */
export const toPayments = (sent?: Sent<CombinedPay>[] | null) =>
  (sent ?? []).map((pay) => filled<CombinedPay>(newPayment(undefined), pay))

/**
 * An itemType of 1 is a sale, and any other value is treated as a return. The serial numbers are
 * left for the caller to add.
 */
export function toOrderDetail(
  reply: Sent<OrderReply>,
  itemType: number,
  names: Names,
): Omit<OrderDetail, 'serialNos'> {
  const header = filled<Header>(BLANK_ORDER, reply.order)
  const { WHOLESALE, REJECT } = GOODS_TRADE_TYPE
  const usualType = itemType === 1 ? WHOLESALE : REJECT
  // The type is settled before toOrderGood, whose blank of 1 would otherwise turn the untyped
  // lines of a return into sold goods.
  const orderGood = (reply.orderGood ?? []).map((line) =>
    toOrderGood({ ...line, type: line.type ?? usualType }, header.depotId),
  )
  const saleCombinedPays = toPayments(reply.saleCombinedPays)
  const alreadyPaid = totalPaid(saleCombinedPays)
  const { isDueToShop, isPaidToShop } = moneyWaysOf({ ...header, itemType }, orderGood)
  // Money that went against the direction of what is due adds to the open sum: with 50 due to the
  // shop and 20 paid out by it, paidOfDue is -20 and 70 stays open.
  const paidOfDue = isDueToShop === isPaidToShop ? alreadyPaid : -alreadyPaid
  // Below 0 more was paid than it comes to.
  const leftOpen = add(getTotalAmount(header), -paidOfDue)
  // The default steps in only where the cloud tells no remainder; a 0 from the cloud stands.
  const { receiptRemain = leftOpen } = header
  const trade = reply.salePayTrade
  // Compares the header's own remainder, not the one with the default. Where payments and
  // remainder are both missing, the default equals the total, and the order would pass for unpaid
  // though nobody knows.
  const isUnpaid =
    header.receiptRemain === getTotalAmount(header) && trade?.tradeStatus !== 'success'
  // For drafts and revoked orders receiptFinished is 0, whatever remainder is told.
  const isSold = header.state === ORDER_STATE.sold
  const accountItem = names.accountItems.find(({ id }) => id === header.otherAccountItemId)
  // Stays undefined where the reply has no such list; entries without a number are dropped.
  const merged = reply.memberOrdersRelationshipList?.flatMap((one) => one.memberOrdersSn ?? [])
  // The header is spread first so that the worked-out members replace its own. alreadyPaid is
  // undefined where the reply has no payments and the order is not known to be unpaid: with a
  // total of 50 and a remainder of 30, something was settled, but not how.
  const order: SaleOrder = {
    ...header,
    // Of a sale that was made from several shop orders, the cloud may name only those.
    preOrdersType: merged?.length ? 1 : header.preOrdersType,
    cellPhone: phoneNumber(reply.order?.cellPhone),
    itemType,
    salerName: names.staff.get(header.salerId) ?? '',
    otherAccountItemName: accountItem?.name ?? '',
    totalAmount: toNumber(sumBy(orderGood, (line) => line.trueAmount)),
    alreadyPaid: reply.saleCombinedPays || isUnpaid ? alreadyPaid : undefined,
    memberOrdersSns: merged,
    receiptRemain,
    lacksReceipts: header.receiptRemain === undefined,
    receiptFinished: isSold ? leftOrZero(leftOpen, receiptRemain) : 0,
  }
  // A trade counts only with its number; without one the detail has no salePayTrade, though its
  // status was still used above.
  return {
    order,
    orderGood,
    saleCombinedPays,
    orderDelivery: loadedDelivery(reply.orderDelivery),
    expressInfo: reply.expressInfo ?? undefined,
    salePayTrade: trade?.tradeSn ? filled<Trade>({ tradeSn: trade.tradeSn }, trade) : undefined,
  }
}
