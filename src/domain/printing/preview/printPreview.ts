/*
 * Opens the preview window for a print job, or for a template filled with sample data. Both
 * exported functions pass a fetch that is already running to one helper, which waits under a
 * spinner and opens the window only if data came back.
 */
import { RequestError } from '@/foundation/core/http'
import { defineWindow, toastShow, withSpinner } from '@/foundation/platform'
import { isExpressSheet } from '../kinds'
import { getFirstSheet } from '../parcels/expressSheets'
import { getPrintData, getSampleData, type PrintData } from '../source/printData'
import type { PrintJob, PrintTemplate } from '../types'

const openPreview = defineWindow(() => import('./PrintPreview.vue'))

async function preview(
  building: Promise<PrintData | undefined>,
  failure: string,
  isSample: boolean,
) {
  try {
    const data = await withSpinner(building)
    if (data) await openPreview({ data, isSample })
  } catch (error) {
    // Only a failed request ends in a toast; other errors reach the caller.
    if (!(error instanceof RequestError)) throw error
    toastShow(failure)
  }
}

/** Shows the paper of a job; of a batch, that of its first order. */
export async function printPreview(job: PrintJob): Promise<void> {
  if (isExpressSheet(job.orderType)) return preview(getFirstSheet(job), '数据加载异常', false)
  // Both 'A' and ['A', 'B'] give 'A' here; an empty list opens nothing.
  const [first] = [job.sn].flat()
  if (first) await preview(getPrintData(first, job), '数据加载异常', false)
}

export function previewTemplate(template: PrintTemplate): Promise<void> {
  return preview(getSampleData(template), '获取打印数据异常！', true)
}
