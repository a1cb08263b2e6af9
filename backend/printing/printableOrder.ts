/*
 * Gathers what a sale order or a return needs on paper. The stored document is found and the
 * user's right checked first; then the order detail is read and enriched with the client's
 * balance, the goods' units and the attributes.
 */
import type { PrintableOrder } from '@/domain/printing/types'
import { findClient } from '../books/clients'
import { readDocument } from '../books/documents'
import type { DocumentRow } from '../books/types'
import { numbersAsSeenBy } from '../clients/read'
import { type Call, requireRight } from '../frame/area'
import { readUnits } from '../books/catalogue/read'
import { type Database, IN_LIST } from '../frame/database'
import { readOrderDetail } from '../sales/readOrder'

/** What the client's earlier documents come to. */
function balanceBefore(db: Database, { clientId, businessTime, id }: DocumentRow) {
  // The pair puts documents of the same time in order of their ids: document 8 counts document 7
  // of the same moment, but neither itself nor 9. SQLite's total() gives 0 where there are no
  // rows, while sum() would give null.
  const sql = `
    SELECT round(total(needAmount - realAmount), 6) FROM documentAmounts
    WHERE clientId = ? AND state = 2 AND (businessTime, id) < (?, ?)`
  return db.value<number>(sql, clientId, businessTime, id)
}

function readAttributes(db: Database, spuIds: number[]) {
  const sql = `SELECT id, attributes FROM spus WHERE id ${IN_LIST}`
  const rows = db.all<{ id: number; attributes: string }>(sql, JSON.stringify(spuIds))
  return new Map<number, Record<string, string>>(
    rows.map((row) => [row.id, JSON.parse(row.attributes)]),
  )
}

/** A sale order or a return, for a user who may print it. */
export function printableDocument({ db, user }: Call, ordersSn: string) {
  // The document is read before the right is checked, because its kind decides which right is
  // needed.
  const stored = readDocument(db, ordersSn, 'sale', 'saleReturn')
  requireRight(user, stored.kind === 'sale' ? 'wholesaleOrderPrint' : 'wholesaleRejectOrderPrint')
  return stored
}

export function readPrintableOrder(call: Call, ordersSn: string): PrintableOrder {
  const { db, user, origin } = call
  const stored = printableDocument(call, ordersSn)
  const detail = readOrderDetail(db, stored, user)
  // An order may have no client. The phone, the earlier balance and the extra data are then left
  // undefined.
  const client = findClient(db, stored.clientId ?? undefined)
  const unitsOf = readUnits(
    db,
    detail.orderGood.map((line) => line.goodId),
  )
  const attributes = readAttributes(
    db,
    detail.orderGood.map((line) => line.spuId),
  )
  return {
    ...detail,
    order: {
      ...detail.order,
      cellPhone: client && numbersAsSeenBy(user, client).cellphone,
      beforeBalance: client && balanceBefore(db, stored),
      orderURL: `${origin}/brd/static/view#/offlineOrderDetail?sn=${ordersSn}`,
    },
    orderGood: detail.orderGood.map((line) => ({
      ...line,
      units: unitsOf(line.goodId).map(({ unitName, rate, main }) => ({ unitName, rate, main })),
      mainUnitPrice: unitsOf(line.goodId)[0]?.salePrice ?? 0,
      attributes: attributes.get(line.spuId) ?? {},
    })),
    extraData: client && { banlance: client.balance, score: client.score },
  }
}
