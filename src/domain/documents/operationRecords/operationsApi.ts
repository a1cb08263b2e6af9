/*
 * Reads operation logs from one paged endpoint, either as a filtered list or as the single record
 * of a document's revocation.
 */
import {
  diraServices,
  pageOf,
  type RequestOptions,
  type RowsPage,
  unlessFailed,
  unlessRefused,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import type { OperationRecord } from '../types'

const PATH = '/admin/inner/log/queryOrdersOperationLogs.ac'
const REVOKE = 9

interface OperationQuery {
  startOperateTime: number
  endOperateTime: number
  /** Any part of the number. */
  orderSn: string
  sord: 'asc' | 'desc'
}

async function readRecords(body: object, options: RequestOptions) {
  const reply = await diraServices.post<RowsPage<OperationRecord>>(PATH, body, options)
  return pageOf(unlessRefused(reply), (sent) => filled<OperationRecord>({}, sent))
}

/**
 * The sort direction travels in the URL with the page, while the other filters form the body,
 * which is why `sord` is split off.
 */
export const getOperationRecordsList = (page: number, { sord, ...body }: OperationQuery) =>
  readRecords(body, { params: { page, sidx: 'operateTime', sord } })

/** Who revoked a document, and when. Nothing when that cannot be found out. */
export async function getOperationLogs(orderSn: string): Promise<OperationRecord | undefined> {
  // A page without rows gives `undefined` as well, so the caller cannot tell a failure from a
  // document without such a record.
  const found = unlessFailed(readRecords({ operateId: REVOKE, orderSn }, { ignoreError: true }))
  return (await found)?.rows[0]
}
