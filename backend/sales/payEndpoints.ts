/*
 * Takes payments for sale orders and returns. One request starts a trade for a payment of the
 * order, the next one polls it until the buyer has paid, and the last takes the result reported by
 * a POS device. Starting and reporting require the right to edit the kind of document that is
 * paid.
 */
import { findDocument, readDocument } from '../books/documents'
import { checkMayChange } from '../books/scope'
import { pollTrade, readTrade, startTrade, takePosResult } from '../documents/trades'
import type { DocumentKind } from '../books/types'
import { type Call, endpoint, requireRight } from '../frame/area'
import { ok } from '../frame/replies'

/**
 * Translates the stored trade status into the words the app expects in the reply.
 */
const TRADE_STATES = { success: 'TRADE_SUCCESS', wait: 'WAIT_BUYER_PAY', close: 'TRADE_CLOSED' }

/**
 * A missing kind, as when no document has the trade's number, is held to the right for sales.
 */
function requireEditRight({ user }: Call, kind: DocumentKind | undefined): void {
  requireRight(user, kind === 'saleReturn' ? 'wholesaleRejectOrderEdit' : 'wholesaleOrderEdit')
}

export const payEndpoints = [
  // A payment's number is its order's, with its place among the payments behind it.
  endpoint('/admin/inner/sale/combinePay.ac', (call) => {
    const { db, input } = call
    // For example, "X12-2" names the second payment of order X12. This relies on order numbers
    // having no hyphen.
    const [ordersSn = '', place] = input.text('combinedSn').split('-')
    const order = readDocument(db, ordersSn, 'sale', 'saleReturn')
    requireEditRight(call, order.kind)
    checkMayChange(call.user, order)
    // Places count from 1 in the request but from 0 in the order, so "-2" starts the payment at
    // position 1.
    return ok({ tradeSn: startTrade(db, order, Number(place) - 1, input.text('authCode')).tradeSn })
  }),

  endpoint('/admin/inner/sale/queryAliTradeStatus.ac', ({ db, input }) => {
    const { businessSn, tradeStatus } = pollTrade(db, input.text('tradeSn'))
    return ok({ ordersSn: businessSn }, TRADE_STATES[tradeStatus])
  }),

  endpoint('/admin/inner/sale/payResultNotify.ac', (call) => {
    const { businessSn } = readTrade(call.db, call.input.text('tradeSn'))
    requireEditRight(call, findDocument(call.db, businessSn)?.kind)
    return takePosResult(call)
  }),
]
