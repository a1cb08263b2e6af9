/*
 * Drives the payment record screen: its filters, the paged list with sums beside it, and what a
 * tap on a trade does. The filters start with the last 30 days, or with one document when the
 * screen is opened for it. Their values are the query of the list, which is read anew when
 * documents or balances go stale. A tap leads to a status refresh, a refund, a refund record or
 * the business behind the trade, depending on the trade's status, its kind and the user's rights.
 */
import type { SalePayTrade } from '@/domain/documents/online/types'
import { shopFilter, staffFilter } from '@/domain/company/pickers/filterFields'
import { kindOfNumber, openDocument } from '@/domain/documents/kinds'
import { refundTrade } from '@/domain/documents/online/refundTrade'
import { getUserAccResource } from '@/foundation/core/appContext'
import {
  defineWindow,
  go,
  reportFailure,
  toastShow,
  useScreen,
  whileHere,
} from '@/foundation/platform'
import {
  presetPeriod,
  showActions,
  useFilters,
  usePagedList,
  withSideFigures,
} from '@/foundation/widgets'
import {
  getRefundRecord,
  getSalePayTrade,
  getTrades,
  getTradeSums,
  type TradeQuery,
} from './paymentApi'
import { updateTradeStatus } from './refreshStatus'
import { TRADE_ITEMS, TRADE_STATUSES } from './tradeTexts'

const openTradeWindow = defineWindow(() => import('./TradeWindow.vue'))
const openRefundWindow = defineWindow(() => import('./RefundRecordWindow.vue'))

const DETAIL_STAYS_SECONDS = 10

/**
 * Makes filter options out of a table of texts, with the code as the value: `{ pos: 'POS' }` gives
 * `[{ value: 'pos', text: 'POS' }]`.
 */
const optionsOf = (texts: Record<string, string>) =>
  Object.entries(texts).map(([value, text]) => ({ value, text }))

const CHANNELS = optionsOf({ wxpay: '微信', alipay: '支付宝', pos: 'POS' })

const REFUNDS = [
  { value: 1, text: '有退款' },
  { value: 0, text: '无退款' },
] as const

const isQuickReceipt = ({ tradeItem }: SalePayTrade) =>
  tradeItem === 'fastReceipt' || tradeItem === 'qrcodeReceipt'

/**
 * The status `refund` counts as untouched just like none at all, so such a quick receipt still
 * gets the refund action rather than the refund record.
 */
const isUntouched = ({ refundStatus }: SalePayTrade) => !refundStatus || refundStatus === 'refund'

async function showRefundRecord({ tradeSn }: SalePayTrade) {
  const refund = await whileHere(getRefundRecord(tradeSn))
  if (refund) await openRefundWindow({ refund })
  else toastShow('没有退款记录')
}

/** What was paid. The trade itself stands in for a business that has no screen. */
function openBusiness(trade: SalePayTrade) {
  // The order matters: a `member` trade goes to its own order screen before its number is looked
  // at. Other numbers open a document if their kind is known, and the trade window is the last
  // resort.
  const { businessSn: ordersSn, tradeItem } = trade
  if (tradeItem === 'member') return go('eventmenu.brdOrderEdit', { ordersSn })
  if (kindOfNumber(ordersSn)) return openDocument(ordersSn)
  return openTradeWindow({ title: '收款详情', trade })
}

export function usePaymentRecord() {
  const screen = useScreen<'eventmenu.paymentRecord'>()
  const { ordersSn, tradeSn } = screen.params
  const filters = useFilters<TradeQuery>(
    () => ({ period: presetPeriod('last30Days'), businessSn: '' }),
    () => [
      { kind: 'chips', key: 'mainPayType', label: '支付类型', options: CHANNELS },
      {
        kind: 'chips',
        key: 'tradeStatus',
        label: '交易状态',
        options: optionsOf(TRADE_STATUSES),
      },
      { kind: 'chips', key: 'hasRefund', label: '退款', options: REFUNDS },
      { kind: 'chips', key: 'tradeItem', label: '交易类型', options: optionsOf(TRADE_ITEMS) },
      { kind: 'text', key: 'businessSn', label: '单据编号' },
      shopFilter('shop'),
      staffFilter('handler', '操作人', { ofCompany: true }),
    ],
  )
  // Every trade of that document, whenever it was made.
  if (ordersSn) filters.set({ businessSn: ordersSn, period: undefined })

  // Pairs each query of the list with its sums, so both follow the same filters.
  const load = withSideFigures(getTrades, getTradeSums)
  const list = usePagedList({
    query: () => filters.values.value,
    load,
    // Trades sent without a number have been given an empty one. Turning that into undefined keeps
    // several such rows from sharing one key.
    key: (trade) => trade.tradeSn || undefined,
  })
  screen.onStale(['documents', 'balances'], list.reload)

  async function showTradeOf(businessSn: string) {
    const trade = await getSalePayTrade(businessSn)
    // The answer may come after the user has moved on, so the window opens only if this screen is
    // still on top.
    if (!trade || !screen.isOnTop.value) return
    await openTradeWindow({ title: '收款详情', trade, closesAfter: DETAIL_STAYS_SECONDS })
  }
  // A screen opened with a `tradeSn` as well does not open this window. The call is not awaited,
  // as setup must go on, so its failure has to be caught here.
  if (ordersSn && !tradeSn) showTradeOf(ordersSn).catch(reportFailure)

  const refund = (trade: SalePayTrade) =>
    refundTrade(trade, { paidAt: trade.updateTime || trade.createTime, reload: list.reload })

  async function openShopOrder(trade: SalePayTrade) {
    const shown = { title: '退款详情', trade }
    await showActions([
      { text: '查看Brindle订单', run: () => openBusiness(trade) },
      { text: '退款记录', run: () => openTradeWindow(shown) },
    ])
  }

  async function gotoDetailOrRefundTrade(trade: SalePayTrade): Promise<unknown> {
    // This comes before the other cases because they all take the trade as paid. Any other status,
    // a missing one included, offers only the refresh.
    if (trade.tradeStatus !== 'success') {
      const run = () => updateTradeStatus(trade)
      return showActions([{ text: '更新最新交易状态', run }])
    }
    if (isQuickReceipt(trade)) {
      if (!isUntouched(trade)) {
        return showActions([{ text: '退款记录', run: () => showRefundRecord(trade) }])
      }
      // Without this right the tap does nothing: no menu and no message.
      if (!getUserAccResource('clientFinanceManEdit')) return undefined
      return showActions([{ text: '退款', danger: true, run: () => refund(trade) }])
    }
    const isRefunding = ['refund_pending', 'refund_error'].includes(trade.refundStatus ?? '')
    // A refund that is pending or has failed leaves two things to look at, so the user chooses
    // between the order and the trade. In any other refund state the order opens at once.
    if (trade.tradeItem === 'member' && isRefunding) return openShopOrder(trade)
    return openBusiness(trade)
  }

  return { filters, list, open: gotoDetailOrRefundTrade }
}
