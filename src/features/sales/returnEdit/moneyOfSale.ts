import { allPages } from '@/foundation/core/http/allPages'
import { add, leftOrZero, sumBy } from '@/foundation/core/numbers/exact'
import { totalPaid } from '@/domain/documents/rules/payments'
import { goodsAmounts, type SourceMoney } from '@/domain/documents/rules/sourceMoney'
import { getTotalAmount } from '@/domain/documents/rules/savedDocuments'
import { getClientBanlance } from '@/features/clients/api'
import { getOrderDiscount } from '@/features/clients/ledger/api'
import { CLIENT } from '@/features/clients/partyKind'
import { getLedgerSince } from '@/domain/ledger/api'
import { debtChangeOf, isMoneyRecord } from '@/domain/ledger/rules/ledger'
import type { LedgerRecord } from '@/domain/ledger/types'
import { unlessFailed } from '@/foundation/core/http'
import { toastShow } from '@/foundation/platform'
import { getOrder } from '../api'
import { getRefunds } from '../onlineRefunds'
import { SALE } from '../orderKinds'
import { getApplyCouponGoods } from '../pricingApi'
import { wholesaleOrdersGetForMobilePrint } from '../print/salePrint'
import { leftOfSale } from '../rules/leftOfSale'
import { linesOfShopOrder } from '../shopOrderLink'
import type { OrderDetail, OrderGood, SaleOrder } from '../types'
import { getEarlierReturns } from './returnsOfSale'

const UNCHECKED = '没有查到原单的全部收款情况，请核对退款金额'

const amountsOf = (lines: readonly OrderGood[]) => goodsAmounts(lines, (line) => line.trueAmount)

/** What went back online, with the goods that it had paid for. */
async function getRefundsOfSold({ orderGood, ...sale }: OrderDetail) {
  const { updateTime: soldAt } = sale.order
  return Promise.all(
    (await getRefunds(sale)).map(async ({ amount, shopOrderSn, updateTime = soldAt }) => {
      const sold = shopOrderSn
        ? await unlessFailed(linesOfShopOrder(shopOrderSn, orderGood))
        : { lines: orderGood, isReturned: false }
      const goods = sold && amountsOf(sold.lines)
      // The sale may have been a draft when the order was refunded, and have been sold for other money.
      return { amount, goods, ...sold, isDoubtful: !!shopOrderSn && updateTime < soldAt }
    }),
  )
}

export interface SaleMoney extends SourceMoney {
  partyId: number
  partyName: string
  /** Some of what went back online may have been paid for something else. */
  isDoubtful: boolean
  /** By then it was paid in full with the sale itself, or nothing tells what was paid. */
  wasPaidBy(time: number): boolean
  /** Nothing has been let off it or refunded since then. */
  stoodAsNowAt(time: number): boolean
}

/** The sale whose goods come back, unless there is no answer. */
export const getSoldBefore = (ordersSn: string) =>
  unlessFailed(getOrder(ordersSn, SALE.itemType, { isOnlyShown: true }))

/** What came in while she still owed what she did right after the sale. Later money was for something else. */
function moneyForDebt(since: readonly LedgerRecord[], balance: number): number {
  let owed = leftOrZero(balance, sumBy(since, debtChangeOf))
  let money = 0
  for (const record of [...since].reverse()) {
    if (isMoneyRecord(record)) money = add(money, Math.min(Math.max(record.realAmount, 0), owed))
    owed = leftOrZero(owed, Math.max(-debtChangeOf(record), 0))
  }
  return money
}

/** What has come in since a sale, apart from what named it. */
async function getMoneySince({ clientId, ordersSn, ...order }: SaleOrder, balance: number) {
  const ledger = await unlessFailed(getLedgerSince(CLIENT, clientId, order.businessTime))
  const place = ledger?.findIndex(({ businessSn }) => businessSn === ordersSn) ?? -1
  const later = place < 0 ? undefined : ledger?.slice(0, place)
  return later && add(moneyForDebt(later, balance), -order.receiptFinished)
}

/** A client's account before the sale and since. It matters only where payments and receipts have left something. */
async function getAccount(order: SaleOrder) {
  const [now, printable] = await Promise.all([
    unlessFailed(getClientBanlance(order.clientId)),
    unlessFailed(wholesaleOrdersGetForMobilePrint(order.ordersSn)),
  ])
  // While she owes as much as that, no other money has paid it. Her ledger may be long.
  const mayBePaid = now && now.banlance < order.receiptRemain
  return {
    balance: now?.banlance,
    balanceBefore: printable?.order.beforeBalance ?? undefined,
    moneySince: mayBePaid ? await getMoneySince(order, now.banlance) : undefined,
  }
}

const getGoodsOfCoupon = async (couponId: number) =>
  unlessFailed(allPages((page) => getApplyCouponGoods(page, couponId)))

/**
 * What a sale still holds of its goods' money. Where there is no answer, that is what the sale itself tells, and the
 * user is told to check it.
 */
export async function moneyOfSale(ordersSn: string, sale: OrderDetail): Promise<SaleMoney> {
  const { order, saleCombinedPays } = sale
  const { clientId, clientName, promotionId, updateTime: soldAt } = order
  const leftOpen = leftOrZero(getTotalAmount(order), totalPaid(saleCombinedPays))
  const [discount, refunds, returns, account, ofCoupon] = await Promise.all([
    leftOpen && unlessFailed(getOrderDiscount(ordersSn, clientId)),
    unlessFailed(getRefundsOfSold(sale)),
    unlessFailed(getEarlierReturns(ordersSn, clientId)),
    order.receiptRemain > 0 ? getAccount(order) : { balance: 0, balanceBefore: 0 },
    promotionId ? getGoodsOfCoupon(promotionId) : [],
  ])
  const { isPaidUnnamed, ...left } = leftOfSale(sale, {
    refunds: refunds ?? [],
    returns: returns ?? [],
    discount,
    couponGoods: ofCoupon?.length ? ofCoupon.map(({ goodsSn }) => goodsSn) : undefined,
    ...account,
  })
  const isDoubtful = !!refunds?.some((refund) => refund.isDoubtful)
  const isUnsure =
    [discount, refunds, returns, account.balance, account.balanceBefore].includes(undefined) ||
    !!refunds?.some(({ goods }) => !goods)
  if (isUnsure || isDoubtful || isPaidUnnamed) toastShow(UNCHECKED)
  const stoodAt = (time: number) => soldAt > 0 && soldAt <= time
  return {
    ...left,
    partyId: clientId,
    partyName: clientName,
    isDoubtful,
    wasPaidBy: (time) => isUnsure || (leftOpen === 0 && stoodAt(time)),
    stoodAsNowAt: (time) => !discount && !refunds?.length && stoodAt(time),
  }
}

export async function getMoneyOfSale(ordersSn?: string): Promise<SaleMoney | undefined> {
  if (!ordersSn) return undefined
  const sale = await getSoldBefore(ordersSn)
  return sale ? moneyOfSale(ordersSn, sale) : void toastShow(UNCHECKED)
}
