import { getReportPage } from '@/domain/reporting/api'
import { ORDER_STATE } from '@/domain/documents/types'
import { type BoughtRow, BUYING_REPORTS, REPORT_ORDER_TYPE } from './types'

/** When she last bought. Her record does not tell. */
export async function getLastBusinessTime(clientId: number): Promise<number | undefined> {
  const query = {
    ...{ clientId, orderStatus: ORDER_STATE.sold, orderType: REPORT_ORDER_TYPE.sale },
    ...{ businessType: -1, page: 1, sidx: 'businessTime', sord: 'desc' },
  }
  const sending = { sends: 'form', ignoreError: true } as const
  const { rows } = await getReportPage<BoughtRow>(BUYING_REPORTS.order, query, sending)
  return rows[0]?.businessTime ?? undefined
}
