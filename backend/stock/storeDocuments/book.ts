import { add } from '../../books/amounts'
import { documentsMadeFrom, readDocument, revokeDocument } from '../../books/documents'
import { checkMayChange } from '../../books/scope'
import { readSerialNos, waitingLines, waitingSerialNos } from '../../books/stock'
import {
  type DocumentRow,
  type NewDocument,
  STATE,
  type StoredDocument,
  type StoredLine,
} from '../../books/types'
import { checkIncoming, checkNoneLacking, checkSerialNosSound } from '../../documents/orderLines'
import type { Call } from '../../frame/area'
import type { Database } from '../../frame/database'
import { refuse } from '../../frame/replies'
import { type Door, OUT } from './doors'
import { sourceOf } from './read'

const SERIAL_NO_LENGTH = 32

/** Of one line of the order, in main units. Without `serialNos` those that the order names go along. */
interface Handed {
  lineId: number
  quantity: number
  remark?: string
  serialNos?: string[]
}

type WaitingLine = ReturnType<typeof waitingLines>[number]

const nameOf = (db: Database, { goodsId }: StoredLine) =>
  db.value<string>('SELECT name FROM goods WHERE id = ?', goodsId) ?? ''

/**
 * The books know a serial number as sold, bought or moved by its order. So one that is first named
 * at the door is written onto the order's line too, in place of one that has not passed. Gives the
 * rows that this adds.
 */
function bindSerialNos(
  db: Database,
  door: Door,
  order: StoredDocument,
  line: WaitingLine,
  { quantity, serialNos }: Handed,
) {
  if (!serialNos) return []
  const name = nameOf(db, line)
  if (new Set(serialNos).size < serialNos.length) refuse('序列号不能重复')
  if (serialNos.length > quantity) refuse(`【${name}】的序列号数量不能超过${door.noun}数量`)
  const named = waitingSerialNos(db, line)
  const fresh = serialNos.filter((serialNo) => !named.includes(serialNo))
  if (fresh.some((serialNo) => !serialNo || serialNo.length > SERIAL_NO_LENGTH)) {
    refuse(`序列号长度不能够超过${SERIAL_NO_LENGTH}`)
  }
  if (door === OUT) {
    const free = readSerialNos(db, line.goodsId, line.lineStorehouseId)
    const gone = fresh.find((serialNo) => !free.includes(serialNo))
    if (gone) refuse(`序列号${gone}不在该仓库中或已出售`)
  } else if (fresh.length > 0) {
    if (line.sourceLineId) refuse(`序列号${fresh[0]}不在已调出的商品中`)
    checkIncoming(db, [{ ...line, serialNos: fresh, goods: { name, batchEnable: 0, isOnSale: 1 } }])
  }

  const stillWaiting = Math.floor(add(line.waiting, -quantity))
  const replaced = named.filter((serialNo) => !serialNos.includes(serialNo)).slice(stillWaiting)
  const arriving = order.lines.filter(({ sourceLineId }) => sourceLineId === line.id)
  return [line, ...arriving].flatMap(({ id: lineId }) => {
    for (const serialNo of replaced) {
      db.run('DELETE FROM documentSerialNos WHERE lineId = ? AND serialNo = ?', lineId, serialNo)
    }
    const rows = fresh.map((serialNo) => ({ lineId, serialNo }))
    for (const row of rows) db.insert('documentSerialNos', row)
    return rows
  })
}

/** Books a store-out or store-in of these lines of an order, within what is pending. */
export function passDoor(
  { db, user }: Pick<Call, 'db' | 'user'>,
  door: Door,
  order: StoredDocument,
  asked: Handed[],
  header: Partial<NewDocument> = {},
): StoredDocument {
  const { noun } = door
  if (order.state === STATE.revoked) refuse('单据已撤销')
  const waiting = new Map(waitingLines(order, door.done).map((line) => [line.id, line]))
  if (waiting.size === 0) refuse(`该单据没有待${noun}的商品`)
  if (new Set(asked.map(({ lineId }) => lineId)).size < asked.length) refuse('商品行重复')
  const lines = asked
    .filter(({ quantity }) => quantity !== 0)
    .map((handed) => {
      const ordered = order.lines.find(({ id }) => id === handed.lineId)
      const name = ordered ? `【${nameOf(db, ordered)}】` : '单据中有商品'
      const line = waiting.get(handed.lineId) ?? refuse(`${name}已无需${noun}`)
      if (!(handed.quantity > 0)) refuse(`${noun}数量不能小于0`)
      if (handed.quantity > line.waiting) {
        refuse(`${name}${noun}数量不能大于待${noun}数量`)
      }
      return { ...line, handed }
    })
  if (lines.length === 0) refuse(`请输入${noun}数量`)

  const bound = lines.flatMap((line) => bindSerialNos(db, door, order, line, line.handed))
  const quantities = new Map(lines.map(({ id, handed }) => [id, handed.quantity]))
  const details = new Map(lines.map(({ id, handed }) => [id, handed]))
  const documentId = door.handOver(db, order, user, quantities, { header, details })
  for (const row of bound) db.insert('serialNosBoundAtDoor', { documentId, ...row })
  return readDocument(db, documentId)
}

/** The completed returns of a sale's goods. One that was made from a store-out may be another client's. */
export const goodsReturnsOf = (db: Database, saleId: number) =>
  db.all<DocumentRow>(
    `SELECT * FROM documentAmounts WHERE +kind = 'saleReturn' AND state = 2 AND id IN (
      SELECT id FROM documents WHERE sourceId = :saleId
      UNION SELECT returnId FROM returnedStoreOuts JOIN documents ON id = storeOutId
      WHERE sourceId = :saleId)`,
    { saleId },
  )

/**
 * What has come back cannot wait to leave as well. A return made from a store-out is of that load. Any
 * other of the same sale may be of each load, as long as enough remains stored out.
 */
function checkNotReturned(db: Database, storeOut: StoredDocument, sale: StoredDocument): void {
  const madeFrom = 'SELECT 1 FROM returnedStoreOuts WHERE returnId = ? AND storeOutId = ?'
  const returns = goodsReturnsOf(db, sale.id).map(({ id, ordersSn }) => ({
    ordersSn,
    isOfThisLoad: db.get(madeFrom, id, storeOut.id) !== undefined,
    lines: readDocument(db, id).lines.filter(({ direction }) => direction > 0),
  }))
  const short = storeOut.lines.flatMap(({ goodsId }) => {
    const ofGoods = (line: StoredLine) => line.goodsId === goodsId
    const cameBack = returns.flatMap(({ lines }) => lines.filter(ofGoods))
    const returned = add(...cameBack.map(({ quantity }) => quantity))
    const left = add(...sale.lines.filter(ofGoods).map(({ outNumber }) => outNumber))
    return returned > left ? goodsId : []
  })
  const inTheWay = returns.filter(
    ({ isOfThisLoad, lines }) =>
      isOfThisLoad || lines.some(({ goodsId }) => short.includes(goodsId)),
  )
  if (inTheWay.length === 0) return
  refuse(`请先撤销关联的退货单：${inTheWay.map(({ ordersSn }) => ordersSn).join('、')}`)
}

/** Its goods wait again. Those of a transfer come back only while they have not been stored in. */
export function takeBack({ db, user }: Call, door: Door, document: StoredDocument): void {
  checkMayChange(user, document)
  revokeDocument(db, document, user)
  db.run(
    `DELETE FROM documentSerialNos WHERE (lineId, serialNo) IN (
      SELECT lineId, serialNo FROM serialNosBoundAtDoor WHERE documentId = ?)`,
    document.id,
  )
  checkSerialNosSound(db, document)
  const source = sourceOf(db, document)
  const { id, kind, lines } = source
  // An editor that is open on the order does not know of this.
  db.run('UPDATE documents SET optimisticLockVersion = optimisticLockVersion + 1 WHERE id = ?', id)
  if (door !== OUT) {
    checkNoneLacking(db, Number(document.storehouseId), document.lines)
    return
  }
  if (kind === 'sale') checkNotReturned(db, document, source)

  const leftOf = (lineId: number) => lines.find((line) => line.id === lineId)?.outNumber ?? 0
  if (lines.some((line) => line.sourceLineId && line.inNumber > leftOf(line.sourceLineId))) {
    refuse('调出的商品已入库，请先撤销对应的入库单')
  }
  if (lines.some(({ outNumber }) => outNumber > 0)) return
  for (const pending of documentsMadeFrom(db, id, 'pendingIn')) {
    revokeDocument(db, pending, { id: user.id })
  }
}
