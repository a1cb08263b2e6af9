/*
 * Books a transfer between two warehouses as one document in which each line sent becomes an
 * outgoing and an incoming one. The stock of both sides is read before booking and saved
 * afterwards under the document's id. A draft stops before that and raises nothing pending.
 */
import { bookDocument, replaceDocument } from '../../books/documents'
import { raisePending, readStock, usesStoreOut } from '../../books/stock'
import {
  type Actor,
  DIRECTION,
  type DocumentRow,
  type NewDocument,
  type NewLine,
  STATE,
} from '../../books/types'
import type { Database } from '../../frame/database'

export interface NewTransfer extends Pick<NewDocument, 'businessTime' | 'remark'> {
  outStorehouseId: number
  inStorehouseId: number
  lines: Omit<NewLine, 'direction'>[]
  isDraft?: boolean
}

/**
 * Relies on each arriving line standing directly after the line it comes from: for showOrder 4 it
 * takes the id at 3.
 */
const NAME_SOURCES = `
  UPDATE documentLines AS arriving SET sourceLineId = (
    SELECT id FROM documentLines WHERE documentId = arriving.documentId AND showOrder = arriving.showOrder - 1)
  WHERE documentId = ? AND direction > 0`

/** Each line is booked twice: it leaves one warehouse, and comes into the other at the same cost. */
export function bookTransfer(db: Database, sent: NewTransfer, actor: Actor, draft?: DocumentRow) {
  const { outStorehouseId, inStorehouseId, isDraft, businessTime, remark } = sent
  const lines = sent.lines.flatMap((line): NewLine[] => {
    // The id is cleared because one sent line turns into two, which cannot share it.
    const both = { ...line, id: undefined }
    return [
      { ...both, direction: DIRECTION.out, lineStorehouseId: outStorehouseId },
      { ...both, direction: DIRECTION.in, lineStorehouseId: inStorehouseId },
    ]
  })
  const goodsIds = [...new Set(lines.map((line) => line.goodsId))]
  // Must run before the booking, or the figures could already include this transfer.
  const before = [outStorehouseId, inStorehouseId].flatMap((storehouseId) => {
    const stockOf = readStock(db, goodsIds, storehouseId)
    return goodsIds.map((goodsId) => ({ storehouseId, goodsId, number: stockOf(goodsId).number }))
  })

  const document: NewDocument = {
    kind: 'transfer',
    storehouseId: outStorehouseId,
    businessTime,
    remark,
    lines,
    state: isDraft ? STATE.draft : STATE.booked,
    isDeferred: usesStoreOut(db) ? 1 : 0,
  }
  // An existing draft is replaced under its own id, so bookDocument runs just for a new transfer.
  if (draft) replaceDocument(db, draft, document, actor)
  const documentId = draft?.id ?? bookDocument(db, document, actor)
  db.run(NAME_SOURCES, documentId)
  if (isDraft) return documentId
  for (const row of before) db.insert('transferStockBefore', { documentId, ...row })
  raisePending(db, documentId, actor)
  return documentId
}
