import {
  diraServices,
  type Envelope,
  pageOf,
  type RowsPage,
  unlessRefused,
} from '@/foundation/core/http'

const EXPRESS = '/admin/inner/express'

export const subscribeExpressOrder = (orderSn: string) =>
  diraServices.post<Envelope<{ deliverySn?: string } | null>>(
    `${EXPRESS}/subscribeExpressOrder.ac`,
    undefined,
    { params: { orderSn } },
  )

export const unsubscribeExpressOrder = (orderSn: string) =>
  diraServices.post<Envelope>(`${EXPRESS}/unsubscribeExpressOrder.ac`, undefined, {
    params: { orderSn },
  })

export type BatchResult = Partial<Record<'total' | 'success' | 'fail', number | null>>

export const subscribeExpressOrderBatch = (orderSns: string[]) =>
  diraServices.postEncode<Envelope<BatchResult | null>>(
    `${EXPRESS}/subscribeExpressOrderBatch.ac`,
    { orderSns },
  )

/** The number of a document's electronic express order. */
export async function findExpressOrderSn(businessSn: string) {
  const reply = await diraServices.post<RowsPage<{ orderSn?: string; businessSn?: string }>>(
    `${EXPRESS}/getExpressOrderListJSON.ac`,
    undefined,
    { params: { deliveryType: 5, page: 1, businessSn } },
  )
  return pageOf(unlessRefused(reply)).rows.find((row) => row.businessSn === businessSn)?.orderSn
}

export const discardWaybill = (courierNo: string, cpCode: string) =>
  diraServices.post<Envelope<{ courierNo?: string } | null>>(
    '/admin/inner/delivery/orderonline/discardLogisticOrderOnline.ac',
    { courierNo, cpCode },
    { ignoreError: true },
  )
