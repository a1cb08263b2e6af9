/*
 * Moves goods through a door, in or out, either with the quantities a user typed for one document
 * or with all that still waits in a batch of them. Both ways resolve the asked pending document to
 * the order behind it, let passDoor book the goods, and then call sendOff, which needs the
 * document that passDoor gave back. Lines, lock version and delivery come from the order, the
 * state and the chosen staff member from the pending document. Refusals travel as exceptions,
 * which the batch catches per number.
 */
import { type Delivery, DeliveryServiceType } from '@/domain/documents/delivery/types'
import type { StoreRequest } from '@/features/stock/storeDocuments/types'
import { checkAmount, divide, multiply } from '../../books/amounts'
import { readAsked } from '../../books/documents'
import { waitingLines } from '../../books/stock'
import { STATE, type StoredDocument } from '../../books/types'
import { DELIVERY_SHAPE, readDelivery, saveDelivery } from '../../delivery/shipping/deliveries'
import { subscribeOnLeaving } from '../../delivery/shipping/waybills'
import { checkBusinessTime } from '../../documents/checks'
import type { Call } from '../../frame/area'
import type { Database } from '../../frame/database'
import { checkLockVersion, ok, Refusal, refuse } from '../../frame/replies'
import type { Shape } from '../../frame/shapes'
import { passDoor } from './book'
import { type Door, OUT } from './doors'
import { sourceOf, storeHeader } from './read'

const BATCH_LIMIT = 100

const REQUEST_SHAPE: Shape<StoreRequest> = {
  ordersSn: 'text',
  optimisticLockVersion: 'number',
  businessTime: 'number',
  remark: 'text',
  distributionUserId: 'number',
  otherCost: 'number',
  otherAccountItemId: 'number',
  orderGoods: [{ id: 'number', unitQuantity: 'number', dtRemark: 'text' }],
  goodsSerialnoList: [{ ordersDtId: 'number', serialNo: 'text', remark: 'text' }],
  orderDelivery: DELIVERY_SHAPE,
}

function readPending(call: Call, door: Door, sn: string) {
  const pending = readAsked(call, sn, door.pending)
  if (pending.state === STATE.revoked) refuse('单据已撤销')
  return { pending, order: sourceOf(call.db, pending) }
}

/** An order whose own waybill is subscribed gets no second one. Gives what a failure adds to the reply. */
function sendOff(db: Database, order: StoredDocument, done: StoredDocument, delivery: Delivery) {
  const { cainiao } = DeliveryServiceType
  const ordered = readDelivery(db, order)
  // All three conditions must hold: an order that chose cainiao but has no deliverySn yet still
  // goes on to both calls below.
  if (delivery.deliveryType === cainiao && ordered.deliveryType === cainiao && ordered.deliverySn) {
    return {}
  }
  // The delivery must be saved first, because subscribeOnLeaving is handed nothing but the number
  // of the document.
  saveDelivery(db, done, delivery)
  return subscribeOnLeaving(db, done.ordersSn)
}

function headerOf({ db, user }: Call, sent: StoreRequest) {
  const { businessTime = Date.now(), remark = '' } = sent
  checkBusinessTime(db, businessTime, user)
  // The table name goes into the SQL as it stands, so pass fixed names here; the id is bound.
  const idIn = (table: string, id?: number) =>
    db.value<number>(`SELECT id FROM ${table} WHERE id = ?`, id)
  // A missing cost counts as 0, and at 0 the account is not looked at: the document gets null.
  // With a cost of 12, an account id without a row is refused.
  const otherCost = checkAmount(db, Number(sent.otherCost ?? 0))
  return {
    businessTime,
    remark,
    otherCost,
    salerId: idIn('staff', sent.distributionUserId),
    accountItemId: otherCost
      ? (idIn('accountItems', sent.otherAccountItemId) ?? refuse('请选择账目类型'))
      : null,
  }
}

export function storeSome(call: Call, door: Door) {
  const { db, input } = call
  const sent = input.jsonWith<StoreRequest>(REQUEST_SHAPE, 'ordersSn', 'orderGoods')
  const { pending, order } = readPending(call, door, sent.ordersSn)
  // The version compared is the order's, not the pending document's. A request without one is
  // compared with the order's own.
  const version = order.optimisticLockVersion
  checkLockVersion(version, sent.optimisticLockVersion ?? version)

  const serialNos = sent.goodsSerialnoList ?? []
  const waiting = new Map(waitingLines(order, door.done).map((line) => [line.id, line]))
  const lines = sent.orderGoods.map(({ id = 0, unitQuantity, dtRemark }) => {
    // An id that matches no waiting line falls back to rate 1 and rest 0, so its quantity reaches
    // passDoor as it was sent.
    const { rate = 1, waiting: rest = 0 } = waiting.get(id) ?? {}
    // A third of a box has no exact figure: the one that was shown means all that is left.
    const isRest = unitQuantity === divide(rest, rate)
    // With 10 left at rate 3, sending back exactly divide(10, 3) stores 10, while sending 2 stores
    // 2 × 3 = 6. A missing quantity becomes 0.
    return {
      lineId: id,
      quantity: isRest ? rest : multiply(Number(unitQuantity) || 0, rate),
      remark: dtRemark ?? '',
      serialNos: serialNos.filter((row) => row.ordersDtId === id).map((row) => row.serialNo),
    }
  })
  const header = headerOf(call, sent)
  const done = passDoor(call, door, order, lines, header)
  // Kept on the pending document because storeWhole later reads salerId from there for what
  // remains. Without a known staff member the earlier choice stays.
  if (header.salerId) db.update('documents', pending.id, { salerId: header.salerId })
  for (const { ordersDtId = 0, serialNo, remark } of serialNos) {
    const goodsId = waiting.get(ordersDtId)?.goodsId
    const sql = 'INSERT OR REPLACE INTO serialNoRemarks VALUES (?, ?, ?)'
    // The waiting lines were read before passDoor, so a line that has just been stored in full
    // still gives its goods here.
    if (door !== OUT && goodsId && remark) db.run(sql, goodsId, serialNo, remark)
  }
  const failure = sent.orderDelivery && sendOff(db, order, done, sent.orderDelivery)
  return { ...ok(storeHeader(call, door, done)), ...failure }
}

/** Stores these main units of an order's lines, with the order's own delivery. */
export function storeLines(
  call: Call,
  door: Door,
  order: StoredDocument,
  lines: { lineId: number; quantity: number }[],
  distributionUserId: number | null,
): void {
  const done = passDoor(call, door, order, lines, { salerId: distributionUserId })
  sendOff(call.db, order, done, readDelivery(call.db, order))
}

/** Stores all that waits of each document. Gives the numbers that were refused, each with its reason. */
export function storeWhole(call: Call, door: Door, sns: string[]): [string, string][] {
  const { db } = call
  if (sns.length === 0) refuse(`请选择需要${door.noun}的单据！`)
  // The limit counts the numbers as sent, repeats included, though repeats are dropped further
  // down.
  if (sns.length > BATCH_LIMIT) refuse(`批量${door.noun}单据数量不能大于${BATCH_LIMIT},请减少`)

  function storeOne(sn: string): void {
    const { pending, order } = readPending(call, door, sn)
    const lines = waitingLines(order, door.done).map(({ id, waiting }) => ({
      lineId: id,
      quantity: waiting,
    }))
    storeLines(call, door, order, lines, pending.salerId)
  }

  // Each number runs in a transaction of its own, so a refusal leaves the documents before it
  // stored. Any other error ends the batch with the remaining numbers untried.
  return [...new Set(sns)].flatMap((sn): [string, string][] => {
    try {
      db.transaction(() => storeOne(sn))
      return []
    } catch (error) {
      if (error instanceof Refusal) return [[sn, error.message]]
      throw error
    }
  })
}
