/*
 * Sends the waybill requests: subscribing one order or a batch, giving a number up, and finding a
 * document's express order. Subscribing and unsubscribing share `lookAgain`, which marks lists
 * stale and throws the error on. Their envelopes come back as they are, so the caller must check
 * the status; `findExpressOrder` checks its own reply.
 */
import {
  diraServices,
  type Envelope,
  pageOf,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { markStale } from '@/foundation/platform'

const EXPRESS = '/admin/inner/express'

/** A lost answer may hide a number that was issued or given up, so whoever shows one looks again. */
function lookAgain(error: unknown): never {
  markStale('expressOrders')
  markStale('documents')
  throw error
}

export const subscribeExpressOrder = (orderSn: string, ticket: SaveTicket) =>
  diraServices
    .post<Envelope<{ deliverySn: string }>>(`${EXPRESS}/subscribeExpressOrder.ac`, undefined, {
      params: { orderSn },
      ticket,
    })
    .catch(lookAgain)

export const unsubscribeExpressOrder = (orderSn: string) =>
  diraServices
    .post<Envelope>(`${EXPRESS}/unsubscribeExpressOrder.ac`, undefined, {
      params: { orderSn },
    })
    .catch(lookAgain)

export type BatchResult = Sent<Record<'total' | 'success' | 'fail', number>>

export const subscribeExpressOrderBatch = (orderSns: string[], ticket: SaveTicket) =>
  diraServices
    .postEncode<Envelope<BatchResult>>(
      `${EXPRESS}/subscribeExpressOrderBatch.ac`,
      { orderSns },
      { ticket },
    )
    .catch(lookAgain)

/** A document's electronic express order. */
export async function findExpressOrder(businessSn: string) {
  type Row = Record<'orderSn' | 'businessSn' | 'deliverySn', string>
  const reply = await diraServices.post<RowsPage<Row>>(
    `${EXPRESS}/getExpressOrderListJSON.ac`,
    undefined,
    { params: { deliveryType: 5, page: 1, businessSn } },
  )
  // The number is compared once more, so a row of another document on this page is not taken for
  // this one. Without a match the result is undefined.
  const found = pageOf(unlessRefused(reply)).rows.find((row) => row.businessSn === businessSn)
  return found && filled<Partial<Row>>({}, found)
}

/**
 * Goes without `lookAgain`: `discard` in `shownDelivery` marks the documents stale itself, after
 * success and request failure alike.
 */
export const discardWaybill = (courierNo: string, cpCode: string) =>
  diraServices.post<Envelope<{ courierNo: string }>>(
    '/admin/inner/delivery/orderonline/discardLogisticOrderOnline.ac',
    { courierNo, cpCode },
    { ignoreError: true },
  )
