import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  type RowsPage,
  unlessFailed,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import type { OperationRecord } from '../types'

const PATH = '/admin/inner/log/queryOrdersOperationLogs.ac'
const REVOKE = 9

type Reply = Envelope<RowsPage<OperationRecord>>

const toRecord = (sent: Sent<OperationRecord>) => filled<OperationRecord>({}, sent)

interface OperationQuery {
  startOperateTime: number
  endOperateTime: number
  /** Any part of the number. */
  orderSn: string
  sord: 'asc' | 'desc'
}

export async function getOperationRecordsList(page: number, { sord, ...body }: OperationQuery) {
  const params = { page, sidx: 'operateTime', sord }
  return pageOf(accepted(await diraServices.post<Reply>(PATH, body, { params })), toRecord)
}

/** Who revoked a document, and when. Nothing when that cannot be found out. */
export async function getOperationLogs(orderSn: string): Promise<OperationRecord | undefined> {
  const reply = await unlessFailed(
    diraServices.post<Reply>(PATH, { operateId: REVOKE, orderSn }, { ignoreError: true }),
  )
  return pageOf(reply?.object, toRecord).rows[0]
}
