/*
 * Keeps four order counts, picked by state number from the server's rows, in one shared ref whose
 * value is replaced whole. A refresh writes the new counts only after a successful reply; a user
 * without the right and the end of a session both put the counts back to 0.
 */
import { shallowRef } from 'vue'
import { getUserAccResource, onSessionEnd } from '@/foundation/core/appContext'
import { diraServices, StatusCode, type Envelope } from '@/foundation/core/http'

export interface OrderCount {
  state?: number | null
  totalOrdersCount?: number | null
}

function countsIn(rows: OrderCount[]) {
  // The first row of a state wins, and a state without a row or with a null count gives 0: [{
  // state: 3, totalOrdersCount: 4 }] yields 4 for sale and 0 elsewhere.
  const count = (state: number) => rows.find((row) => row.state === state)?.totalOrdersCount ?? 0
  return {
    orderPending: count(1),
    orderForSale: count(3),
    orderToBeReceived: count(5),
    orderAfterSales: count(200),
  }
}

/** The micro-shop's orders that wait for somebody. */
export const brdOrderStatus = shallowRef(countsIn([]))
const clearBrdOrderStatus = () => void (brdOrderStatus.value = countsIn([]))
onSessionEnd(clearBrdOrderStatus)

/** After a failure the counts stay as they were. */
export async function getBrdOrderStatus(): Promise<void> {
  if (!getUserAccResource('shopOrderView')) return clearBrdOrderStatus()
  const path = '/admin/shop/wechat/memberOrders/getOrderCountByState.ac'
  const reply = await diraServices
    .postEncode<Envelope<OrderCount[] | null>>(path, {}, { ignoreError: true })
    .catch(() => undefined)
  if (reply?.statusCode === StatusCode.success) brdOrderStatus.value = countsIn(reply.object ?? [])
}
