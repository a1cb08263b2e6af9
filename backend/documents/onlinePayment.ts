/*
 * Plays the payment provider and the paying client for online trades. The outside section lists
 * waiting trades with a button that pays them, while the endpoints let the app poll a trade, read
 * a document's trade record and report a card terminal's result. Both sides work on the trades
 * table through the functions of the trades module.
 */
import { html } from 'hono/html'
import { BUILT_IN_ACCOUNTS } from '../books/documents'
import { type Area, endpoint, type OutsideSection } from '../frame/area'
import { ok, refuse } from '../frame/replies'
import { refundEndpoints, refundsSchema } from './refunds'
import {
  PAY_CODES,
  payTrade,
  pollTrade,
  readTrade,
  takePosResult,
  type TradeRow,
  tradesOf,
  tradesSchema,
} from './trades'
import { readTradeRecord } from './tradeRecords'

const payingClients: OutsideSection = {
  id: 'payments',
  title: '等待客户付款的交易',
  render({ db, form }) {
    // Trades of type pos are left out; the app reports their result through takePosResult.
    const sql = `SELECT * FROM trades WHERE tradeStatus = 'wait' AND payType != 'pos' ORDER BY id DESC`
    const rows = db.all<TradeRow>(sql).map(({ tradeSn, businessSn, amount }) => {
      // A hidden field carries the trade's number, which the pay action reads back.
      const trade = html`<input type="hidden" name="tradeSn" value="${tradeSn}" />`
      return html`<li>${businessSn} · ${amount} 元 ${form('pay', '客户付款', trade)}</li>`
    })
    if (rows.length === 0) return html`<p>没有等待付款的交易。</p>`
    return html`<ul>
      ${rows}
    </ul>`
  },
  actions: {
    pay({ db, input }) {
      const trade = readTrade(db, input.text('tradeSn'))
      // The page may have been drawn before the trade ended, so its status is checked again here.
      if (trade.tradeStatus !== 'wait') refuse('这笔交易已经结束')
      payTrade(db, trade)
      return `${trade.businessSn} 已付款`
    },
  },
}

/** The payment provider and the paying client. A room starts its own trades with `startTrade`. */
export const onlinePaymentArea: Area = {
  schema: tradesSchema + refundsSchema,
  resets: [{ businessRecord: ['tradeRefunds', 'trades'] }],
  settings: { fastPayment: 0 },
  furnish(db) {
    for (const name of BUILT_IN_ACCOUNTS) {
      // A storeId of 0 ties the account to no shop: paymentsOf compares shops only when it isn't
      // 0. OR IGNORE skips an insert that would break a unique constraint.
      db.run('INSERT OR IGNORE INTO accounts (name, storeId) VALUES (?, 0)', name)
    }
  },
  sampleCodes: () => [
    { label: '付款码：支付成功', code: PAY_CODES.paid },
    { label: '付款码：等待后成功', code: PAY_CODES.paidAfterWaiting },
    { label: '付款码：交易关闭', code: PAY_CODES.closed },
    { label: '付款码：一直等待', code: PAY_CODES.waitsForEver },
  ],
  outside: [payingClients],
  endpoints: [
    endpoint('/admin/inner/pay/getTrade.ac', ({ db, input }) => {
      const { tradeStatus, businessSn, errorMsg } = pollTrade(db, input.text('tradeSn'))
      return ok({ salePayTradeVO: { tradeStatus, businessSn, errorMsg } })
    }),
    endpoint('/admin/inner/pay/getSalePayTrade.ac', ({ db, input }) => {
      // A document without trades leaves newest undefined, which the next line refuses.
      const [newest] = tradesOf(db, input.text('businessSn'))
      return ok(readTradeRecord(db, newest?.tradeSn ?? refuse('该单据没有在线交易')))
    }),
    endpoint('/admin/inner/pay/fastReceiptPayResultNotify.ac', takePosResult),
    ...refundEndpoints,
  ],
}
