/*
 * Lists online payment trades, sums them by channel, refreshes one from its provider and shows its
 * latest refund. The list and the sums share one filtered query and one set of bound values, so
 * they cover the same selection, except that the sums keep only successful trades. Every endpoint
 * here is registered with the same right.
 */
import type { PayTypeSums, RefreshedTrade, RefundRecord } from '@/features/reports/payments/types'
import type { SalePayTrade } from '@/domain/documents/online/types'
import { BOOKED_BY } from '../books/operations'
import { within } from '../books/scope'
import { readTradeRecord, TRADE_RECORDS } from '../documents/tradeRecords'
import { pollTrade, readTrade } from '../documents/trades'
import { type Call, endpoint } from '../frame/area'
import { readTime } from '../frame/days'
import { readPage } from '../frame/pages'
import { ok } from '../frame/replies'

/**
 * Evaluates to 1 or 0, which lets the query compare it directly with the hasRefund filter. A
 * missing status counts as no refund.
 */
const HAS_REFUND = `coalesce(refundStatus, '') NOT IN ('', 'refund')`

/**
 * A filter bound as null or blank switches its own condition off, so the SQL text stays the same
 * whatever is asked. The begin is inclusive and the end exclusive.
 */
const listed = ({ user }: Call) => `
  ${TRADE_RECORDS}
  WHERE ${within(user.scope.view, 'documents.storeId')}
    AND (:begin IS NULL OR trades.createTime >= :begin)
    AND (:end IS NULL OR trades.createTime < :end)
    AND :tradeStatus IN ('', tradeStatus) AND :tradeItem IN ('', tradeItem)
    AND instr(payType, :mainPayType) AND instr(businessSn, upper(:businessSn))
    AND (:storeId IS NULL OR documents.storeId = :storeId)
    AND (:userId IS NULL OR ${BOOKED_BY} = :userId)
    AND (:hasRefund IS NULL OR ${HAS_REFUND} = :hasRefund)`

const filtersOf = ({ input }: Call) => ({
  begin: readTime(input, 'createTimeBegin'),
  end: readTime(input, 'createTimeEnd'),
  tradeStatus: input.text('tradeStatus'),
  tradeItem: input.text('tradeItem'),
  mainPayType: input.text('mainPayType'),
  businessSn: input.text('businessSn'),
  storeId: input.number('storeId'),
  userId: input.number('userId'),
  hasRefund: input.number('hasRefund'),
})

/** Only what was paid is money. */
function sumTrades(call: Call) {
  // The comparison gives 1 or 0, so a trade adds its amount only to the channel its payType
  // contains. The channel is pasted into the SQL and must come from the fixed list below.
  const sumOf = (channel: string) =>
    `round(total(amount * (instr(payType, '${channel}') > 0)), 6) AS ${channel}Amount`
  const sql = `SELECT ${['wxpay', 'alipay', 'pos'].map(sumOf).join()}
    FROM (${listed(call)}) WHERE tradeStatus = 'success'`
  return ok(call.db.get<PayTypeSums>(sql, filtersOf(call)))
}

/** Answers the trade only if asking the provider has changed it. */
function refreshTrade({ db, input }: Call) {
  // The old status has to be read before polling, because the poll may change the stored trade. A
  // null reply tells the caller that nothing changed.
  const { tradeSn, tradeStatus: originTradeStatus } = readTrade(db, input.text('tradeSn'))
  if (pollTrade(db, tradeSn).tradeStatus === originTradeStatus) return ok(null)
  return ok<RefreshedTrade>({ ...readTradeRecord(db, tradeSn), originTradeStatus })
}

/**
 * A trade can have several refunds; the highest id is the latest. The endpoint answers null when
 * there is none.
 */
const REFUND = `
  SELECT refundSn, tradeSn, tradeRefunds.refundStatus, amount, errorMessage, staff.name AS handlerName,
    tradeRefunds.createTime
  FROM tradeRefunds JOIN trades USING (tradeSn) JOIN staff ON staff.id = handlerId
  WHERE tradeSn = ? ORDER BY tradeRefunds.id DESC LIMIT 1`

const PAY = '/admin/inner/pay'
const RIGHT = 'clientFinanceManView'

export const paymentEndpoints = [
  endpoint(`${PAY}/salePayRecordListJSON.ac`, RIGHT, (call) =>
    readPage<SalePayTrade>(
      call,
      `${listed(call)} ORDER BY trades.createTime DESC, trades.id DESC`,
      filtersOf(call),
    ),
  ),
  endpoint(`${PAY}/querySumByPaytype.ac`, RIGHT, sumTrades),
  endpoint(`${PAY}/refreshSalePayTrade.ac`, RIGHT, refreshTrade),
  endpoint(`${PAY}/getRefundRecord.ac`, RIGHT, ({ db, input }) =>
    ok(db.get<RefundRecord>(REFUND, input.text('tradeSn')) ?? null),
  ),
]
