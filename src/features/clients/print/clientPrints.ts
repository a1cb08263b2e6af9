import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { getPreviewSample } from '@/domain/printing/api'
import type { LayOut } from '@/domain/printing/layout/receipt'
import { financeRecordPrintData, type PrintableReceipt } from './financeRecord'
import { sampleStatement, statementPrintData } from './statement'

/** A receipt that does not tell its amount is no receipt. */
function layOutOf(reply: Sent<Envelope<PrintableReceipt>>): LayOut {
  const { clientRecord, ...receipt } = accepted(reply) ?? {}
  const realAmount = clientRecord?.realAmount
  if (realAmount == null) return () => []
  const printable = { ...receipt, clientRecord: { ...clientRecord, realAmount } }
  return (context) => financeRecordPrintData(context, printable)
}

export async function loadReceipt(businessSn: string): Promise<LayOut> {
  const path = '/admin/inner/finance/banlance/record/clientRecordPrint.ac'
  const options = { ignoreError: true, params: { businessSn } }
  return layOutOf(await diraServices.post<Envelope<PrintableReceipt>>(path, undefined, options))
}

export async function loadSampleReceipt(): Promise<LayOut> {
  return layOutOf(await getPreviewSample<Envelope<PrintableReceipt>>('clientRecordOrder'))
}

export const layOutSampleStatement: LayOut = (context) =>
  statementPrintData(context, sampleStatement(context.now))
