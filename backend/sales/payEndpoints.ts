import { readDocument } from '../books/documents'
import { pollTrade, startTrade, takePosResult } from '../documents/trades'
import { endpoint } from '../frame/area'
import { ok } from '../frame/replies'

const TRADE_STATES = { success: 'TRADE_SUCCESS', wait: 'WAIT_BUYER_PAY', close: 'TRADE_CLOSED' }

export const payEndpoints = [
  // A payment's number is its order's, with its place among the payments behind it.
  endpoint('/admin/inner/sale/combinePay.ac', 'wholesaleOrderEdit', ({ db, input }) => {
    const [ordersSn = '', place] = input.text('combinedSn').split('-')
    const order = readDocument(db, ordersSn, 'sale')
    return ok({ tradeSn: startTrade(db, order, Number(place) - 1, input.text('authCode')).tradeSn })
  }),

  endpoint('/admin/inner/sale/queryAliTradeStatus.ac', ({ db, input }) => {
    const { businessSn, tradeStatus } = pollTrade(db, input.text('tradeSn'))
    return ok({ ordersSn: businessSn }, TRADE_STATES[tradeStatus])
  }),

  endpoint('/admin/inner/sale/payResultNotify.ac', 'wholesaleOrderEdit', takePosResult),
]
