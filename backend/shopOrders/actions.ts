/*
 * Carries out what the staff decide about a member order up to its sale and shipping. Handlers
 * that act on one order mostly read it by its ordersSn, compare its state and payment with what
 * the step allows, and only then write to the database. The state is read as state but written as
 * ownState. The checks call refuse without returning, so the writes below them rely on it to end
 * the request. Confirming a payment may run straight on into the conversion to a sale order.
 */
import { MEMBER_ORDER_STATE, PAYMENT_TYPE } from '@/features/shopOrders/types'
import type { PriceChange, Shipping, TransferredOrder } from '@/features/shopOrders/types'
import { type Call, endpoint } from '../frame/area'
import type { Database } from '../frame/database'
import { ok, refuse } from '../frame/replies'
import { readBaseConfig } from '../shop/baseConfig'
import { shopItself } from './actor'
import { attempt, toSaleOrder } from './convert'
import { readOrderLines, readShopOrder, type ShopOrderRow } from './read'

const { toPay, toConfirm, toDeliver, toReceive, cancelled } = MEMBER_ORDER_STATE
const TRANSFERRED = 2

const asked = ({ db, input }: Call) => readShopOrder(db, input.text('ordersSn'))

/** Where the shop wants it, an order that can become a sale order does so by itself. */
export function transferByItself(db: Database, ordersSn: string): boolean {
  // With the setting off, the order is not even read and the confirmation stands alone.
  if (!readBaseConfig(db).autoTransferOrderStatus) return false
  const { clientId, salerId } = readShopOrder(db, ordersSn)
  const conversion = { ordersSns: [ordersSn], clientId, salerId }
  // The conversion runs inside attempt, and one that is not reported as done gives false here.
  // accept then leaves transferWay out of its reply, and the payment stays confirmed.
  return !!attempt(db, () => toSaleOrder(db, conversion, shopItself(db))).done
}

/**
 * The update has to come first, because transferByItself reads the order again from the database
 * and must find it in toConfirm.
 */
function accept(db: Database, { id, ordersSn }: ShopOrderRow, paymentStatus: number) {
  db.update('memberOrders', id, { ownState: toConfirm, paymentStatus })
  return ok(transferByItself(db, ordersSn) ? { transferWay: TRANSFERRED } : {})
}

/**
 * Both the state and the way of paying must fit. An order in toPay that is paid by qrcodeTransfer
 * is therefore refused by the cash on delivery endpoints.
 */
const awaits = ({ state, paymentType }: ShopOrderRow, way: string) =>
  (state === toPay && paymentType === way) || refuse('订单状态已变化，请刷新后重试')

/** What was paid stays paid, so only what is still owed can change. */
function changePrices({ db, input }: Call) {
  const { ordersSn, deliveryAmount, memberOrdersDtList } = input.jsonWith<PriceChange>(
    {
      ordersSn: 'text',
      deliveryAmount: 'number',
      memberOrdersDtList: [
        { id: 'number', price: 'number', truePrice: 'number', discount: 'number' },
      ],
    },
    'ordersSn',
    'memberOrdersDtList',
  )
  const order = readShopOrder(db, ordersSn)
  // An order confirmed as cash on delivery is in toConfirm with paymentStatus 0, so its prices may
  // still change. One confirmed by QR transfer has paymentStatus 1 and is refused in the same
  // state.
  if (order.paymentStatus === 1 || ![toPay, toConfirm].some((state) => state === order.state)) {
    refuse('订单已付款或已转单，不能改价')
  }
  // The updates below go by line id alone, so this set is what keeps a call from changing lines of
  // another order.
  const known = new Set(readOrderLines(db, [order.id]).map(({ id }) => id))
  const amounts = memberOrdersDtList.flatMap(({ price, truePrice }) => [price, truePrice])
  // Zero passes, while a negative amount or a missing price fails: Number(undefined) is NaN, and
  // NaN >= 0 is false.
  if (![deliveryAmount ?? 0, ...amounts].every((amount) => Number(amount) >= 0))
    refuse('金额不正确')
  for (const { id, price, truePrice, discount } of memberOrdersDtList) {
    if (!known.has(id)) refuse('订单中没有该商品')
    db.update('memberOrderLines', id, { price, truePrice, discount })
  }
  // An amount of 0 is written, and only an omitted one leaves the stored delivery amount as it is.
  if (deliveryAmount !== undefined) db.update('memberOrders', order.id, { deliveryAmount })
  return ok()
}

function ship(call: Call) {
  const { logisticsType, shippingList } = call.input.jsonWith<Shipping>(
    { logisticsType: 'number', shippingList: [{ trackingNo: 'text', itemDesc: 'text' }] },
    'logisticsType',
    'shippingList',
  )
  const order = asked(call)
  if (order.state !== toDeliver && order.state !== toReceive) refuse('订单转为销售单后才能发货')
  // A set shipTime is what marks an order as shipped, so it is written once.
  if (order.shipTime) refuse('该订单已发货，请勿重复发货')
  // One row with a tracking number is enough, and other logistics types pass with an empty list.
  if (logisticsType === 1 && !shippingList.some(({ trackingNo }) => trackingNo)) {
    refuse('至少需要填写一条物流信息')
  }
  call.db.update('memberOrders', order.id, { shipTime: Date.now() })
  return ok()
}

const PATH = '/admin/shop/wechat/memberOrders'

export const actionEndpoints = [
  endpoint(`${PATH}/confirmPaymentQrcodeTransferIntoAccount.ac`, 'shopOrderEdit', (call) => {
    const order = asked(call)
    awaits(order, PAYMENT_TYPE.qrcodeTransfer)
    return accept(call.db, order, 1)
  }),
  endpoint(`${PATH}/confirmPaymentOffline.ac`, 'shopOrderEdit', (call) => {
    const order = asked(call)
    awaits(order, PAYMENT_TYPE.cod)
    // The money comes with the delivery, so the order moves on while paymentStatus stays 0.
    return accept(call.db, order, 0)
  }),
  // She can still pay in another way.
  endpoint(`${PATH}/refusePaymentOffline.ac`, 'shopOrderEdit', (call) => {
    const order = asked(call)
    awaits(order, PAYMENT_TYPE.cod)
    call.db.update('memberOrders', order.id, { paymentType: '' })
    return ok()
  }),
  endpoint(`${PATH}/destroyOrder.ac`, 'shopOrderEdit', (call) => {
    const { id, state } = asked(call)
    // Once an order has become a sale it is past these two states and can no longer be cancelled
    // here.
    if (state !== toPay && state !== toConfirm) refuse('订单已转单或已撤销，不能撤销')
    call.db.update('memberOrders', id, { ownState: cancelled })
    return ok()
  }),
  endpoint(`${PATH}/updateWithDeliveryPrice.ac`, 'shopOrderEdit', changePrices),
  endpoint(`${PATH}/updateOrderBusinessRemark.ac`, 'shopOrderView', ({ db, input }) => {
    const { id, businessRemark } = input.jsonWith<{ id: number; businessRemark: string }>(
      { id: 'number', businessRemark: 'text' },
      'id',
    )
    db.update('memberOrders', Number(id), { businessRemark: businessRemark ?? '' })
    return ok()
  }),
  endpoint(`${PATH}/shipping.ac`, 'shopOrderEdit', ship),

  endpoint(`${PATH}/batchTransToWholesaleOrder.ac`, 'shopOrderEdit', ({ db, input, user }) => {
    const orders = input.jsonList<TransferredOrder>({
      ordersSn: 'text',
      clientId: 'number',
      salerId: 'number',
    })
    if (orders.length === 0) refuse('请选择订单')
    // Each order is converted by its own call, so two orders of one client are not merged. A
    // refusal is not caught here, and the orders after it are not reached.
    for (const { ordersSn, clientId, salerId } of orders) {
      toSaleOrder(db, { ordersSns: [ordersSn], clientId, salerId }, user)
    }
    return ok()
  }),
]
