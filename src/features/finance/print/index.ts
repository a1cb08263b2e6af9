/*
 * Prepares a quick receipt, real or sample, for printing. Both functions fetch first and return a
 * layout function that needs only the context, so laying out again causes no new request.
 */
import { getPreviewSample } from '@/domain/printing/api'
import type { LayOut } from '@/domain/printing/layout/receipt'
import type { PrintJob } from '@/domain/printing/types'
import { getFastReceipt, receiptOf, type ReceiptReply } from '../quickReceipt/api'
import { fastReceiptOrderPrintData } from './fastReceipt'

export async function loadReceipt(receiptSn: string, job: PrintJob): Promise<LayOut> {
  // A receipt that the job already carries is used as it is, which saves the request.
  const receipt = job.fastReceipt ?? (await getFastReceipt(receiptSn))
  return (context) => fastReceiptOrderPrintData(context, receipt)
}

export async function loadSample(): Promise<LayOut> {
  const receipt = receiptOf(await getPreviewSample<ReceiptReply>('fastReceiptOrder'))
  return (context) => fastReceiptOrderPrintData(context, receipt)
}
