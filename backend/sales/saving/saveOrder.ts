import type { OrderHeader, SaveOrderRequest } from '@/features/sales/types'
import { add } from '../../books/amounts'
import { type ClientRow, readClient } from '../../books/clients'
import { bookDocument, readDocument, replaceDocument, returnsOf } from '../../books/documents'
import { raisePending, storeOut, usesStoreOut, waitingLines } from '../../books/stock'
import { type NewDocument, type Payment, STATE, type StoredDocument } from '../../books/types'
import { checkBusinessTime, isAmount, paymentsOf, readForChange } from '../../documents/checks'
import { awaitsMoney, withCollected } from '../../documents/trades'
import { requireRight, type User } from '../../frame/area'
import type { Database } from '../../frame/database'
import { refuse } from '../../frame/replies'
import { readSetting } from '../../frame/settings'
import { staffById } from '../../session/staff'
import { checkLinesKept } from './keptLines'
import { withAllowedPrices } from './priceRights'
import { amountOf, isAsSold, type Sale, settlePromotions, withDiscounts } from '../promotions'
import {
  checkNoneStopped,
  checkSerialNosSound,
  checkStock,
  toLine,
} from '../../documents/orderLines'

/** Why a sold order cannot be changed, if so. */
export function whyNotEditable(db: Database, order: StoredDocument): string | undefined {
  if (order.state === STATE.revoked) return '该销售单已撤销，不允许修改'
  if (order.state === STATE.draft) return '草稿单无需改单，请直接编辑'
  const hasReturns = returnsOf(db, order.id).length > 0
  return hasReturns ? '该销售单已有退货，不允许修改' : undefined
}

/**
 * Gives undefined when nothing is stored, and a draft as it stands. A sold order passes only if it
 * is still editable, is sent as a confirmed edit and keeps its storehouse.
 */
function readSaved(db: Database, request: SaveOrderRequest): StoredDocument | undefined {
  const { order, saveType, isOrderEdit } = request
  const stored = readForChange(db, order, 'sale')
  if (!stored || stored.state === STATE.draft) return stored

  const objection = whyNotEditable(db, stored)
  if (objection) refuse(objection)
  if (!isOrderEdit || saveType !== 'confirm') refuse('该销售单已出售，不能重复保存')
  if (order.depotId !== stored.storehouseId) refuse('改单不允许修改仓库')
  // Receipts already settled against the order tie it to its client. She is compared by id, so a
  // request that gives only her name is refused too.
  if (stored.receiptFinished !== 0 && order.clientId !== stored.clientId) {
    refuse('该销售单已有核销收款，不允许更换客户')
  }
  return stored
}

export function checkHeader(db: Database, order: OrderHeader): void {
  // SQL cannot bind a table name as a parameter, so it goes into the text; only the literals below
  // are passed.
  const has = (table: string, id: number | undefined) =>
    db.get(`SELECT 1 FROM ${table} WHERE id = ?`, id) !== undefined
  // Other cost and wipe-zero may be negative, so only their size is checked; the promotion amount
  // is checked with its sign.
  const amounts = [Math.abs(order.otherCost), Math.abs(order.wipeZero), order.promotionAmount]
  if (!amounts.every(isAmount)) refuse('单据金额不正确')
  if (order.salerId && !has('staff', order.salerId)) refuse('销售员不存在')
  if (order.otherCost && !has('accountItems', order.otherAccountItemId)) refuse('请选择账目类型')
}

/** A draft may still be in the name of a colleague who has left: whoever sells it names another. */
function checkSaler(db: Database, { salerId }: OrderHeader, held?: StoredDocument): void {
  // Keeping the salesperson of a sold order passes even if he has been disabled since. checkHeader
  // has already refused an id without a staff row.
  if (!salerId || salerId === held?.salerId) return
  if (!staffById(db, salerId).isEnabled) refuse('该销售员已停用，请重新选择')
}

/** None for an order that names nobody. */
export function clientOf(
  db: Database,
  order: Partial<OrderHeader>,
  user: User,
): ClientRow | undefined {
  // An id wins over a typed name.
  if (order.clientId) return readClient(db, order.clientId)
  const clientName = order.clientName?.trim()
  if (!clientName) return undefined
  // A colleague may have put her on file since the name was typed.
  const knownId = db.value<number>('SELECT id FROM clients WHERE clientName = ?', clientName)
  if (knownId) return readClient(db, knownId)
  // A new client needs both the setting and the user's right. Drafts come through here too, so
  // saving a draft can already add her.
  if (!Number(readSetting(db, 'orderAllowAddCustomer'))) refuse('客户不存在，请先新增客户')
  requireRight(user, 'clientAdd')
  const clientItem = db.value<number>('SELECT max(id) FROM clientItems WHERE sysType != 0')
  const client = { clientName, clientItem, userId: user.id, createTime: Date.now() }
  return readClient(db, db.insert('clients', client))
}

/**
 * Goods of 100 with a coupon of 10 and points worth 5 come to 85; another cost of 5 and a
 * wipe-zero of 0.5 make 89.5 to be paid.
 */
function amountsOf(db: Database, sale: Sale) {
  const [otherCost, wipeZero] = [Number(sale.order.otherCost), Number(sale.order.wipeZero)]
  const promotions = settlePromotions(db, sale)
  const { couponPromotionAmount, promotionAmount } = promotions
  if (
    couponPromotionAmount &&
    promotionAmount &&
    Number(readSetting(db, 'notUsePointsWithCoupons'))
  ) {
    refuse('当前订单仅支持选择一个优惠活动')
  }
  const totalAmount = amountOf(sale.lines)
  // Promotions worth more than the goods bring the total to 0, not below, so they never pay
  // towards the other cost.
  const trueTotalAmount = Math.max(add(totalAmount, -couponPromotionAmount, -promotionAmount), 0)
  const needAmount = add(trueTotalAmount, otherCost, -wipeZero)
  if (needAmount < 0) refuse('抹零金额不可大于单据金额')
  return { ...promotions, totalAmount, trueTotalAmount, otherCost, wipeZero, needAmount }
}

/**
 * When 100 is needed and receipts have settled 60, raising what was paid from 40 to 50 is refused,
 * as 110 exceeds 100. Leaving it at 40 or lowering it passes.
 */
function checkPaid({ client, stored }: Sale, needAmount: number, payments: Payment[]): void {
  const paid = add(...payments.map((payment) => payment.amount))
  if (!client && paid !== needAmount) refuse('匿名客户实收合计应等于单据合计')
  // What was overpaid from the start, or settled by receipts, is in her balance.
  const isMore = stored?.state === STATE.booked && paid > stored.realAmount
  if (isMore && add(paid, stored.receiptFinished) > needAmount) {
    refuse('改单后实收金额与原单实际收款(含核销收款及在线支付收款)之和不能大于改单后总应收金额')
  }
}

/**
 * Drafts are priced and totalled like sales. A confirmed sale with a payment that still awaits
 * money is kept as a draft, but its isDeferred is already set as for a sale.
 */
function toDocument(db: Database, request: SaveOrderRequest, user: User, stored?: StoredDocument) {
  const { order, saleGoods } = request
  const isSale = request.saveType === 'confirm'
  // Set only for a sold order, so what is excused below for being unchanged is not excused for a
  // draft.
  const held = stored?.state === STATE.booked ? stored : undefined
  if (saleGoods.length === 0) refuse('请选择商品！')
  checkHeader(db, order)
  checkBusinessTime(db, order.businessTime, user, stored)

  const client = clientOf(db, order, user)
  // A stopped client may stay on the order she already bought, but cannot be put on another.
  if (client && client.status !== 1 && client.id !== held?.clientId) refuse('该客户已停用')
  const terms = { storehouseId: order.depotId, isDraft: !isSale, isOnline: true, held }
  const payments = withCollected(db, paymentsOf(db, request.saleCombinedPays, terms), stored)
  const sent = saleGoods.map((good) => toLine(db, good, stored))
  checkNoneStopped(sent, stored)
  const priced = withAllowedPrices(db, sent, user)
  if (stored) checkLinesKept(stored, priced, user)
  // Compared before discounts are applied; only an order that is as it was sold hands its stored
  // version to withDiscounts.
  const isSame = isAsSold({ order, client, lines: priced, stored })
  const lines = withDiscounts(db, priced, isSame ? stored : undefined)
  const sale = { order, client, lines, stored }
  const amounts = amountsOf(db, sale)
  // A draft may be saved with a disabled salesperson, the wrong payment or too little stock; these
  // count once it is sold.
  if (isSale) {
    checkSaler(db, order, held)
    checkPaid(sale, amounts.needAmount, payments)
    checkStock(db, { lines, storehouseId: order.depotId, held })
  }

  return {
    ...amounts,
    kind: 'sale',
    state: isSale && !payments.some(awaitsMoney) ? STATE.booked : STATE.draft,
    isDeferred: held?.isDeferred ?? (isSale && usesStoreOut(db) ? 1 : 0),
    businessTime: order.businessTime,
    clientId: client?.id,
    storehouseId: order.depotId,
    salerId: order.salerId || user.id,
    accountItemId: order.otherCost ? order.otherAccountItemId : null,
    promotionId: order.promotionId || null,
    pickUpTime: Number(order.pickUpTime) || null,
    promotionDiscount: order.promotionDiscount,
    remark: order.remark,
    lines,
    payments,
  } satisfies NewDocument
}

/** Saves a draft, sells it or a new order, or changes a sold one. Gives the order's id. */
export function saveOrder(db: Database, request: SaveOrderRequest, user: User): number {
  const stored = readSaved(db, request)
  const document = toDocument(db, request, user, stored)
  // Must come before the replacement, while the stored lines can still be compared with the new
  // ones.
  if (stored?.state === STATE.booked) checkSerialNosSound(db, stored, document.lines)
  if (stored) replaceDocument(db, stored, document, user)
  const id = stored?.id ?? bookDocument(db, document, user)
  // Each save starts afresh: a store-out asked for earlier is dropped unless this request asks
  // again.
  db.run('DELETE FROM storeOutsOnPayment WHERE documentId = ?', id)
  if (!document.isDeferred) return id
  if (request.isWout) requireRight(user, 'storeOutOrderApproval')
  // A deferred draft is a confirmed order waiting for its money, so the wish for a store-out is
  // only noted here.
  if (document.state === STATE.draft) {
    if (request.isWout) db.insert('storeOutsOnPayment', { documentId: id })
    return id
  }

  raisePending(db, id, user)
  // Read after raisePending, so that waitingLines judges the order as that call left it.
  const sold = readDocument(db, id)
  if (request.isWout && waitingLines(sold).length > 0) storeOut(db, sold, user)
  return id
}
