/*
 * Loads a client's receipt or a sample and gives back a layout function, which makes the paper
 * once it is handed a print context. A real receipt comes from the printing endpoint where that
 * tells an amount, and is otherwise put together from the ledger and several lookups. Both paths
 * and the sample receipt end in layOutOf, which decides whether there is anything to print.
 */
import { accepted, diraServices, type Envelope, unlessFailed } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { getAccountFinder } from '@/domain/accounts/api'
import { getStaffNames } from '@/domain/company/api'
import { getBalance } from '@/domain/ledger/api'
import { getWithOrders } from '@/domain/ledger/moneyApi'
import type { MoneyReference } from '@/domain/ledger/partyKind'
import { getPreviewSample } from '@/domain/printing/api'
import type { LayOut } from '@/domain/printing/layout/receipt'
import { financeRecordPrintData, type PrintableReceipt } from './financeRecord'
import { CLIENT } from '../partyKind'
import { sampleStatement, statementPrintData } from './statement'

/** A receipt that does not tell its amount is no receipt. */
function layOutOf(sent?: Sent<PrintableReceipt> | null): LayOut {
  const { clientRecord, ...receipt } = sent ?? {}
  const realAmount = clientRecord?.realAmount
  // Only a missing amount gives empty paper; an amount of 0 still prints.
  if (realAmount == null) return () => []
  // Puts the checked amount back in, so the type now guarantees a number.
  const printable = { ...receipt, clientRecord: { ...clientRecord, realAmount } }
  return (context) => financeRecordPrintData(context, printable)
}

/** The receipt as its own page reads it. */
async function readReceipt(reference: MoneyReference): Promise<Sent<PrintableReceipt>> {
  const { oppositeSideId: id } = reference
  // The reads do not depend on each other and run together. If one rejects here, the whole receipt
  // does.
  const [{ record, orders }, client, banlance, finder, handlers] = await Promise.all([
    getWithOrders(CLIENT, reference),
    unlessFailed(CLIENT.read(id)),
    unlessFailed(getBalance(CLIENT, id)),
    getAccountFinder(),
    getStaffNames(),
  ])
  const clientRecord = {
    ...record,
    oppositeSideName: client?.name,
    handlerName: handlers.get(record.handlerId),
    accountName: finder.accountOf(record.accountId)?.name,
    businessItemName: finder.accountItemOf(record.businessItem)?.name,
  }
  return { clientRecord, receiptWholesales: orders, banlance }
}

export async function loadReceipt(businessSn: string, oppositeSideId?: number): Promise<LayOut> {
  const path = '/admin/inner/finance/banlance/record/clientRecordPrint.ac'
  const options = { ignoreError: true, params: { businessSn } }
  const sent = accepted(
    await diraServices.post<Envelope<PrintableReceipt>>(path, undefined, options),
  )
  // The second reading needs the client's id. Without one, or with 0, the first reply is used as
  // it is, and gives empty paper if it has no amount.
  if (sent?.clientRecord?.realAmount != null || !oppositeSideId) return layOutOf(sent)
  return layOutOf(await readReceipt({ businessSn, oppositeSideId }))
}

export async function loadSampleReceipt(): Promise<LayOut> {
  return layOutOf(accepted(await getPreviewSample<Envelope<PrintableReceipt>>('clientRecordOrder')))
}

/**
 * Dated from the context, so the sample's period ends at the context's `now`.
 */
export const layOutSampleStatement: LayOut = (context) =>
  statementPrintData(context, sampleStatement(context.now))
