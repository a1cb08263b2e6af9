/*
 * Requests to the back end about saved orders: listing, relating, revoking, booking out, remarking
 * and reordering lines. Those that serve both sales and returns take their path from the given
 * kind. Failures go two ways: what the user asked for passes through `accepted`, while the lookup
 * of related orders and the saving of line places ignore errors and give undefined instead.
 * Revoking and booking out also carry a save ticket.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  type SaveTicket,
  StatusCode,
} from '@/foundation/core/http'
import type { OrderKind } from './orderKinds'
import type { LinePlace, OrderPage, OrderQuery, RelatedOrders } from './orderTypes'

export async function getOrderPage(kind: OrderKind, query: OrderQuery): Promise<OrderPage> {
  // Filters left blank are not sent at all. 0 and false are kept, since they are real choices.
  const chosen = Object.entries(query).filter(([, value]) => value !== undefined && value !== '')
  const reply = await diraServices.postEncode<Envelope & Partial<OrderPage>>(
    kind.paths.list,
    Object.fromEntries(chosen),
  )
  // A page comes with its rows at the top level of the reply, so having `rows` is what counts as
  // success here. A reply without them goes through `accepted`; if that lets it pass, the result
  // is an empty first page.
  if (!reply.rows) accepted(reply)
  const { rows = [], page = 1, total = 0, records = 0 } = reply
  return { rows, page, total, records }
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
  // Both guards are needed: the catch covers a request that rejects, and the status a reply that
  // arrives but reports failure.
  return reply?.statusCode === StatusCode.success ? reply.object : undefined
}

/** With `isRelatedDestroy`, the order's store-out documents are revoked too. */
export async function revokeOrder(
  kind: OrderKind,
  params: { ordersSn: string; isRelatedDestroy?: true },
  ticket: SaveTicket,
) {
  const path = kind.paths.revoke
  return accepted(
    await diraServices.post<Envelope<{ updateTime: number }>>(path, undefined, { params, ticket }),
  )
}

/** Gives what went wrong beside a store-out that was booked, if anything. */
export async function outStoreByOneTime(ordersSn: string, ticket: SaveTicket) {
  const reply = await diraServices.post<Envelope>(
    '/admin/inner/sale/outStoreByOneTime.ac',
    undefined,
    {
      params: { ordersSn },
      ticket,
    },
  )
  // This status means the store-out was booked although something beside it went wrong, so its
  // `content` is returned as a message. Passing it to `accepted` like the others would lose that
  // distinction.
  return reply.statusCode === StatusCode.savedWithoutNotice ? reply.content : accepted(reply)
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
  // The caller must take over the returned places, as they carry the new versions. Undefined
  // covers a failed request and a refusing reply alike.
  const reply = await diraServices
    .post<Envelope<LinePlace[] | undefined>>('/admin/inner/sale/updateSaleDtShowOrder.ac', places, {
      ignoreError: true,
    })
    .catch(() => undefined)
  return reply?.statusCode === StatusCode.success ? reply.object : undefined
}
