/*
 * Reads and changes listed orders on the back end. The two optional requests, for related orders
 * and for line places, turn a failure into undefined, whereas loading a page and saving a remark
 * let errors reach the caller. Rows are completed here, so that the list can use their fields
 * without checking for gaps.
 */
import { getStaffNames } from '@/domain/company/api'
import { type DocumentPage, getDocumentPage } from '@/domain/documents/documentApi'
import {
  accepted,
  diraServices,
  type Envelope,
  StatusCode,
  unlessFailed,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import type { OrderKind } from '../orderKinds'
import type { LinePlace, OrderRow, RelatedOrders } from './types'

/**
 * Fallbacks for fields that the list uses directly; it calls replace on the remark, for example,
 * which would throw on a missing one.
 */
const BLANK_ROW = { ordersSn: '', state: 0, clientName: '', remark: '' }

export async function getOrderPage(
  kind: OrderKind,
  query: object,
): Promise<DocumentPage<OrderRow>> {
  // Both requests run side by side, and the failure of either one fails the page.
  const [page, staffNames] = await Promise.all([
    getDocumentPage<OrderRow>(kind, query),
    getStaffNames(),
  ])
  // Payments are taken out of the row and completed one by one; a missing list becomes an empty
  // one, and a salerId without a known name gives an empty salerName.
  const rows = page.rows.map(({ saleCombinedPays, ...row }) => ({
    ...filled<Omit<OrderRow, 'saleCombinedPays' | 'salerName'>>(BLANK_ROW, row),
    saleCombinedPays: (saleCombinedPays ?? []).map((pay) => filled({ amount: 0 }, pay)),
    salerName: staffNames.get(row.salerId) ?? '',
  }))
  return { ...page, rows }
}

/** Nothing when they cannot be found out. */
export async function queryRelatedOrderSn(orderSn: string): Promise<RelatedOrders | undefined> {
  const reply = await unlessFailed(
    diraServices.post<Envelope<RelatedOrders>>(
      '/admin/inner/sale/queryRelatedOrderSn.ac',
      undefined,
      { params: { orderSn }, ignoreError: true },
    ),
  )
  return reply?.statusCode === StatusCode.success ? filled({}, reply.object) : undefined
}

export async function saveOrderRemark(kind: OrderKind, ordersSn: string, remark: string) {
  // The reply goes through accepted, so unlike the two optional requests this one does not turn a
  // failure into undefined.
  accepted(
    await diraServices.post<Envelope>(kind.paths.remark, {
      ordersSn,
      remark,
    }),
  )
}

/** Gives the places with their new versions, or nothing when they were not saved. */
export async function updateSaleDtShowOrder(places: LinePlace[]): Promise<LinePlace[] | undefined> {
  const path = '/admin/inner/sale/updateSaleDtShowOrder.ac'
  const reply = await unlessFailed(
    diraServices.post<Envelope<LinePlace[]>>(path, places, { ignoreError: true }),
  )
  // A successful reply without a list also gives undefined, so a caller cannot tell it from a
  // failed save.
  return reply?.statusCode === StatusCode.success
    ? reply.object?.map((place) => filled<LinePlace>({ id: 0, showOrder: 0 }, place))
    : undefined
}
