import { less, sumBy, toNumber } from '@/foundation/core/numbers/exact'
import { kindOfNumber } from '@/domain/documents/kinds'
import { totalPaid } from '@/domain/documents/rules/payments'
import { goodsAmounts, without } from '@/domain/documents/rules/returnMoney'
import { getTotalAmount } from '@/domain/documents/rules/savedDocuments'
import { ORDER_STATE } from '@/domain/documents/types'
import { amountPlaces } from '@/domain/lines/rules/lines'
import type { OrderLine } from '@/domain/lines/rules/types'
import { getClientBanlance } from '@/features/clients/api'
import { getOrderDiscount } from '@/features/clients/ledger/api'
import { RequestError, unlessFailed } from '@/foundation/core/http'
import { toastShow } from '@/foundation/platform'
import { getOrder } from '../api'
import { returnLinePolicy } from '../linePolicy'
import { getRefunds } from '../onlineRefunds'
import { SALE, SALE_RETURN } from '../orderKinds'
import { isReturned, moneyWaysOf } from '../rules/exchange'
import { takenOffSale } from '../rules/orderLines'
import { afterReturns, type SettledSale, settledSaleOf } from '../rules/refund'
import { queryRelatedOrderSn } from '../saleList/api'
import { linesOfShopOrder } from '../shopOrderLink'
import type { OrderDetail, OrderGood } from '../types'

const UNCHECKED = '没有查到原单的全部收款情况，请核对退款金额'

const amountsOf = (lines: readonly OrderGood[]) => goodsAmounts(lines, (line) => line.trueAmount)

/**
 * A shop order may have been refunded while its sale was a draft, which was then sold for other money.
 * So its refund is in doubt where the sale has changed since.
 */
async function getRefundsOfSold({ orderGood, ...sale }: OrderDetail, countsDoubtful: boolean) {
  const { updateTime: soldAt } = sale.order
  const refunds = await Promise.all(
    (await getRefunds(sale)).map(async ({ amount, shopOrderSn, updateTime = soldAt }) => {
      const sold = shopOrderSn
        ? await unlessFailed(linesOfShopOrder(shopOrderSn, orderGood))
        : { lines: orderGood, isReturned: false }
      const isDoubtful = !!shopOrderSn && updateTime < soldAt
      return { amount, goods: sold && amountsOf(sold.lines), ...sold, isDoubtful }
    }),
  )
  return refunds.filter(({ isDoubtful }) => countsDoubtful || !isDoubtful)
}

/** The completed returns of a sale. */
async function getReturns(ordersSn: string) {
  const related = await queryRelatedOrderSn(ordersSn)
  if (!related) throw new RequestError('badReply')
  const numbers = (related.afterSalesSn ?? []).filter((sn) => kindOfNumber(sn) === SALE_RETURN)
  const returns = await Promise.all(
    numbers.map((sn) => getOrder(sn, SALE_RETURN.itemType, { isOnlyShown: true })),
  )
  return returns.filter(({ order }) => order.state === ORDER_STATE.sold)
}

/** In main units, what of a sale's goods has not come back yet. Nothing is left of what was taken off it. */
export async function getNotReturned(ordersSn: string, lines: readonly OrderLine[]) {
  const [sale, returns] = await Promise.all([
    getOrder(ordersSn, SALE.itemType, { isOnlyShown: true }),
    getReturns(ordersSn),
  ])
  const quantitiesOf = (lines: readonly OrderGood[]) => goodsAmounts(lines, (line) => line.quantity)
  const cameBack = returns.flatMap(({ orderGood }) => orderGood.filter(isReturned))
  const takenOff = takenOffSale(lines, sale.orderGood).map(({ goodsSn }) => [goodsSn, 0] as const)
  const left = without(quantitiesOf(sale.orderGood), quantitiesOf(cameBack))
  return new Map([...Object.entries(left), ...takenOff])
}

/** What a return has brought back, and what it has left to her credit. */
const moneyOfReturn = ({ order, orderGood }: OrderDetail) => ({
  comesBack: amountsOf(orderGood.filter(isReturned)),
  notPaidOut: moneyWaysOf(order, orderGood).isDueToShop ? 0 : Math.abs(order.receiptRemain),
})

/** What the returns of a sale have not paid out. It is set off against what was owed for the sale. */
export async function getSetOff(ordersSn: string): Promise<number> {
  const returns = await getReturns(ordersSn)
  return toNumber(sumBy(returns.map(moneyOfReturn), ({ notPaidOut }) => notPaidOut))
}

export interface SaleOfReturn extends SettledSale {
  partyId: number
  partyName: string
  /** Some of what went back online may have been paid for something else. */
  isDoubtful?: boolean
  /** By then it was paid in full with the sale itself, or nothing tells what was paid. */
  wasPaidBy(time: number): boolean
}

/** The sale whose goods come back, unless there is no answer. */
export const getSoldBefore = (ordersSn: string) =>
  unlessFailed(getOrder(ordersSn, SALE.itemType, { isOnlyShown: true }))

/** What there is no answer to counts as paid for, and the user is told to check it. */
export async function settle(
  ordersSn: string,
  sale: OrderDetail,
  /** Whoever asks the user before money goes out counts refunds that are in doubt. */
  { countsDoubtful = false } = {},
): Promise<SaleOfReturn> {
  const { order, saleCombinedPays } = sale
  const { clientId, clientName, updateTime: soldAt } = order
  const leftOpen = less(getTotalAmount(order), totalPaid(saleCombinedPays))
  const [discount, refunds] = await Promise.all([
    leftOpen && unlessFailed(getOrderDiscount(ordersSn, clientId)),
    unlessFailed(getRefundsOfSold(sale, countsDoubtful)),
  ])
  const settled = settledSaleOf(sale, { discount, refunds })
  const isOpen = settled.open > 0
  const hasReturns = isOpen || refunds?.some(({ isReturned }) => isReturned)
  const [returns, balance] = await Promise.all([
    hasReturns ? unlessFailed(getReturns(ordersSn)) : [],
    isOpen ? unlessFailed(getClientBanlance(clientId)) : { banlance: 0 },
  ])
  const places = amountPlaces(returnLinePolicy())
  const earlier = (returns ?? []).map(moneyOfReturn)
  const left = afterReturns(settled, earlier, { owed: balance?.banlance, places })
  // A receipt that names no order does not tell what it has let off this one.
  const isPaidUnnamed = left.open < afterReturns(settled, earlier, { places }).open
  const isUnsure =
    [discount, refunds, returns, balance].includes(undefined) ||
    refunds?.some(({ goods }) => !goods)
  if (isPaidUnnamed || isUnsure) toastShow(UNCHECKED)
  const isDoubtful = refunds?.some((refund) => refund.isDoubtful)
  const wasPaidBy = (time: number) => isUnsure || (leftOpen === 0 && soldAt > 0 && soldAt <= time)
  return { ...left, partyId: clientId, partyName: clientName, wasPaidBy, isDoubtful }
}

export async function getSettledSale(ordersSn?: string): Promise<SaleOfReturn | undefined> {
  if (!ordersSn) return undefined
  const sale = await getSoldBefore(ordersSn)
  return sale ? settle(ordersSn, sale) : void toastShow(UNCHECKED)
}
