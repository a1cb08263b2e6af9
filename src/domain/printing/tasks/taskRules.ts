/*
 * Interprets a print task for the list: its state, the two facts that describe it, and the
 * statement or screen it leads to. `TASK_KINDS` decides by order type which labels and which
 * target there are, and a type missing there has neither. Where that table names a number key, the
 * task's own number is enough; otherwise the client is taken out of `queryParam`, which is parsed
 * anew on each call.
 */
import { OrderType } from '@/foundation/core/constants/orderType'
import { isRecord } from '@/foundation/core/keyValueStore'
import { parseJson } from '@/foundation/core/text/texts'
import type { ClientRecordDTO } from '../types'

/** A job that was sent to a cloud printer. */
export interface PrintTask {
  id?: number
  orderType: number
  orderSn: string
  printerName: string
  /** What the two mean depends on the order type. */
  param1: string
  param2: string
  status: number
  createTime: number
  /** The request, as JSON text. */
  queryParam: string
}

export const TASK_STATUS = { waiting: 1, printing: 2, printed: 3, failed: 4, cancelled: 5 } as const

export const STATUS_NAMES: Record<number, string> = {
  [TASK_STATUS.waiting]: '等待打印',
  [TASK_STATUS.printing]: '打印中',
  [TASK_STATUS.printed]: '打印成功',
  [TASK_STATUS.failed]: '打印失败',
  [TASK_STATUS.cancelled]: '已取消',
}

export const isUnfinished = ({ status }: PrintTask) =>
  status === TASK_STATUS.waiting || status === TASK_STATUS.printing

interface TaskKind {
  labels?: [first: string, second: string]
  /** The state that shows the document, and the parameter that takes its number. */
  opens?: [state: string, numberKey?: string]
}

/** The order types that the list shows. */
export const TASK_KINDS: Record<number, TaskKind> = {
  [OrderType.saleOrder]: { labels: ['客户', '仓库'], opens: ['saleDetail', 'ordersSn'] },
  [OrderType.saleReturnOrder]: {
    labels: ['客户', '仓库'],
    opens: ['saleReturnDetail', 'ordersSn'],
  },
  [OrderType.purchaseOrder]: {
    labels: ['供应商', '仓库'],
    opens: ['purchaseDetail', 'purchaseSn'],
  },
  [OrderType.purchaseReturnOrder]: {
    labels: ['供应商', '仓库'],
    opens: ['purchaseReturnDetail', 'purchaseSn'],
  },
  [OrderType.transferOrder]: {
    labels: ['调出仓库', '调入仓库'],
    opens: ['storeTransferDetail', 'orderNo'],
  },
  [OrderType.clientDebtBilling]: { labels: ['客户', '对账日期'], opens: ['clientDebtDetail'] },
  [OrderType.storeInOrder]: {
    labels: ['仓库', '入库数'],
    opens: ['storeInOrderDetail', 'orderNo'],
  },
  [OrderType.storeOutOrder]: {
    labels: ['仓库', '出库数'],
    opens: ['storeOutOrderDetail', 'orderNo'],
  },
  [OrderType.storeWoutOrder]: { opens: ['storeOutOrderEdit', 'orderNo'] },
  [OrderType.pickGoodsOrder]: {},
  [OrderType.receiptOrder]: { labels: ['客户', '收款金额'], opens: ['financeRecordDetail'] },
  [OrderType.fastReceiptOrder]: { labels: ['收款方式', '收款金额'] },
  [OrderType.eorder]: { labels: ['收件人', '收件人地址'] },
  [OrderType.packeLabelOrder]: {},
  [OrderType.packeLabelWoutOrWinStoreOrder]: {},
}

/**
 * A type without labels gives no facts. Only an empty client falls back on `noClientName`: a sale
 * order with `param1` '' and `param2` 'Main' gives "客户：Walk-in" and "仓库：Main" if that name is
 * 'Walk-in', while an empty supplier leaves its label with nothing after it.
 */
export function factsOf({ orderType, param1, param2 }: PrintTask, noClientName: string): string[] {
  const [first, second] = TASK_KINDS[orderType]?.labels ?? []
  if (!first) return []
  return [`${first}：${param1 || (first === '客户' ? noClientName : '')}`, `${second}：${param2}`]
}

/**
 * A request that is no record gives neither client nor balance, so callers must expect `client` to
 * be undefined.
 */
function requestOf({ queryParam }: PrintTask) {
  const request = parseJson(queryParam)
  const { clientRecordDTO, balance } = isRecord(request) ? request : ({} as Record<string, unknown>)
  return { client: isRecord(clientRecordDTO) ? clientRecordDTO : undefined, balance }
}

export function statementOf(task: PrintTask): ClientRecordDTO | undefined {
  const { client } = requestOf(task)
  // A number is taken as milliseconds since 1970. Anything else goes through text, so a missing
  // time makes an Invalid Date and does not throw.
  const dateOf = (time: unknown) => new Date(typeof time === 'number' ? time : String(time))
  return (
    client && {
      oppositeSideId: Number(client.oppositeSideId),
      oppositeSideName: String(client.oppositeSideName ?? ''),
      createTimeBegin: dateOf(client.createTimeBegin),
      createTimeEnd: dateOf(client.createTimeEnd),
      sidx: String(client.sidx ?? ''),
      sord: String(client.sord ?? ''),
    }
  )
}

/** Where a tap on the task's number leads. */
export function targetOf(task: PrintTask): { state: string; params: object } | undefined {
  const [page, numberKey] = TASK_KINDS[task.orderType]?.opens ?? []
  if (!page) return undefined
  const state = `eventmenu.${page}`
  // A sale order 'S1' leads to `eventmenu.saleDetail` with `{ ordersSn: 'S1' }`, and its request
  // is not parsed.
  if (numberKey) return { state, params: { [numberKey]: task.orderSn } }

  const { client, balance } = requestOf(task)
  const oppositeSideId = client?.oppositeSideId
  // A receipt carries its own number, so it has a target even when the request names no client;
  // `oppositeSideId` is then undefined.
  if (task.orderType === OrderType.receiptOrder) {
    const item = { fromState: 'clientDebtDetail', businessSn: task.orderSn, oppositeSideId }
    return { state, params: { item } }
  }
  const params = {
    oppositeSideId,
    clientName: client?.oppositeSideName,
    clientBanlance: balance ?? undefined,
  }
  // The statement's screen gets no number, only the client, so without a client there is no
  // target.
  return client && { state, params }
}
