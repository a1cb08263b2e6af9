import type { ReturnGood, SaveReturnRequest } from '@/features/sales/types'
import { add } from '../../books/amounts'
import { findGoods } from '../../books/catalogue/read'
import {
  checkBatchesNamed,
  type CheckedLine,
  checkNoneStopped,
  checkStock,
  toLine,
} from '../../documents/orderLines'
import {
  bookDocument,
  comingBack,
  findDocument,
  readDocument,
  replaceDocument,
} from '../../books/documents'
import {
  DIRECTION,
  type NewDocument,
  STATE,
  type StoredDocument,
  type StoredLine,
} from '../../books/types'
import { checkBusinessTime, paymentsOf, readForChange } from '../../documents/checks'
import { awaitsMoney, withCollected } from '../../documents/trades'
import { rooms, type User } from '../../frame/area'
import type { Database } from '../../frame/database'
import { refuse } from '../../frame/replies'
import { checkLinesKept } from './keptLines'
import { withAllowedPrices } from './priceRights'
import { amountOf, pointsOfReturn, type Sale, settlePromotions, withDiscounts } from '../promotions'
import { checkHeader, clientOf } from './saveOrder'

/**
 * The type of goods that go out to the client. Goods of any other type count as coming back.
 */
const EXCHANGE = 1

declare module '../../frame/area' {
  interface Area {
    /** A room that gives a sale's money back in its own way refuses to pay it out again. */
    checkPayout?(db: Database, saleId: number, payout: number): void
  }
}

const isExchange = (line: CheckedLine) => line.direction === DIRECTION.out

const toReturnLine = (db: Database, good: ReturnGood, stored?: StoredDocument) => ({
  ...toLine(db, good, stored, good.type === EXCHANGE ? DIRECTION.out : DIRECTION.in),
  copiedLineId: good.copyTimeStamp,
})

/** Goods come back into a batch, and a serial number only while a client has it. */
function checkReturned(db: Database, lines: CheckedLine[]): void {
  checkBatchesNamed(db, lines)
  const seen = new Set<string>()
  for (const { goodsId, serialNos } of lines) {
    for (const serialNo of serialNos) {
      const sql = 'SELECT 1 FROM soldSerialNos WHERE goodsId = ? AND serialNo = ?'
      // A number given twice in one request would pass the query both times, so the ones already
      // met are kept here. The goods are part of the key because a serial number is looked up
      // together with them.
      const key = `${goodsId} ${serialNo}`
      if (seen.has(key) || !db.get(sql, goodsId, serialNo)) {
        refuse(`序列号${serialNo}未售出、未出库或已退回`)
      }
      seen.add(key)
    }
  }
}

/** Points pay for the exchange goods, and what comes back undoes its part of what its sale did to hers. */
function amountsOf(
  db: Database,
  exchange: Sale,
  {
    lines,
    returned,
    source,
  }: Record<'lines' | 'returned', CheckedLine[]> & {
    source?: StoredDocument
  },
) {
  // Points are undone against the source only if that sale is booked and belongs to this same
  // client. Otherwise pointsOf gets no sale for what comes back.
  const isHers = source?.state === STATE.booked && source.clientId === exchange.client?.id
  const pointsOf = (some: CheckedLine[], sale?: StoredDocument) =>
    pointsOfReturn(db, exchange.client, some, sale)
  // Swapped for the same goods, they earn nothing twice, and give back nothing that was spent on them.
  const comesBack = comingBack(lines)
  // Both terms are reckoned without a sale. What comingBack leaves out is thus counted here, and
  // what it keeps is counted against the source in scoreChange.
  const ofSwapped = pointsOf(returned) - pointsOf(comesBack)
  const [otherCost, wipeZero] = [Number(exchange.order.otherCost), Number(exchange.order.wipeZero)]
  const { promotionAmount, scoreChange } = settlePromotions(db, exchange)
  // Above 0 when more comes back than goes out: 100 returned against 30 in exchange gives 70.
  const totalAmount = add(amountOf(returned), -amountOf(exchange.lines))
  const trueTotalAmount = add(totalAmount, promotionAmount)
  // The absolute amount is used so that other costs raise, and the wiped part lowers, what changes
  // hands in either direction. With 70, a cost of 5 and 1 wiped off, due is 74. needAmount is then
  // -74, a payout, and would be 74 if the exchange goods were the dearer by 70. An even exchange
  // falls on the payout side.
  const due = add(Math.abs(trueTotalAmount), otherCost, -wipeZero)
  if (due < 0) refuse('抹零金额不可大于单据金额')
  return {
    totalAmount,
    trueTotalAmount,
    otherCost,
    wipeZero,
    promotionAmount,
    scoreChange: scoreChange + ofSwapped + pointsOf(comesBack, isHers ? source : undefined),
    needAmount: trueTotalAmount < 0 ? due : add(-due),
  }
}

/** The sale whose goods come back, whatever has become of it, and whoever brings them. */
function sourceOf(db: Database, key: string | number | null | undefined) {
  // Without a key, or with the key of another kind of document, the return simply has no source.
  // It is not refused for that.
  const sale = key ? findDocument(db, key) : undefined
  return sale?.kind === 'sale' ? readDocument(db, sale.id) : undefined
}

function toDocument(db: Database, request: SaveReturnRequest, user: User, stored?: StoredDocument) {
  // Whatever promotion the request names is dropped before the order reaches the checks and the
  // settling of promotions.
  const order = { ...request.order, promotionId: undefined }
  const isDraft = request.saveType !== 'confirm'
  const storehouseId = order.depotId
  if (request.saleGoods.length === 0) refuse('请选择商品！')
  checkHeader(db, order)
  checkBusinessTime(db, order.businessTime, user, stored)

  const client = clientOf(db, order, user)
  // The sale named in the request wins. If it names none, a stored draft keeps the source it had.
  const source = sourceOf(db, order.sourceSn || stored?.sourceId)
  // What she has bought can still come back.
  if (client && client.status !== 1 && client.id !== source?.clientId) refuse('该客户已停用')
  // 1 is for money the client pays, -1 for money paid out to her, which is how needAmount is
  // signed too. Only money coming in may be online.
  const sign = order.payOrCharge ? 1 : -1
  const terms = { storehouseId, isDraft, sign, isOnline: sign > 0 } as const
  const payments = withCollected(db, paymentsOf(db, request.saleCombinedPays, terms), stored)
  const sent = request.saleGoods.map((good) => toReturnLine(db, good, stored))
  // Goods that are no longer sold can still come back.
  checkNoneStopped(sent.filter(isExchange), stored)
  const lines = withAllowedPrices(db, sent, user, 'wholesaleRejectOrder')
  if (stored) checkLinesKept(stored, lines, user)
  const exchange = withDiscounts(db, lines.filter(isExchange))
  const returned = lines.filter((line) => !isExchange(line))
  const sale = { order, client, lines: exchange, stored }
  const amounts = amountsOf(db, sale, { lines, returned, source })
  // A draft may still hold money that does not add up, serial numbers that were not sold or goods
  // out of stock. These count only on confirming.
  if (!isDraft) {
    const paid = add(...payments.map(({ amount }) => amount))
    // Money paid out is negative here, so -70 reaches the rooms as a payout of 70. A return
    // without a source has no sale to ask about.
    if (source && paid < 0) {
      rooms.forEach((room) => room.checkPayout?.(db, source.id, -paid))
    }
    // With no client there is no account to carry a difference, so the money must match exactly.
    if (!client && paid !== amounts.needAmount) refuse('匿名客户实收合计应等于单据合计')
    checkReturned(db, returned)
    checkStock(db, { lines: exchange, storehouseId, action: '换货' })
  }

  return {
    ...amounts,
    kind: 'saleReturn',
    state: isDraft || payments.some(awaitsMoney) ? STATE.draft : STATE.booked,
    businessTime: order.businessTime,
    clientId: client?.id,
    storehouseId,
    salerId: order.salerId || user.id,
    sourceId: source?.id ?? null,
    accountItemId: order.otherCost ? order.otherAccountItemId : null,
    remark: order.remark,
    lines,
    payments,
  } satisfies NewDocument
}

const OF_LOAD = 'SELECT returnId FROM returnedStoreOuts WHERE storeOutId = :loadId'

/**
 * Gathers the goods that came back under the sale or the store-out, and marks those noted for the
 * store-out. The return at hand counts whatever its state, as it may still be a draft that awaits
 * money. Exchange goods have a negative direction and stay out.
 */
const CAME_BACK = `
  SELECT goodsId, quantity, documentId IN (${OF_LOAD}) AS isOfLoad
  FROM documents CROSS JOIN documentLines ON documentId = documents.id
  WHERE documents.id IN (${OF_LOAD} UNION SELECT id FROM documents WHERE sourceId = :saleId)
    AND kind = 'saleReturn' AND (state = 2 OR documents.id = :id) AND direction > 0`

/**
 * What left with a store-out comes back once. A return of the same sale that names no store-out may be of
 * any, as long as enough has left.
 */
function checkStillOut(db: Database, { id, lines }: StoredDocument): void {
  const loadSql = 'SELECT storeOutId FROM returnedStoreOuts WHERE returnId = ?'
  const loadId = db.value<number>(loadSql, id)
  // A return that is not noted for a store-out has no limit here.
  if (!loadId) return
  const load = readDocument(db, loadId)
  if (load.state === STATE.revoked) refuse('出库单已撤销，商品未出库，不能退货')

  const sale = readDocument(db, load.sourceId ?? 0)
  type Back = Pick<StoredLine, 'goodsId' | 'quantity'> & { isOfLoad: 0 | 1 }
  const back = db.all<Back>(CAME_BACK, { id, loadId, saleId: sale.id })
  // The same goods may stand on several lines, so the sums go by goods and not by line.
  for (const goodsId of new Set(load.lines.map((line) => line.goodsId))) {
    const sum = <Line extends { goodsId: number }>(some: Line[], of: (line: Line) => number) =>
      add(...some.filter((line) => line.goodsId === goodsId).map(of))
    // Exchange lines would count as negative, so they are cut off at 0.
    const own = sum(lines, ({ direction, quantity }) => Math.max(direction * quantity, 0))
    // The larger of two excesses: returns of this store-out over what it carried, and all returns
    // of the sale over what has left. With 5 back of the 4 carried, and 8 back of the 10 that
    // left, these are 1 and -2, so one is too many.
    const tooMany = Math.max(
      add(
        sum(back, ({ isOfLoad, quantity }) => isOfLoad * quantity),
        -sum(load.lines, ({ quantity }) => quantity),
      ),
      add(
        sum(back, ({ quantity }) => quantity),
        -sum(sale.lines, ({ outNumber }) => outNumber),
      ),
    )
    // An excess in goods that this return does not bring back is no reason to stop it.
    if (own === 0 || tooMany <= 0) continue
    const { name, unit } = findGoods(db, goodsId) ?? {}
    // The sums already include this return, so its own quantity less the excess is what it may
    // still bring: 2 with an excess of 1 leaves 1.
    refuse(`【${name}】在该出库单中还可退${Math.max(add(own, -tooMany), 0)}${unit}，不能多退`)
  }
}

/** Saves a return as a draft, or completes it. Gives its id. */
export function saveReturn(db: Database, request: SaveReturnRequest, user: User): number {
  const stored = readForChange(db, request.order, 'saleReturn')
  if (stored && stored.state !== STATE.draft) refuse('该退货单已不是草稿，不能重复保存')
  const document = toDocument(db, request, user, stored)
  if (stored) replaceDocument(db, stored, document, user)
  // A draft keeps its id when it is replaced. Only a new return is booked here.
  const id = stored?.id ?? bookDocument(db, document, user)
  // A draft that is opened again no longer names it.
  const noting = `
    INSERT OR IGNORE INTO returnedStoreOuts
    SELECT ?, id FROM documents WHERE ordersSn = ? AND kind = 'storeOut'`
  // If no store-out has that number, the select gives no row and nothing is noted.
  db.run(noting, id, request.order.outOrderSn)
  // Has to follow both writes, since it reads the lines and the note from the database.
  if (request.saveType === 'confirm') checkStillOut(db, readDocument(db, id))
  return id
}
