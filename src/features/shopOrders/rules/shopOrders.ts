import { DeliveryServiceType } from '@/domain/documents/delivery/types'
import type { OrderGood } from '@/features/sales/types'
import {
  add,
  cut,
  product,
  quotient,
  roundHalfUp,
  sum,
  sumBy,
  toNumber,
} from '@/foundation/core/numbers/exact'
import { MEMBER_ORDER_STATE, PAYMENT_TYPE, type ShopOrder, type ShopOrderLine } from '../types'

/** A line that also tells its variant. */
export interface ShownLine extends ShopOrderLine {
  specs?: string
  picture?: string
}

/** A line as it is shown and repriced. */
export interface PricedLine extends Pick<
  ShownLine,
  'specs' | 'picture' | 'id' | 'unit' | 'quantity' | 'unitQuantity' | 'price' | 'truePrice'
> {
  /** The true price in percent of the price; 100 gives no discount. */
  discount?: number
}

/** The lines of one goods number. What the goods are comes from the first of them. */
export interface GoodsGroup extends Pick<
  ShopOrderLine,
  'goodsSn' | 'goodsImg' | 'spuId' | 'skuEnable' | 'isUseClientLastPrice' | 'promotionType'
> {
  goodName: string
  /** In tenths, as shops write it: 8.5 is 85 percent, and 10 no discount. */
  promotionDiscount: number
  goods: PricedLine[]
}

/** Cut, never rounded, and without its sign. */
export const fixedAmount = (value: number | undefined) => cut(Math.abs(value || 0), 2)

function discountOf(truePrice?: number, price?: number): number | undefined {
  if (price === 0) return 100
  if (price === undefined || truePrice === undefined) return undefined
  return roundHalfUp(quotient(product(truePrice, 100), price), 2)
}

export function groupGoods(lines: readonly ShownLine[]): GoodsGroup[] {
  const groups = new Map<string, GoodsGroup>()
  for (const line of lines) {
    const { id, unit, quantity, unitQuantity, price, truePrice, specs, picture } = line
    const discount = discountOf(truePrice, price)
    const figures = { quantity, unitQuantity, price, truePrice, discount }
    const entry = { id, unit, specs, picture, ...figures }
    const group = groups.get(line.goodsSn)
    if (group) group.goods.push(entry)
    else {
      const {
        goodsSn,
        goodsName: goodName,
        goodsImg,
        spuId,
        skuEnable,
        isUseClientLastPrice,
      } = line
      groups.set(line.goodsSn, {
        goodsSn,
        goodName,
        goodsImg,
        spuId,
        skuEnable,
        isUseClientLastPrice,
        promotionType: line.promotionType,
        promotionDiscount: toNumber(quotient(line.promotionDiscount || 100, 10)),
        goods: [entry],
      })
    }
  }
  return [...groups.values()]
}

/**
 * What of a sale's lines is this order's, for its return: no more than it had ordered of each unit.
 * Others may have been merged into the sale, and then the lines at its own price go first.
 */
export function soldForOrder(
  { memberOrdersDtList }: Pick<ShopOrder, 'memberOrdersDtList'>,
  sold: readonly OrderGood[],
): OrderGood[] {
  const taken = new Map(sold.map((good) => [good, 0]))
  for (const { goodsSn, unit, truePrice, unitQuantity } of memberOrdersDtList) {
    const own = sold.filter((good) => good.goodsSn === goodsSn && good.unit === unit)
    const isAtPrice = (good: OrderGood) => good.truePrice === truePrice
    let left = unitQuantity ?? toNumber(sumBy(own, (good) => good.unitQuantity))
    for (const good of [...own.filter(isAtPrice), ...own.filter((good) => !isAtPrice(good))]) {
      const before = taken.get(good) ?? 0
      const more = Math.min(left, add(good.unitQuantity, -before))
      taken.set(good, add(before, more))
      left = add(left, -more)
    }
  }
  return sold.flatMap((good) => {
    const unitQuantity = taken.get(good) ?? 0
    if (unitQuantity === good.unitQuantity) return good
    const quantity = toNumber(product(unitQuantity, good.rate))
    const trueAmount = good.trueAmount && toNumber(product(unitQuantity, good.truePrice))
    return unitQuantity > 0 ? { ...good, unitQuantity, quantity, trueAmount } : []
  })
}

/** What a true price makes of a line. An untouched one stays, whatever places it has. */
export function repriced(line: PricedLine, typed: number | undefined): PricedLine {
  if (typed === line.truePrice) return line
  if (typed === undefined) return { ...line, truePrice: 0, discount: 0 }
  const truePrice = line.price === 0 ? 0 : fixedAmount(typed)
  return { ...line, truePrice, discount: discountOf(truePrice, line.price) }
}

/** A line that is given away counts in neither, nor does one without a price. */
export function totalsOf(groups: readonly GoodsGroup[]) {
  const counted = groups.flatMap(({ goods }) =>
    goods.filter(
      ({ price, discount, unitQuantity }) =>
        price !== undefined && discount !== 0 && unitQuantity !== 0,
    ),
  )
  return {
    trueTotalAmount: toNumber(
      sum(counted.map((line) => product(line.truePrice, line.unitQuantity))),
    ),
    totalQuantity: toNumber(sumBy(counted, (line) => line.unitQuantity)),
  }
}

const { toPay, toConfirm, toDeliver, toReceive, completed, cancelled } = MEMBER_ORDER_STATE

const STATE_TEXTS = new Map<number, string>([
  [toPay, '待付款'],
  [toConfirm, '待确认'],
  [toDeliver, '待出售'],
  [toReceive, '待收货'],
  [completed, '已完成'],
  [cancelled, '已撤销'],
])

/** Cash on delivery waits for the shop, not for money. */
export function orderStateText({ state, paymentType }: Pick<ShopOrder, 'state' | 'paymentType'>) {
  if (state === undefined) return ''
  if (state === toPay && paymentType === PAYMENT_TYPE.cod) return '待确认'
  return STATE_TEXTS.get(state) ?? '其它'
}

/** What waits for the shop or for money stands out. */
export function orderStateTone({ state }: Pick<ShopOrder, 'state'>) {
  if (state === toPay || state === toConfirm || state === toDeliver) return 'warning'
  return state === cancelled ? 'neutral' : 'good'
}

export const PAYMENT_TYPES = [
  { value: PAYMENT_TYPE.cod, text: '货到付款' },
  { value: PAYMENT_TYPE.wxpay, text: '微信支付' },
  { value: PAYMENT_TYPE.qrcodeTransfer, text: '微信转账' },
  { value: PAYMENT_TYPE.balance, text: '余额支付' },
  { value: PAYMENT_TYPE.alipay, text: '支付宝' },
]

export const paymentTypeText = (paymentType: string) =>
  PAYMENT_TYPES.find(({ value }) => value === paymentType)?.text ?? (paymentType || '未选择')

const REFUNDS: Record<string, string> = {
  refund_pending: '已申请退款',
  refund_success: '已退款',
  refund_error: '退款失败',
}

/** What became of the online refund, if one was asked for. */
export const refundText = (refundStatus: string) => REFUNDS[refundStatus] ?? ''

export const DELIVERY_TYPES = [
  { value: DeliveryServiceType.selfPickUp, text: '自提' },
  { value: DeliveryServiceType.songche, text: '送货上门' },
  { value: DeliveryServiceType.normal, text: '快递' },
]

export const deliveryTypeText = (deliveryType?: number) =>
  DELIVERY_TYPES.find(({ value }) => value === deliveryType)?.text ?? ''

/** What is asked before an order is cancelled. Her money never goes back by itself. */
export function cancelQuestion({ paymentStatus, paymentType }: ShopOrder): string {
  if (paymentStatus !== 1) return '撤销后，该单据将不可转为销售单，是否确认撤销？'
  if (paymentType === PAYMENT_TYPE.wxpay) {
    return '该订单买家已使用微信公众号支付付款,撤销订单不会自动退款，如需在线退款请单独操作点击退款！'
  }
  return `该订单买家已使用${paymentTypeText(paymentType)}付款，撤销后请自行与买家进行退款操作！`
}
