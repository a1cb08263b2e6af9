import type { Database } from '../frame/database'
import type { Actor } from './types'

export const OPERATION = {
  draft: { operateId: 1, operateText: '保存草稿' },
  book: { operateId: 2, operateText: '开单' },
  change: { operateId: 3, operateText: '修改单据' },
  storeOut: { operateId: 4, operateText: '出库' },
  remark: { operateId: 5, operateText: '修改备注' },
  storeIn: { operateId: 6, operateText: '入库' },
  delete: { operateId: 8, operateText: '删除草稿' },
  revoke: { operateId: 9, operateText: '撤销' },
} as const

/** Who booked the document of the row at hand. A draft may have been begun by somebody else. */
export const BOOKED_BY = `coalesce((SELECT userId FROM operationRecords
  WHERE orderSn = ordersSn AND operateId = ${OPERATION.book.operateId}), handlerId)`

/** When it was booked. Its business time may be a draft's, or another day's. */
export const BOOKED_AT = `coalesce((SELECT operateTime FROM operationRecords
  WHERE orderSn = ordersSn AND operateId = ${OPERATION.book.operateId}), documents.createTime)`

/** Who has last had the document in hand. */
export const lastOperator = (db: Database, orderSn: string) =>
  db.value<number>(
    'SELECT userId FROM operationRecords WHERE orderSn = ? ORDER BY id DESC',
    orderSn,
  )

export function recordOperation(
  db: Database,
  orderSn: string,
  operation: keyof typeof OPERATION,
  { id: userId, time: operateTime = Date.now() }: Actor,
): void {
  db.insert('operationRecords', { orderSn, ...OPERATION[operation], userId, operateTime })
}
