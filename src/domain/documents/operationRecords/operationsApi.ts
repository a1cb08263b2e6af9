import { accepted, diraServices, type Envelope, type RowsPage } from '@/foundation/core/http'
import type { OperationRecord } from '../types'

const PATH = '/admin/inner/log/queryOrdersOperationLogs.ac'
const REVOKE = 9

type Reply = Envelope<Partial<RowsPage<OperationRecord>> | null>

interface OperationQuery {
  startOperateTime: number
  endOperateTime: number
  /** Any part of the number. */
  orderSn: string
  sord: 'asc' | 'desc'
}

export async function getOperationRecordsList(page: number, { sord, ...body }: OperationQuery) {
  const params = { page, sidx: 'operateTime', sord }
  const found = accepted(await diraServices.post<Reply>(PATH, body, { params }))
  const rows = (found?.rows ?? []).map((row, index) => ({
    ...row,
    key: row.id ?? `${page}-${index}`,
  }))
  return { rows, total: found?.total ?? 0 }
}

/** Who revoked a document, and when. Nothing when that cannot be found out. */
export async function getOperationLogs(orderSn: string): Promise<OperationRecord | undefined> {
  const reply = await diraServices
    .post<Partial<Reply>>(PATH, { operateId: REVOKE, orderSn }, { ignoreError: true })
    .catch(() => undefined)
  return reply?.object?.rows?.[0]
}
