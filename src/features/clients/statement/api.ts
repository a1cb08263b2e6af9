import {
  getUserConfig,
  saveOrUpdateUserConfig,
} from '@/foundation/core/commonDataInterface/userConfig'
import { getCustomFields } from '@/foundation/core/commonDataInterface/customFields'
import { accepted, diraServices, type Envelope, RequestError } from '@/foundation/core/http'
import { isRecord } from '@/foundation/core/keyValueStore'
import { parseJson } from '@/foundation/core/text/texts'
import type { LedgerQuery } from '@/domain/ledger/api'
import { ClientDebtShareTemps, ClientDebtShareTempsDefaultBtns } from './catalogue'
import type { Statement, StatementToPrint } from './types'

const EXPORT_CONFIG = 'clientRecord.exportConfig'
const PDF_TIMEOUT = 120_000

async function getExportSettings(): Promise<string[]> {
  const config = parseJson(await getUserConfig(EXPORT_CONFIG, { device: null }))
  const keys = isRecord(config) && config.showItemList
  return Array.isArray(keys) && keys.length ? keys.map(String) : ClientDebtShareTempsDefaultBtns
}

export const saveExportSettings = (showItemList: string[]) =>
  saveOrUpdateUserConfig(EXPORT_CONFIG, { showItemList }, { device: null })

/** The saved fields of both templates, and the export settings. */
export async function getTemplateSettings() {
  const [customTempFields, exportTempConfig] = await Promise.all([
    getCustomFields({ types: ClientDebtShareTemps.map(({ val }) => val) }),
    getExportSettings(),
  ])
  return { customTempFields, exportTempConfig }
}

/** The whole period, whatever the ledger is filtered by: the client is to check her debt with it. */
export async function getStatement({
  oppositeSideId,
  createTimeBegin,
  createTimeEnd,
}: LedgerQuery): Promise<StatementToPrint> {
  const path = '/admin/inner/finance/banlance/record/clientStatement.ac'
  const query = { oppositeSideId, createTimeBegin, createTimeEnd }
  const sent = accepted(await diraServices.post<Envelope<Statement>>(path, query))
  // Without its sums a statement would pass for one of a client who owes nothing.
  if (!sent?.totals) throw new RequestError('badReply', { status: 200, body: sent })
  return {
    client: sent.client ?? {},
    totals: sent.totals,
    orderDetail: sent.orderDetail ?? [],
    collectionDetail: sent.collectionDetail ?? [],
    saleDetail: sent.saleDetail ?? [],
    rejectDetail: sent.rejectDetail ?? [],
    otherDetail: sent.otherDetail ?? [],
  }
}

/** A refusal comes in the place of the file, and must not be saved as one. */
export async function getServerPdf(address: string): Promise<Blob> {
  const options = { responseType: 'blob', timeout: PDF_TIMEOUT } as const
  const file = await diraServices.fullPathHttpGet<Blob>(address, options)
  if ((await file.slice(0, 4).text()) === '%PDF')
    return new Blob([file], { type: 'application/pdf' })
  const body = parseJson(await file.text())
  throw new RequestError(isRecord(body) ? 'refused' : 'badReply', { status: 200, body })
}
