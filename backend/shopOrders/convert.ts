import { DeliveryServiceType } from '@/domain/documents/delivery/types'
import type { SaveOrderRequest } from '@/features/sales/types'
import { MEMBER_ORDER_STATE, PAYMENT_TYPE } from '@/features/shopOrders/types'
import { BALANCE_ACCOUNT, ONLINE_ACCOUNT } from '@/domain/documents/rules/payWays'
import { add } from '../books/amounts'
import { type ClientRow, findClient } from '../books/clients'
import { balanceAccountId, readDocument } from '../books/documents'
import { within } from '../books/scope'
import { readStock } from '../books/stock'
import { type Actor, STATE, type StoredDocument } from '../books/types'
import { saveDelivery } from '../delivery/shipping/deliveries'
import type { User } from '../frame/area'
import type { Database } from '../frame/database'
import { Refusal, refuse } from '../frame/replies'
import { agreedPrice, clientPriceTerms } from '../lines/agreedPrice'
import { saveOrder } from '../sales/saving/saveOrder'
import { paymentDefaultsOf } from '../shop/payments'
import {
  type OrderLineRow,
  readOrderLines,
  readShopOrder,
  type ShopOrderRow,
  totalOf,
} from './read'

/** Which shop orders become one sale order, and for whom. */
export interface Conversion {
  ordersSns: string[]
  /** Empty for a buyer who is no client yet. */
  clientId?: number | '' | null
  salerId?: number | null
  /** The order whose delivery the sale takes. The first, unless said. */
  deliveryOrdersSn?: string
}

/** Tells the app to offer the shop's payment settings. */
export const NEEDS_SETTINGS = 1408

/** What was paid of a sale, less what has gone back since. Unknown unless it is booked. */
export function leftOfSale(db: Database, saleId: number | null): number | undefined {
  const sql = `
    SELECT max(round(sum(realAmount + receiptFinished), 2), 0) FROM documentAmounts
    WHERE state = ${STATE.booked} AND (id = :saleId OR sourceId = :saleId)`
  return db.value<number | null>(sql, { saleId }) ?? undefined
}

/** What of her payment is to go back, which it does once. Online it is all of it. */
export function paidAmountOf(db: Database, order: ShopOrderRow): number {
  const { paymentStatus, refundedAmount, tradeSn, accountId, saleId } = order
  if (paymentStatus !== 1 || refundedAmount) return 0
  const left = accountId && !tradeSn ? leftOfSale(db, saleId) : undefined
  return Math.min(totalOf(db, order), left ?? Infinity)
}

const METHODS: Record<string, Parameters<typeof paymentDefaultsOf>[1]> = {
  [PAYMENT_TYPE.cod]: 'cod',
  [PAYMENT_TYPE.wxpay]: 'wxpay',
  [PAYMENT_TYPE.qrcodeTransfer]: 'wechatQrcode',
  [PAYMENT_TYPE.balance]: 'balance',
}

/** The `accountType` of the wallet that such money comes to by itself. Any other is taken in cash. */
const WALLETS: Record<string, number> = {
  [PAYMENT_TYPE.wxpay]: 4,
  [PAYMENT_TYPE.qrcodeTransfer]: 4,
  [PAYMENT_TYPE.alipay]: 3,
}

const CASH = 1

/**
 * An account of the shop's own that is in use and serves the warehouse's store: one of that type, or
 * any other where no money has come in.
 */
export function usualAccount(
  db: Database,
  storehouseId: number | undefined,
  { type = CASH, isPaid = false } = {},
): number | undefined {
  const accounts = `
    SELECT id FROM accounts WHERE status = 1 AND name NOT IN (:balance, :online)
      AND storeId IN (0, (SELECT storeId FROM storehouses WHERE id = :storehouseId))
      AND (accountType = :type OR NOT :isPaid)
    ORDER BY accountType = :type DESC, storeId != 0, id`
  const named = { balance: BALANCE_ACCOUNT, online: ONLINE_ACCOUNT }
  return db.value<number>(accounts, { ...named, storehouseId, type, isPaid })
}

/** The first warehouse in use that whoever converts may sell from. */
export const usualStorehouse = (db: Database, { scope }: Actor) =>
  db.value<number>(
    `SELECT id FROM storehouses WHERE status = 1 AND ${within(scope?.edit)} ORDER BY id`,
  )

/** The places that the shop has set for a way of payment, or else its usual ones. */
function defaultsOf(db: Database, order: ShopOrderRow, user: Actor) {
  const { paymentType, clientId } = order
  const storeId = findClient(db, clientId ?? undefined)?.storeId
  const method = METHODS[paymentType]
  const set = method && paymentDefaultsOf(db, method, storeId)
  const [warehouse, account] = [set?.storehouseId || undefined, set?.accountId || undefined]
  const inUse = (table: string, id?: number) =>
    id === undefined || db.get(`SELECT 1 FROM ${table} WHERE id = ? AND status = 1`, id)
  const storehouseId = warehouse ?? usualStorehouse(db, user)
  const usual = { type: WALLETS[paymentType], isPaid: paidAmountOf(db, order) > 0 }
  // What she had in hand has gone through no other account, whether the shop still offers that or not.
  const isBalance = paymentType === PAYMENT_TYPE.balance
  const accountId = isBalance
    ? balanceAccountId(db)
    : inUse('accounts', account) && (account ?? usualAccount(db, storehouseId, usual))
  if (!method && !accountId) refuse('收到这笔货款的结算账户已停用，请先启用')
  if (!inUse('storehouses', warehouse) || !accountId) {
    refuse('转单的默认仓库或结算账户已停用，请修改支付渠道设置', { statusCode: NEEDS_SETTINGS })
  }
  return { storehouseId, accountId }
}

/** What the buyers have paid, where it came in. With nothing paid, 0 where it would come in. */
function paymentsOf(db: Database, orders: ShopOrderRow[], user: Actor, client?: ClientRow) {
  const amounts = new Map<number, number>()
  for (const order of orders) {
    const { storehouseId, accountId } = defaultsOf(db, order, user)
    // Money in hand pays for nobody else: this sale takes none of it.
    const isOthers = order.paymentType === PAYMENT_TYPE.balance && order.clientId !== client?.id
    const amount = isOthers ? 0 : paidAmountOf(db, order)
    const account = (isOthers && usualAccount(db, storehouseId)) || accountId
    amounts.set(account, add(amounts.get(account) ?? 0, amount))
    if (amount) db.update('memberOrders', order.id, { accountId })
  }
  const cash = { accountName: '', combinedSn: '', type: 'cash' } as const
  const payments = [...amounts].map(([accountId, amount]) => ({ ...cash, accountId, amount }))
  const paid = payments.filter(({ amount }) => amount !== 0)
  return paid.length > 0 ? paid : payments.slice(0, 1)
}

/** What the buyers have agreed to pay, as lines of that client's sale. */
function soldLines(db: Database, ordered: OrderLineRow[], client?: ClientRow) {
  const goodsIds = ordered.map(({ goodsId }) => goodsId)
  const termsOf = clientPriceTerms(db, client, goodsIds)
  return ordered.map(({ goodsId: goodId, promotionDiscount, ...line }) => {
    const { unitId, unitQuantity, price, truePrice } = line
    const promotion = promotionDiscount == null ? undefined : { price, discount: promotionDiscount }
    const figures = agreedPrice(db, truePrice, { ...termsOf(line), promotion })
    return {
      goodId,
      unitId,
      unitQuantity,
      ...figures,
      isGift: 0 as const,
      remark: '',
      serialNos: [],
    }
  })
}

const FREIGHT_ITEM = `
  SELECT id FROM accountItems WHERE isEnable = 1 ORDER BY name = '运费' DESC, cid DESC, id`

function requestOf(db: Database, orders: ShopOrderRow[], conversion: Conversion, user: Actor) {
  const [first = refuse('请选择订单')] = orders
  const otherCost = add(...orders.map((order) => order.deliveryAmount))
  const remarks = orders.map((order) => order.businessRemark).filter(Boolean)
  const lines = readOrderLines(
    db,
    orders.map(({ id }) => id),
  )
  const client = findClient(db, Number(conversion.clientId) || undefined)
  return {
    order: {
      clientId: Number(conversion.clientId) || 0,
      clientName: '',
      depotId: defaultsOf(db, first, user).storehouseId ?? refuse('请选择仓库！'),
      salerId: conversion.salerId ?? undefined,
      businessTime: user.time ?? Date.now(),
      remark: [...new Set(remarks)].join('；'),
      otherCost,
      otherAccountItemId: otherCost ? db.value<number>(FREIGHT_ITEM) : undefined,
      wipeZero: 0,
      promotionTypeArr: [],
      promotionAmount: 0,
      couponPromotionAmount: 0,
    },
    saleGoods: soldLines(db, lines, client),
    saleCombinedPays: paymentsOf(db, orders, user, client),
  } satisfies Omit<SaveOrderRequest, 'saveType'>
}

function deliver(db: Database, sale: StoredDocument, order: ShopOrderRow): void {
  const { normal } = DeliveryServiceType
  const sql = 'SELECT id FROM deliveryCompanies WHERE deliveryType = ? ORDER BY id'
  saveDelivery(db, sale, {
    deliveryType: order.deliveryType,
    deliveryId: order.deliveryType === normal ? db.value<number>(sql, normal) : undefined,
    contact: order.consignee,
    contactNumber: order.consigneeCellphone,
    recipientProvincesId: order.provinceId,
    recipientCityId: order.cityId,
    recipientCountyId: order.countyId,
    toPoint: order.street,
  })
}

interface Attempt<Done> {
  done?: Done
  problem?: string
  statusCode?: number
}

/** A refusal takes back what the work has written, and leaves the rest of the request standing. */
export function attempt<Done>(db: Database, work: () => Done): Attempt<Done> {
  try {
    return { done: db.transaction(work) }
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    return { problem: error.message, statusCode: error.statusCode }
  }
}

/** The buyer's prices stand, whoever converts. Only the stores that she may change still hold her. */
const asShop = (user: User): User => ({ ...user, can: () => true })

/** Nobody looks at the stock here, so it must suffice even where sales may go below it. */
function checkInStock(db: Database, orders: ShopOrderRow[], storehouseId: number): void {
  const lines = readOrderLines(
    db,
    orders.map(({ id }) => id),
  )
  const stockOf = readStock(
    db,
    lines.map(({ goodsId }) => goodsId),
    storehouseId,
  )
  for (const { goodsId, goodsName } of lines) {
    const wanted = lines.filter((line) => line.goodsId === goodsId).map((line) => line.quantity)
    if (add(...wanted) > stockOf(goodsId).availableNumber)
      refuse(`【${goodsName}】库存不足，不能出售`)
  }
}

/**
 * Makes one sale order of shop orders that wait for it, with links both ways. Freight becomes other
 * cost, and what was paid its payment. One that is to be sold at once but cannot be, as stock is
 * short, stays a draft: `problem` says why.
 */
export function toSaleOrder(
  db: Database,
  conversion: Conversion,
  user: User & Actor,
  { sells = false } = {},
): { sale: StoredDocument; problem?: string } {
  const orders = conversion.ordersSns.map((ordersSn) => readShopOrder(db, ordersSn))
  const taken = orders.find((order) => order.state !== MEMBER_ORDER_STATE.toConfirm)
  if (taken) refuse(`订单${taken.ordersSn}不是待确认状态，不能转为销售单`)
  const request = requestOf(db, orders, conversion, user)
  const save = (saveType: 'insert' | 'confirm') =>
    saveOrder(db, { ...request, saveType }, asShop(user))
  const sellNow = () => {
    checkInStock(db, orders, request.order.depotId)
    return save('confirm')
  }
  const sold = sells ? attempt(db, sellNow) : {}
  const id = sold.done ?? save('insert')

  for (const { id: orderId, ordersSn } of orders) {
    db.insert('preOrders', { memberOrdersSn: ordersSn, documentId: id })
    db.update('memberOrders', orderId, { ownState: MEMBER_ORDER_STATE.toDeliver })
  }
  const { deliveryOrdersSn = orders[0]?.ordersSn } = conversion
  const source = orders.find(({ ordersSn }) => ordersSn === deliveryOrdersSn)
  deliver(db, readDocument(db, id), source ?? refuse('请选择收货地址'))
  return { sale: readDocument(db, id), problem: sold.problem }
}
