import { getStaffNames } from '@/domain/company/api'
import { type DocumentPage, getDocumentPage } from '@/domain/documents/documentApi'
import { accepted, diraServices, type Envelope, StatusCode } from '@/foundation/core/http'
import type { OrderKind } from '../orderKinds'
import type { LinePlace, ListedOrderReply, OrderRow, RelatedOrders } from './types'

export async function getOrderPage(
  kind: OrderKind,
  query: object,
): Promise<DocumentPage<OrderRow>> {
  const [page, staffNames] = await Promise.all([
    getDocumentPage<ListedOrderReply>(kind, query),
    getStaffNames(),
  ])
  const rows = page.rows.map((row) => ({
    ordersSn: row.ordersSn,
    state: row.state,
    trueTotalAmount: row.trueTotalAmount ?? 0,
    otherCost: row.otherCost ?? 0,
    wipeZero: row.wipeZero ?? 0,
    saleCombinedPays: row.saleCombinedPays ?? [],
    printCounts: row.printCounts ?? 0,
    clientName: row.clientName ?? '',
    salerName: staffNames.get(row.salerId) ?? '',
    businessTime: row.businessTime ?? undefined,
    remark: row.remark ?? '',
    receiptRemain: row.receiptRemain ?? 0,
  }))
  return { ...page, rows }
}

/** Nothing when they cannot be found out. */
export async function queryRelatedOrderSn(orderSn: string): Promise<RelatedOrders | undefined> {
  const reply = await diraServices
    .post<Envelope<RelatedOrders | undefined>>(
      '/admin/inner/sale/queryRelatedOrderSn.ac',
      undefined,
      {
        params: { orderSn },
        ignoreError: true,
      },
    )
    .catch(() => undefined)
  return reply?.statusCode === StatusCode.success ? reply.object : undefined
}

export async function saveOrderRemark(kind: OrderKind, ordersSn: string, remark: string) {
  accepted(
    await diraServices.post<Envelope>(kind.paths.remark, {
      ordersSn,
      remark,
    }),
  )
}

/** Gives the places with their new versions, or nothing when they were not saved. */
export async function updateSaleDtShowOrder(places: LinePlace[]): Promise<LinePlace[] | undefined> {
  const reply = await diraServices
    .post<Envelope<LinePlace[] | undefined>>('/admin/inner/sale/updateSaleDtShowOrder.ac', places, {
      ignoreError: true,
    })
    .catch(() => undefined)
  return reply?.statusCode === StatusCode.success ? reply.object : undefined
}
