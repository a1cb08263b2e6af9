/*
 * Passes a print request on to other browsers by push. The order named in the request is read
 * first, since its kind decides the right, which the sender and each recipient must have.
 */
import type { RemoteRequest } from '@/domain/printing/remote/remoteRules'
import { readAsked } from '../books/documents'
import { endpoint, requireRight } from '../frame/area'
import { ok, refuse } from '../frame/replies'
import { browsersOf, sendPush } from '../session/push'
import { rightsOf } from '../session/rights'

/** A request reaches the browsers of all who may print the order, the sender's too. */
export const remotePrintEndpoint = endpoint('/admin/system/push/sendJPushByAlias.ac', (call) => {
  const { db, input, user } = call
  const { event, parameter } = input.jsonWith<{ event: string; parameter: RemoteRequest }>(
    {
      event: 'text',
      parameter: {
        orderSn: 'text',
        orderType: 'text',
        printTimes: 'text',
        printSortConfig: 'text',
      },
    },
    'parameter',
  )
  if (event !== 'orderPrintQueue') refuse('不支持的推送')
  const { kind } = readAsked(call, parameter.orderSn ?? '', 'sale', 'saleReturn')
  const right = kind === 'sale' ? 'wholesaleOrderPrint' : 'wholesaleRejectOrderPrint'
  requireRight(user, right)

  // A user with several browsers is listed once for each. The set leaves one push per user id:
  // browsers of users 3, 3 and 5 lead to two calls.
  for (const userId of new Set(browsersOf(db).map((browser) => browser.userId))) {
    if (rightsOf(db, userId).includes(right)) sendPush(db, { event, parameter }, userId)
  }
  return ok()
})
