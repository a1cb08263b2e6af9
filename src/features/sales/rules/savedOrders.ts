import { product, roundHalfUp, sum, sumBy, toBig, toNumber } from '@/foundation/core/numbers/exact'
import { GOODS_TRADE_TYPE } from '@/domain/lines/rules/types'
import type { RelatedOrders } from '../orderTypes'
import type { CombinedPay, OrderGood, SaleOrder } from '../types'

type Amounts = Pick<SaleOrder, 'trueTotalAmount'> &
  Partial<Pick<SaleOrder, 'otherCost' | 'wipeZero'>>

/** What an order comes to. A return may arrive below 0, and shows what goes back. */
export function getTotalAmount({ trueTotalAmount, otherCost, wipeZero }: Amounts): number {
  return toNumber(toBig(trueTotalAmount).abs().plus(toBig(otherCost)).minus(toBig(wipeZero)))
}

/** The lines of one goods item, with what its first line says of it. */
export interface GoodsGroup extends Pick<
  OrderGood,
  'goodsSn' | 'name' | 'specs' | 'imgUrl' | 'number' | 'storageLocationName'
> {
  unitList: OrderGood[]
}

export function goodsGroupsOf(lines: readonly OrderGood[]): GoodsGroup[] {
  const groups = new Map<string, GoodsGroup>()
  for (const line of lines) {
    const { goodsSn, goodName: name, specs, imgUrl, number, storageLocationName } = line
    const facts = { goodsSn, name, specs, imgUrl, number, storageLocationName }
    const group: GoodsGroup = groups.get(goodsSn) ?? { ...facts, unitList: [] }
    group.unitList.push(line)
    groups.set(goodsSn, group)
  }
  return [...groups.values()]
}

type Traded = Pick<OrderGood, 'type' | 'truePrice' | 'unitQuantity'>

export const isSold = (line: Traded) => line.type === GOODS_TRADE_TYPE.WHOLESALE

/** A return's goods that came back, and those that were given in exchange. */
export function saleReturnCalcTotalAmount(lines: readonly Traded[], pricePrecision: number) {
  const totalsOf = (some: Traded[]) => ({
    quantity: toNumber(sumBy(some, (line) => line.unitQuantity)),
    amount: toNumber(
      sum(
        some.map((line) => roundHalfUp(product(line.truePrice, line.unitQuantity), pricePrecision)),
      ),
    ),
  })
  const sold = totalsOf(lines.filter(isSold))
  const returned = totalsOf(lines.filter((line) => !isSold(line)))
  return {
    saleTotalQuantity: sold.quantity,
    saleTotalAmount: sold.amount,
    returnTotalQuantity: returned.quantity,
    returnTotalAmount: returned.amount,
  }
}

type Pay = Pick<CombinedPay, 'payType' | 'tradeStatus' | 'amount'>

const ONLINE_PAY_LABELS: Partial<Record<string, string>> = {
  alipayBarPay: '支付宝支付',
  wxpayScanPay: '微信支付',
  pos: 'POS支付',
}

export function getCombinedPayType({ payType = '' }: Pick<Pay, 'payType'>): string {
  return ONLINE_PAY_LABELS[payType] ?? (payType === 'cash' ? '收款金额' : '支付金额')
}

const collectedOnline = (pays: readonly Pay[]) =>
  pays.filter(
    ({ payType = '', tradeStatus }) => tradeStatus === 'success' && ONLINE_PAY_LABELS[payType],
  )

export const getAllPayAmount = (pays: readonly Pay[]) =>
  toNumber(sumBy(collectedOnline(pays), (pay) => pay.amount))

/** A draft that was paid by scan or by card, but not both, waits for the rest of its money. */
export function isPartlyPaid(pays: readonly Pay[]): boolean {
  return new Set(collectedOnline(pays).map(({ payType }) => payType === 'pos')).size === 1
}

/** The store-outs that the user is asked to revoke along. With other documents, the back end decides. */
export function storeOutsToRevoke(related: RelatedOrders = {}): string[] {
  const { afterSalesSn, receiptSnList, outSnList } = related
  return afterSalesSn?.length || receiptSnList?.length ? [] : (outSnList ?? [])
}

/** The retail checkout has one line for each unit of a goods item, and cannot take such lines. */
export function hasRepeatedUnit(lines: readonly Pick<OrderGood, 'goodsSn' | 'unitId'>[]): boolean {
  return new Set(lines.map(({ goodsSn, unitId }) => `${goodsSn}-${unitId}`)).size < lines.length
}
