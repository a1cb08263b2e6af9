/*
 * Talks to the back end about payment trades: a page of them, their sums by payment type, a single
 * trade, its refresh and its refund record. The list and the sums build their conditions in the
 * same function, so both describe the same set of trades. Single trades are asked for by number
 * through one small helper. Rows are filled up with empty numbers where none were sent, so callers
 * can rely on those being strings.
 */
import type { SalePayTrade } from '@/domain/documents/online/types'
import type { ComStoreOption, Saler } from '@/domain/company/types'
import {
  accepted,
  diraServices,
  type Envelope,
  figuresOf,
  ifAccepted,
  pageOf,
  type RowsPage,
  withoutEmptyFields,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { getDayBegin, getOffsetDayBegin } from '@/foundation/core/time/dates'
import type { Period } from '@/foundation/widgets'
import type { PayTypeSums, RefreshedTrade, RefundRecord } from './types'

/**
 * What the filters hold, not what is sent: `period`, `shop` and `handler` are picked objects that
 * are translated into times and ids, while the other members travel under their own names.
 */
export interface TradeQuery {
  period?: Period
  tradeItem?: string
  mainPayType?: string
  tradeStatus?: string
  businessSn: string
  shop?: ComStoreOption
  handler?: Saler
  hasRefund?: 0 | 1
}

const PAY = '/admin/inner/pay'

const toTrade = (sent: Sent<SalePayTrade>) =>
  filled<SalePayTrade>({ tradeSn: '', businessSn: '' }, sent)

/** The public store has the number 0, which is not sent: it stands for all of them. */
function conditionOf({ period, shop, handler, hasRefund, ...query }: TradeQuery) {
  // `hasRefund` stays outside the removal of empty fields because no choice is sent as an explicit
  // null, distinct from 0 for "no refund". The end is the beginning of the day after the last one:
  // a period that ends on 31 March runs up to the start of 1 April, so the whole last day counts.
  return {
    ...withoutEmptyFields({
      ...query,
      storeId: shop?.val || undefined,
      userId: handler?.val,
      createTimeBegin: period && getDayBegin(period.begin),
      createTimeEnd: period && getOffsetDayBegin(period.end, 1),
    }),
    hasRefund: hasRefund ?? null,
  }
}

export async function getTrades(page: number, query: TradeQuery) {
  const asked = { ...conditionOf(query), page }
  const path = `${PAY}/salePayRecordListJSON.ac`
  return pageOf(figuresOf(await diraServices.post<RowsPage<SalePayTrade>>(path, asked)), toTrade)
}

export async function getTradeSums(query: TradeQuery): Promise<PayTypeSums> {
  const reply = await diraServices.post<Envelope<PayTypeSums>>(`${PAY}/querySumByPaytype.ac`, {
    ...conditionOf(query),
    page: 1,
  })
  return filled<PayTypeSums>({}, accepted(reply))
}

/**
 * The parameters go along as request parameters; the body stays undefined.
 */
const askForTrade = async <Payload>(action: string, params: object) =>
  diraServices.post<Envelope<Payload>>(`${PAY}/${action}.ac`, undefined, { params })

/** The newest trade of a document; nothing when it has none. */
export async function getSalePayTrade(businessSn: string): Promise<SalePayTrade | undefined> {
  const trade = ifAccepted(await askForTrade<SalePayTrade>('getSalePayTrade', { businessSn }))
  return trade && toTrade(trade)
}

/** Has the payment provider asked anew. Answers the trade if that has changed it. */
export async function refreshTrade(tradeSn: string): Promise<RefreshedTrade | undefined> {
  const sent = accepted(
    await askForTrade<RefreshedTrade>('refreshSalePayTrade', { tradeSn }),
    '因网络等原因获取失败，请稍候重试。如有问题，可以联系客服。',
  )
  // An answer without a trade number takes the one that was asked for. Undefined tells the caller
  // that nothing has changed.
  return sent ? filled<RefreshedTrade>({ tradeSn, businessSn: '' }, sent) : undefined
}

export async function getRefundRecord(tradeSn: string): Promise<RefundRecord | undefined> {
  const sent = accepted(await askForTrade<RefundRecord>('getRefundRecord', { tradeSn }))
  return sent ? filled<RefundRecord>({ tradeSn }, sent) : undefined
}
