import { sleep } from '@/foundation/core/time/clock'
import { withProgress } from '@/foundation/services'
import { broadcast, markStale, showAlert, toastShow } from '@/foundation/platform'
import { addPrintCounts } from '../api'
import { type BatchSummary, runBatch } from '../route/runBatch'
import { printKindOf } from '../kinds'
import type { PrintJob } from '../types'
import type { Send } from './senders'
import { untilHandedOver } from './underWay'

/** How a channel tells the user of one order and of a batch. */
interface Voice {
  tell: (message: string) => unknown
  summary: (total: number, counts: BatchSummary) => string
}

export const PRINTER_VOICE: Voice = {
  tell: toastShow,
  summary: (total, { successNumber, failNumber }) =>
    `打印数据发送完成，总共打印 「${total}」 条单据记录，成功「${successNumber}」条，失败「${failNumber}」条。`,
}

export const CLOUD_VOICE: Voice = {
  tell: showAlert,
  summary: (total, { successNumber, failNumber }) =>
    `所有数据发送完成,总共: ${total} 条,成功 ${successNumber} 条,失败 ${failNumber} 条`,
}

/** The paper is out, so a count that is lost is not worth a message. */
async function setPrintCounts(sn: string, orderType: number): Promise<void> {
  const path = printKindOf(orderType)?.countPath
  if (!path) return
  await addPrintCounts(path, sn).catch(() => undefined)
  broadcast('refreshSaleOrderPrintCounts', { sn })
}

async function printOne(sn: string, job: PrintJob, send: Send, voice: Voice) {
  const { result, message } = await untilHandedOver(job, (handedOver) => send(sn, handedOver))
  if (message) void voice.tell(message)
  if (result === 'printed') void setPrintCounts(sn, job.orderType)
  return result === 'printed'
}

async function printBatch(orderSns: string[], orderType: number, send: Send, voice: Voice) {
  const counting: Promise<void>[] = []
  const progressText = (place: number) => `正在处理第${place}条单据,请稍等····`
  const summary = await withProgress(progressText(1), (report) =>
    runBatch({
      orderSns,
      async send(orderSn) {
        const outcome = await send(orderSn)
        if (outcome.result === 'printed') counting.push(setPrintCounts(orderSn, orderType))
        return outcome
      },
      sleep,
      onProgress: (place) => report((place - 1) / orderSns.length, progressText(place)),
    }),
  )
  void Promise.all(counting).then(() => markStale('documents'))
  void showAlert(summary.refusal?.message ?? voice.summary(orderSns.length, summary))
  return summary.successNumber > 0 && !summary.refusal
}

/** Sends a job, counts each accepted order once and tells the user. Answers whether it printed. */
export async function runJob(job: PrintJob, send: Send, voice: Voice): Promise<boolean> {
  const { sn, orderType } = job
  if (typeof sn === 'string') return printOne(sn, job, send, voice)
  return sn.length > 0 && printBatch(sn, orderType, send, voice)
}
