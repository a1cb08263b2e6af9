/*
 * Builds picking tasks, reads and searches their lines, and saves picks against them. A task
 * stores only line ids and the quantities asked for. Everything else is read anew from the orders,
 * so a task follows later changes to them. Two remainders limit a pick, the task's own and the
 * order's, and colleagues may lower the second at any time. With store-out, savePicks has to run
 * first, as storePicksOut works from the map it returns.
 */
import type { NewTaskLine, PickingRequest, TaskLine } from '@/features/stock/picking/types'
import { groupBy, uniqueArray } from '@/foundation/core/collections/collections'
import { add, multiply } from '../../books/amounts'
import { readAsked } from '../../books/documents'
import { checkMayChange } from '../../books/scope'
import { waitingLines } from '../../books/stock'
import { STATE } from '../../books/types'
import type { Call } from '../../frame/area'
import { Refusal, refuse } from '../../frame/replies'
import { OUT } from '../storeDocuments/doors'
import { storeLines } from '../storeDocuments/save'
import { ORDER_KINDS, type PickableLine, readLines, restOf, skuOf } from './lines'
import { askedConditions, type Conditions, number, ORDER_CONDITIONS, text, time } from './orders'

export const LINE_LIMIT = 1000

const SENT_LINE = { orderSn: 'text', goodsSn: 'text', relatedDtId: 'number' } as const

export function buildTask(call: Call): number {
  const { db, input, user } = call
  type Request = { pickingTaskDts: NewTaskLine[] }
  const { pickingTaskDts: sent } = input.jsonWith<Request>(
    { pickingTaskDts: [{ ...SENT_LINE, pendingQuantity: 'number' }] },
    'pickingTaskDts',
  )
  if (sent.length === 0) refuse('请选择拣货单据')
  if (sent.length > LINE_LIMIT) refuse(`一次拣货最多选择${LINE_LIMIT}种商品，请重新选择！`)
  // Each line is checked by itself against what is left, so one line sent twice, as 3 and 3 of 5,
  // would pass both checks.
  if (uniqueArray(sent, 'relatedDtId').length < sent.length) refuse('商品行重复')

  // The task is inserted before its lines are checked, so a refusal further down has to undo the
  // whole call.
  const taskId = db.insert('pickingTasks', { userId: user.id })
  const rest = restOf(db)
  for (const [orderSn, ofOrder] of groupBy(sent, (line) => line.orderSn ?? '')) {
    const { id: documentId, state } = readAsked(call, orderSn, ...ORDER_KINDS)
    if (state === STATE.revoked) refuse(`${orderSn}已撤销`)
    const lines = new Map(readLines(db, [documentId]).map((line) => [line.id, line]))
    for (const { relatedDtId, goodsSn, pendingQuantity } of ofOrder) {
      const line = lines.get(Number(relatedDtId))
      const quantity = Number(pendingQuantity)
      // Written as a negation so that NaN, which a missing quantity becomes, is refused too.
      if (!(quantity > 0)) refuse('拣货数量必须大于0')
      // A line that is gone, one that now holds other goods, and one with less left than asked for
      // all get the same answer. The separate !line also covers a request without goodsSn, where
      // both sides are undefined.
      if (line?.goodsSn !== goodsSn || !line || quantity > line[rest]) {
        refuse(`${orderSn}的待拣数量已变化，请刷新后重新选择`)
      }
      db.insert('pickingTaskLines', { taskId, documentId, lineId: line.id, quantity })
    }
  }
  return taskId
}

/** A task is its maker's own. */
function ownTask({ db, user }: Call, taskId?: number): number {
  const sql = 'SELECT id FROM pickingTasks WHERE id = ? AND userId = ?'
  // Another user's task gets the same refusal as one that does not exist.
  return db.value<number>(sql, taskId, user.id) ?? refuse('拣货任务不存在')
}

interface StoredTaskLine extends Pick<
  TaskLine,
  'id' | 'orderSn' | 'clientName' | 'longitude' | 'latitude'
> {
  documentId: number
  state: number
  lineId: number
  quantity: number
  /**
   * Counts this task line's picks only, whereas picked on a PickableLine counts those of all
   * tasks.
   */
  picked: number
}

/** A line that has left its order since is no longer in the task. */
function readTask({ db }: Call, taskId: number) {
  const stored = db.all<StoredTaskLine>(
    `SELECT line.*, state, ordersSn AS orderSn, coalesce(clientName, '') AS clientName, longitude, latitude,
      (SELECT round(total(quantity), 6) FROM picks WHERE taskLineId = line.id) AS picked
    FROM pickingTaskLines AS line JOIN documents ON documents.id = documentId
    LEFT JOIN clients ON clients.id = documents.clientId
    LEFT JOIN clientPositions ON clientPositions.clientId = documents.clientId
    WHERE taskId = ? ORDER BY line.id`,
    taskId,
  )
  const orderIds = uniqueArray(stored.map(({ documentId }) => documentId))
  const lines = new Map(readLines(db, orderIds).map((line) => [line.id, line]))
  return stored.flatMap((task) => {
    const line = lines.get(task.lineId)
    // This unpicked is the task's own remainder: 5 asked for less 3 picked is 2. The order's
    // remainder stays apart, as line.unpicked.
    return line ? { ...task, line, unpicked: add(task.quantity, -task.picked) } : []
  })
}

/**
 * What is pending is the smaller of the task's and the order's remainder: a task with 5 open on a
 * line that has 2 left shows 2.
 */
export function taskLines(call: Call): TaskLine[] {
  const rest = restOf(call.db)
  return readTask(call, ownTask(call, call.input.number('pickingTaskId'))).map(
    ({ line, ...task }) => {
      const { id, orderSn, clientName, longitude, latitude } = task
      const { spuId, goodsName, imgUrl, storageLocationNames } = line
      return {
        id,
        orderSn,
        clientName,
        longitude,
        latitude,
        relatedDtId: line.id,
        ...skuOf(line),
        spuId,
        goodsName,
        imgUrl,
        storageLocationNames,
        // A colleague may have picked from the same order meanwhile.
        pendingQuantity: Math.min(task.unpicked, line[rest]),
        pickedQuantity: task.picked,
      }
    },
  )
}

/**
 * depotId looks at the warehouse of the single line, so one order may match in part. A clientId of
 * 0 finds orders without a client.
 */
const CONDITIONS: Conditions = {
  ...ORDER_CONDITIONS,
  businessTimeBegin: [time, 'source.businessTime >= $'],
  businessTimeEnd: [time, 'source.businessTime < $'],
  orderSn: [text, 'instr(lower(source.ordersSn), $) OR instr(lower(own.ordersSn), $)'],
  depotId: [number, 'lineStorehouseId = $'],
  storeId: [number, 'source.storeId = $'],
  clientId: [number, 'coalesce(source.clientId, 0) = $'],
  handlerId: [number, 'source.handlerId = $'],
  salerId: [number, 'source.salerId = $'],
}

const OF_SALES: Conditions = {
  status: [number, 'source.state = $'],
  distributionUserId: [number, 'source.id IN (SELECT documentId FROM picks WHERE userId = $)'],
}

/**
 * Status is 2 when nothing of the order waits any more. Otherwise it is 1 if something has been
 * stored out and 0 if nothing has: 1 waiting and 1 out gives 1.
 */
const OF_STORE_DOCUMENTS: Conditions = {
  status: [
    number,
    `$ = (SELECT CASE WHEN NOT total(waiting) THEN 2 ELSE total(storedOut) > 0 END
      FROM pickableLines WHERE documentId = source.id)`,
  ],
  distributionUserId: [number, 'own.salerId = $'],
}

/** A line matches when any of these does. */
const GOODS_TEXTS: Conditions = {
  goodsName: [text, 'instr(lower(originalName), $)'],
  goodsSn: [text, 'instr(lower(goodsSn), $)'],
  barCode: [
    text,
    'EXISTS (SELECT 1 FROM goodsUnits WHERE goodsId = goods.id AND instr(lower(barCode), $))',
  ],
  specsKey: [text, 'instr(lower(specs || substr(name, length(originalName) + 1)), $)'],
}

/**
 * Conditions on the order must all hold, while one match among the goods texts is enough. Their
 * values are merged into one set of parameters, so no name may occur in both groups.
 */
export function matchingLineIds(call: Call, hasStoreDocuments: boolean): number[] {
  const { db, input } = call
  const taskId = ownTask(call, input.number('pickingTaskId'))
  const own = hasStoreDocuments ? OF_STORE_DOCUMENTS : OF_SALES
  const orders = askedConditions(input, { ...CONDITIONS, ...own })
  const goods = askedConditions(input, GOODS_TEXTS, 'OR')
  // With store documents, own is the pendingOut document that serves the order, so an order
  // without one matches nothing. The unary + keeps SQLite from using an index on kind for this
  // term.
  const isOwn = hasStoreDocuments
    ? "own.sourceId = source.id AND +own.kind = 'pendingOut'"
    : 'own.id = source.id'
  // SQLite keeps the order of tables in a CROSS JOIN, so the search starts from the task's few
  // lines. The brackets around the goods conditions keep their OR from escaping the AND before it.
  const sql = `
    SELECT DISTINCT task.id FROM pickingTaskLines AS task
    CROSS JOIN documentLines AS line ON line.id = lineId CROSS JOIN goods ON goods.id = line.goodsId
    CROSS JOIN documents AS source ON source.id = task.documentId CROSS JOIN documents AS own ON ${isOwn}
    WHERE taskId = :taskId AND ${orders.where} AND (${goods.where}) ORDER BY task.id`
  const found = db.all<{ id: number }>(sql, { taskId, ...orders.values, ...goods.values })
  return found.map(({ id }) => id)
}

interface SavedLine {
  orderSn: string
  /**
   * The line as it was before this save. storePicksOut compares its waiting figure with the
   * quantity picked.
   */
  line: PickableLine
  quantity: number
}

/** Records the picks, and gives them by order. */
export function savePicks(call: Call, { storesOut = false } = {}) {
  const { db, input, user } = call
  const { pickingOrder, pickingOrderDts: sent } = input.jsonWith<PickingRequest>(
    {
      pickingOrder: { pickingTaskId: 'number' },
      pickingOrderDts: [{ ...SENT_LINE, quantity: 'number' }],
    },
    'pickingOrder',
    'pickingOrderDts',
  )
  const taskId = ownTask(call, pickingOrder.pickingTaskId)
  if (sent.length === 0) refuse('请选择要拣的商品')
  if (uniqueArray(sent, 'relatedDtId').length < sent.length) refuse('商品行重复')

  // Remainders are read once, before any insert, and are not lowered in the loop. That is why a
  // line may be sent only once.
  const byLine = new Map(readTask(call, taskId).map((task) => [task.lineId, task]))
  // One row covers the whole save, even when it spans several orders.
  const pickingOrderId = db.insert('pickingOrders', { taskId })
  const picks = sent.map(({ relatedDtId, ...pick }): SavedLine => {
    // Either the line was not in this task, or it has left its order since.
    const task =
      byLine.get(Number(relatedDtId)) ?? refuse(`${pick.orderSn}的商品已变化，请核对后重新拣货`)
    const { orderSn, documentId, line } = task
    const quantity = Number(pick.quantity)
    if (!(quantity > 0)) refuse('拣货数量必须大于0')
    // With store documents it is the store-out that finds out whether the order still waits.
    if (task.state === STATE.revoked && !storesOut) refuse(`${orderSn}已撤销`)
    // The task's own remainder is always a limit. The order's is one only without store-out: with
    // it, 5 picked of an order that has already left pass here, and storing out then refuses that
    // order alone.
    if (quantity > Math.min(task.unpicked, storesOut ? Infinity : line.unpicked)) {
      refuse(`${orderSn}的【${line.goodsName}】拣货数量不能大于待拣数量`)
    }
    const row = { pickingOrderId, documentId, quantity }
    db.insert('picks', { ...row, taskLineId: task.id, lineId: line.id, userId: user.id })
    return { orderSn, line, quantity }
  })
  // Grouped by the order number read from the database, not by the one that was sent.
  const byOrder = groupBy(picks, ({ orderSn }) => orderSn)
  // The right to change each order is checked after the inserts, so a refusal here too must undo
  // them.
  for (const orderSn of byOrder.keys()) checkMayChange(user, readAsked(call, orderSn))
  return byOrder
}

/** Each order leaves by itself. The picks of one that cannot stay saved. */
export function storePicksOut(call: Call, picks: Map<string, SavedLine[]>) {
  function storeOut(orderSn: string, ofOrder: SavedLine[]) {
    const order = readAsked(call, orderSn)
    // Waiting amounts by line in the main unit, as the order stands now.
    const waiting = new Map(waitingLines(order).map((line) => [line.id, line.waiting]))
    // At a rate of 3, one piece left is shown as 0.333333, and 0.333333 * 3 is only 0.999999. When
    // the quantity equals the figure shown, the waiting amount of 1 is taken instead. Any other
    // quantity is multiplied by the rate.
    const lines = ofOrder.map(({ line, quantity }) => ({
      lineId: line.id,
      // A third of a box has no exact figure: the one that was shown means all that is left.
      quantity:
        (quantity === line.waiting && waiting.get(line.id)) || multiply(quantity, line.rate),
    }))
    storeLines(call, OUT, order, lines, call.user.id)
  }

  return [...picks].flatMap(([orderSn, ofOrder]) => {
    try {
      // A transaction for each order, so one that is refused halfway takes back its own changes
      // and leaves the others alone.
      call.db.transaction(() => storeOut(orderSn, ofOrder))
      return []
    } catch (error) {
      // Only a refusal becomes a row of the result. Any other error goes on and fails the whole
      // call.
      if (error instanceof Refusal) return { orderSn, tipsMessage: error.message }
      throw error
    }
  })
}
