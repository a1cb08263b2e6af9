/*
 * Turns the answers of the overview requests into labelled rows that a widget can show. Money goes
 * into `amount` as it was sent, while counts, quantities and rates go into `text`, the latter two
 * after formatting. Each builder falls back to an empty object, so the same rows with the same
 * labels are there before an answer has come. Balance rows also depend on the user's rights, and
 * balance and stock rows can carry tap handlers that the caller hands in.
 */
import { getUserAccResource } from '@/foundation/core/appContext'
import type { Right } from '@/foundation/core/constants/rights'
import { setQuantityDecimal } from '@/foundation/core/numbers/decimal'
import { toFixed } from '@/foundation/core/numbers/exact'
import type { Sent } from '@/foundation/core/http/sent'
import type { Detail } from '@/foundation/widgets'
import type { BalanceSummary, ClientData, FinancialAndSalesData, StockTotals } from './types'

type Figure = number | null | undefined

/**
 * Only null and undefined give no text. A quantity of 0 is formatted like any other, so a real
 * zero stays distinct from a figure that was not sent.
 */
export const quantityText = (quantity: Figure) =>
  quantity == null ? undefined : setQuantityDecimal(quantity)

/** Cut to two places, which are always written. */
export const rateText = (rate: Figure) =>
  rate == null ? undefined : `${setQuantityDecimal(rate, 2).toFixed(2)}%`

/** Rounded, as in the reports behind it. */
const profitRateText = (rate: Figure) => (rate == null ? undefined : `${toFixed(rate, 2)}%`)

export const cashFigures = ({
  receipt,
  pay,
  netAmount,
}: Sent<FinancialAndSalesData> = {}): Detail[] => [
  { label: '收入', amount: receipt },
  { label: '支出', amount: pay },
  { label: '净收入', amount: netAmount },
]

/**
 * All four figures are the ones less returns, so that sales, cost, profit and rate belong
 * together. Mixing in `saleAmount` would break that sum.
 */
export const profitFigures = (sent: Sent<FinancialAndSalesData> = {}): Detail[] => [
  { label: '销售额', amount: sent.saleAmountInReject },
  { label: '成本', amount: sent.saleCostAmountInReject },
  { label: '毛利', amount: sent.saleProfitInReject },
  { label: '毛利率', text: profitRateText(sent.saleProfitRateInReject) },
]

/**
 * The sold amount still includes what came back, which has its own row beside it; the quantity is
 * already less returns.
 */
export const saleFigures = (sent: Sent<FinancialAndSalesData> = {}): Detail[] => [
  { label: '售出金额', amount: sent.saleAmount },
  { label: '退货金额', amount: sent.saleRejectAmount },
  { label: '销售单数', text: sent.saleNumber },
  { label: '净销量', text: quantityText(sent.saleSkuNumberInReject) },
]

export const purchaseFigures = (sent: Sent<FinancialAndSalesData> = {}): Detail[] => [
  { label: '购入金额', amount: sent.purchaseAmount },
  { label: '退货金额', amount: sent.purchaseRejectAmount },
  { label: '采购单数', text: sent.purchaseNumber },
  { label: '净采购量', text: quantityText(sent.purchaseSkuNumberInReject) },
]

export const clientFigures = (sent: Sent<ClientData> = {}): Detail[] => [
  { label: '消费客户', text: sent.consumeClientCount },
  { label: '复购客户', text: sent.rePurchaserClientCount },
  { label: '客单价', amount: sent.averagePrice },
  { label: '新增客户', text: sent.newClientCount },
  { label: '老客户', text: sent.oldClientCount },
]

/**
 * Without the right a new row is built from the label alone. The amount, the `owed` mark and the
 * tap handler are all left behind, so the masked row neither holds the figure nor leads to the
 * screen behind it.
 */
const ifSeen = (right: Right, figure: Detail): Detail =>
  getUserAccResource(right) ? figure : { label: figure.label, text: '**' }

type Taps<Name extends string> = Partial<Record<Name, () => unknown>>

export const balanceFigures = (
  { accountBalance, clientNeedPay, supplierNeedPay }: Sent<BalanceSummary> = {},
  taps: Taps<'accounts' | 'clients' | 'suppliers'> = {},
): Detail[] => [
  ifSeen('financeManView', { label: '账户余额', amount: accountBalance, onTap: taps.accounts }),
  ifSeen('clientFinanceManView', {
    label: '客户欠款',
    amount: clientNeedPay,
    owed: true,
    onTap: taps.clients,
  }),
  ifSeen('supplierFinanceManView', {
    label: '欠供应商',
    amount: supplierNeedPay,
    owed: true,
    onTap: taps.suppliers,
  }),
]

/**
 * Cost and quantity share one tap handler, and the expiry count has none. No right is checked
 * here, unlike for the balances.
 */
export const stockFigures = (
  sent: Sent<StockTotals> = {},
  taps: Taps<'stock' | 'warnings'> = {},
): Detail[] => [
  { label: '库存成本', amount: sent.totalPurchaseAmount, onTap: taps.stock },
  { label: '库存总量', text: quantityText(sent.totalQuantity), onTap: taps.stock },
  { label: '库存预警', text: quantityText(sent.storeWarnCount), onTap: taps.warnings },
  { label: '效期预警', text: sent.expiredWarnGoodsNum },
]
