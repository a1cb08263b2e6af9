import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import { getPreviewSample } from '@/domain/printing/api'
import type { LayOut } from '@/domain/printing/layout/receipt'
import { financeRecordPrintData, type PrintableReceipt } from './financeRecord'
import { sampleStatement, statementPrintData } from './statement'

type ReceiptReply = Envelope<PrintableReceipt | null | undefined>

function layOutOf(reply: ReceiptReply): LayOut {
  const receipt = accepted(reply)
  return (context) => (receipt?.clientRecord ? financeRecordPrintData(context, receipt) : [])
}

export async function loadReceipt(businessSn: string): Promise<LayOut> {
  const path = '/admin/inner/finance/banlance/record/clientRecordPrint.ac'
  const options = { ignoreError: true, params: { businessSn } }
  return layOutOf(await diraServices.post<ReceiptReply>(path, undefined, options))
}

export async function loadSampleReceipt(): Promise<LayOut> {
  return layOutOf(await getPreviewSample<ReceiptReply>('clientRecordOrder'))
}

export const layOutSampleStatement: LayOut = (context) =>
  statementPrintData(context, sampleStatement(context.now))
