import { sleep } from '@/foundation/core/time/clock'
import { withProgress } from '@/foundation/services'
import { broadcast, markStale, showAlert, toastShow } from '@/foundation/platform'
import { addPrintCounts } from '../api'
import { type BatchSummary, runBatch } from '../route/runBatch'
import { printKindOf } from '../kinds'
import type { PrintJob } from '../types'
import type { Send } from './senders'
import type { PrintOutcome } from './connection'
import { type Attempt, untilHandedOver } from './underWay'

/** How a channel tells the user of one order and of a batch. */
interface Voice {
  tell: (message: string) => unknown
  summary: (total: number, counts: BatchSummary) => string
  /** A printer may never answer, so a batch's progress can be put away. */
  closable: boolean
}

export const PRINTER_VOICE: Voice = {
  tell: toastShow,
  summary: (total, { successNumber, failNumber }) =>
    `打印数据发送完成，总共打印 「${total}」 条单据记录，成功「${successNumber}」条，失败「${failNumber}」条。`,
  closable: true,
}

export const CLOUD_VOICE: Voice = {
  tell: showAlert,
  summary: (total, { successNumber, failNumber }) =>
    `所有数据发送完成,总共: ${total} 条,成功 ${successNumber} 条,失败 ${failNumber} 条`,
  closable: false,
}

/** The paper is out, so a count that is lost is not worth a message. */
async function setPrintCounts(sn: string, orderType: number): Promise<void> {
  const path = printKindOf(orderType)?.countPath
  if (!path) return
  await addPrintCounts(path, sn).catch(() => undefined)
  broadcast('refreshSaleOrderPrintCounts', { sn })
}

/** What takes a job's orders. Nothing when its printer cannot be reached. */
type Connect = () => Promise<Send | undefined>

async function printOne(
  sn: string,
  { orderType }: PrintJob,
  attempt: Attempt,
  connect: Connect,
  voice: Voice,
): Promise<PrintOutcome> {
  const sending = connect().then((send) => send?.(sn, true))
  const outcome = await untilHandedOver(attempt, sending)
  if (!outcome) return 'unreachable'
  if (outcome.message) void voice.tell(outcome.message)
  if (outcome.result !== 'printed') return 'failed'
  void setPrintCounts(sn, orderType)
  return 'printed'
}

async function printBatch(
  orderSns: string[],
  { orderType }: PrintJob,
  connect: Connect,
  voice: Voice,
): Promise<PrintOutcome> {
  const counting: Promise<void>[] = []
  const progressText = (place: number) => `正在处理第${place}条单据,请稍等····`
  const summary = await withProgress(
    progressText(1),
    async (report) => {
      const send = await connect()
      if (!send) return undefined
      return runBatch({
        orderSns,
        async send(orderSn, isLast) {
          const outcome = await send(orderSn, isLast)
          if (outcome.result === 'printed') counting.push(setPrintCounts(orderSn, orderType))
          return outcome
        },
        sleep,
        onProgress: (place) => report((place - 1) / orderSns.length, progressText(place)),
      })
    },
    { closable: voice.closable },
  )
  if (!summary) return 'unreachable'
  void Promise.all(counting).then(() => markStale('documents'))
  void showAlert(summary.refusal?.message ?? voice.summary(orderSns.length, summary))
  return summary.successNumber > 0 && !summary.refusal ? 'printed' : 'failed'
}

/** Sends a job, counts each accepted order once and tells the user. */
export async function runJob(
  job: PrintJob,
  attempt: Attempt,
  connect: Connect,
  voice: Voice,
): Promise<PrintOutcome> {
  const { sn } = job
  if (typeof sn === 'string') return printOne(sn, job, attempt, connect, voice)
  return sn.length > 0 ? printBatch(sn, job, connect, voice) : 'failed'
}
