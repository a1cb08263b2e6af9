/*
 * Reads a stored money document for display or correction: the record itself, the orders it
 * settled, and its pictures. `readReceiptWithOrders` combines the first two, and the document's id
 * is the key throughout.
 */
import type { MoneyRecord, OpenOrder, ReceiptWithOrders } from '@/domain/ledger/types'
import type { AttachedPicture } from '@/foundation/services/attachments/types'
import { readDocument } from '../../books/documents'
import type { Database } from '../../frame/database'
import { refuse } from '../../frame/replies'
import { RECORD_COLUMNS } from '../../ledger/ledger'

export const readMoneyDocument = (db: Database, key: string | number) =>
  readDocument(db, key, 'receipt', 'refund', 'deposit')

export function readMoneyRecord(db: Database, id: number): MoneyRecord {
  // `payOrCharge` is 1 for a refund and 0 otherwise, since SQLite returns comparisons as numbers.
  const sql = `
    SELECT ${RECORD_COLUMNS}, optimisticLockVersion, kind = 'refund' AS payOrCharge,
      clientName AS oppositeSideName, accountItems.name AS businessItemName,
      (SELECT accountId FROM documentPayments WHERE documentId = record.id) AS accountId
    FROM documentAmounts AS record JOIN clients ON clients.id = clientId
    JOIN accountItems ON accountItems.id = accountItemId WHERE record.id = ?`
  return db.get<MoneyRecord>(sql, id) ?? refuse('单据不存在或已被删除')
}

/** What it settled of an order that has since been revoked is money in the client's hand. */
export function readReceiptWithOrders(db: Database, id: number): ReceiptWithOrders {
  // Adds this receipt's own share back to what the order has open, giving the most a correction
  // could settle. With 40 left after a share of 200, that is 240. Rounding removes the noise of
  // binary fractions.
  const sql = `
    SELECT ordersSn, businessTime, needAmount AS finalAmount, amount AS receiptAmount,
      round(receiptRemain + amount, 6) AS receiptRemain
    FROM documentSettlements CROSS JOIN documentAmounts ON id = orderId
    WHERE documentId = ? AND state = 2 ORDER BY businessTime, id`
  return { clientRecord: readMoneyRecord(db, id), receiptWholesales: db.all<OpenOrder>(sql, id) }
}

/**
 * Pictures come in the order in which they were attached.
 */
export function readRecordPictures(db: Database, documentId: number): AttachedPicture[] {
  const sql = `
    SELECT imgId, url AS imgUrl FROM documentImages JOIN pictures ON pictures.id = imgId
    WHERE documentId = ? ORDER BY documentImages.id`
  return db.all(sql, documentId)
}
