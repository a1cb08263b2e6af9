/*
 * Fetches the cloud's list of print tasks a page at a time, and empties that list. Both calls post
 * to an address built from the action's name, then hand the reply to a check together with the
 * words for a failure. Rows of a page go through `filled` with `BLANK`.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  type RowsPage,
  unlessRefused,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { PrintTask } from './taskRules'

export type TaskFilters = Partial<Pick<PrintTask, 'orderType' | 'status' | 'printerName'>>

const addressOf = (action: string) =>
  `${ServerConfig.cloudServer}/cloudprint/cloudPrintLog/zel/${action}.ac`

const BLANK: PrintTask = {
  orderType: 0,
  orderSn: '',
  printerName: '',
  param1: '',
  param2: '',
  status: 0,
  createTime: 0,
  queryParam: '',
}

export async function getCloudPrintLogList(page: number, filters: TaskFilters) {
  const reply = await diraServices.fullPathHttpPost<Envelope & RowsPage<PrintTask>>(
    addressOf('getCloudPrintLogList'),
    { page, pageSize: 20, ...filters },
  )
  // `content` stands after the spread, so these words replace any `content` that the reply
  // brought.
  const tasks = unlessRefused({ ...reply, content: '获取云打印数据失败, 请重试' })
  return pageOf(tasks, (sent) => filled(BLANK, sent))
}

export async function deleteCloudPrintLog(): Promise<void> {
  const reply = await diraServices.fullPathHttpPost<Envelope>(
    addressOf('deleteCloudPrintLog'),
    undefined,
  )
  accepted({ ...reply, content: '清空云打印数据失败, 请重试' })
}
