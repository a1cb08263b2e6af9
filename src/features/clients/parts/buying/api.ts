import { getReportPage } from '@/domain/reporting/api'
import { ORDER_STATE } from '@/domain/documents/types'
import { type BoughtRow, BUYING_REPORTS, REPORT_ORDER_TYPE } from './types'

/** When she last bought, if she ever did. Her record does not tell, and an order may not either. */
export async function getLastPurchase(clientId: number) {
  const query = {
    clientId,
    orderStatus: ORDER_STATE.sold,
    orderType: REPORT_ORDER_TYPE.sale,
    businessType: -1,
    page: 1,
    sidx: 'businessTime',
    sord: 'desc',
  }
  const sending = { sends: 'form', ignoreError: true } as const
  const { rows } = await getReportPage<BoughtRow>(BUYING_REPORTS.order, query, sending)
  const [order] = rows
  if (!order) return { lastBusinessTime: undefined }
  return order.businessTime ? { lastBusinessTime: order.businessTime } : undefined
}
