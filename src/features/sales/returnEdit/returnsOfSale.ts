import { RequestError } from '@/foundation/core/http'
import { sumBy, toNumber } from '@/foundation/core/numbers/exact'
import { kindOfNumber } from '@/domain/documents/kinds'
import {
  type EarlierReturn,
  type GoodsAmounts,
  goodsAmounts,
  without,
} from '@/domain/documents/rules/sourceMoney'
import { ORDER_STATE } from '@/domain/documents/types'
import type { OrderLine } from '@/domain/lines/rules/types'
import { getOrder } from '../api'
import { SALE, SALE_RETURN } from '../orderKinds'
import { isReturned, isSold, moneyWaysOf } from '../rules/exchange'
import { takenOffSale } from '../rules/orderLines'
import { quantityOut } from '../rules/savedOrders'
import { queryRelatedOrderSn } from '../saleList/api'
import type { OrderDetail, OrderGood } from '../types'

/** Those that were completed. */
async function getReturns(ordersSn: string): Promise<OrderDetail[]> {
  const related = await queryRelatedOrderSn(ordersSn)
  if (!related) throw new RequestError('badReply')
  const numbers = (related.afterSalesSn ?? []).filter((sn) => kindOfNumber(sn) === SALE_RETURN)
  const returns = await Promise.all(
    numbers.map((sn) => getOrder(sn, SALE_RETURN.itemType, { isOnlyShown: true })),
  )
  return returns.filter(({ order }) => order.state === ORDER_STATE.sold)
}

/** What has come back, less the same goods that were taken in exchange. */
function goodsBack(lines: readonly OrderGood[], figure: 'trueAmount' | 'quantity'): GoodsAmounts {
  const figuresOf = (some: readonly OrderGood[]) => goodsAmounts(some, (line) => line[figure])
  return without(figuresOf(lines.filter(isReturned)), figuresOf(lines.filter(isSold)))
}

/**
 * In main units, what of a sale's goods has left and not come back yet. Nothing is left of what was taken off it.
 */
export async function getNotReturned(ordersSn: string, lines: readonly OrderLine[]) {
  // Where the sale is refused, nothing tells its returns either: that it is refused has to come first.
  const sale = await getOrder(ordersSn, SALE.itemType, { isOnlyShown: true })
  const returns = await getReturns(ordersSn)
  const wentOut = goodsAmounts(sale.orderGood, (line) => quantityOut(sale.order, line))
  const left = returns.reduce(
    (still, { orderGood }) => without(still, goodsBack(orderGood, 'quantity')),
    wentOut,
  )
  const takenOff = takenOffSale(lines, sale.orderGood).map(({ goodsSn }) => [goodsSn, 0] as const)
  return new Map([...Object.entries(left), ...takenOff])
}

/** What each return of a client's sale has done to its money. */
export async function getEarlierReturns(ordersSn: string, clientId: number) {
  return (await getReturns(ordersSn)).map(({ order, orderGood }): EarlierReturn => {
    const { isDueToShop } = moneyWaysOf(order, orderGood)
    // What another client keeps as her credit has left this one's sale like money.
    const isPaidOut = isDueToShop || order.clientId !== clientId
    return {
      goesBack: goodsBack(orderGood, 'trueAmount'),
      letOff: isDueToShop ? -order.wipeZero : order.wipeZero,
      notPaidOut: isPaidOut ? 0 : order.receiptRemain,
    }
  })
}

/** What the returns of a client's sale have not paid out. It is set off against what was owed for the sale. */
export async function getSetOff(ordersSn: string, clientId: number): Promise<number> {
  const returns = await getEarlierReturns(ordersSn, clientId)
  return toNumber(sumBy(returns, ({ notPaidOut }) => notPaidOut))
}
