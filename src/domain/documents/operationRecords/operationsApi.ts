import { accepted, diraServices, type Envelope, type RowsPage } from '@/foundation/core/http'
import type { OperationRecord } from '../types'

const PATH = '/admin/inner/log/queryOrdersOperationLogs.ac'
const REVOKE = 9

type Reply = Envelope<RowsPage<OperationRecord>>

interface OperationQuery {
  startOperateTime: number
  endOperateTime: number
  /** Any part of the number. */
  orderSn: string
  sord: 'asc' | 'desc'
}

export async function getOperationRecordsList(page: number, { sord, ...body }: OperationQuery) {
  const params = { page, sidx: 'operateTime', sord }
  return accepted(await diraServices.post<Reply>(PATH, body, { params }))
}

/** Who revoked a document, and when. Nothing when that cannot be found out. */
export async function getOperationLogs(orderSn: string): Promise<OperationRecord | undefined> {
  const reply = await diraServices
    .post<Partial<Reply>>(PATH, { operateId: REVOKE, orderSn }, { ignoreError: true })
    .catch(() => undefined)
  return reply?.object?.rows[0]
}
