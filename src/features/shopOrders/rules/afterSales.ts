import { AFTER_SALES_STATE, AFTER_SALES_TYPE } from '../afterSalesTypes'
import type { AfterSalesGoods, MemberOrdersAfterSales } from '../afterSalesTypes'
import { quotient, toNumber } from '@/foundation/core/numbers/exact'
import { joinFacts } from '@/foundation/core/text/texts'
import type { AfterSalesRequest } from '../types'
import type { ShownLine } from './shopOrders'

/** What the shop can do about a request. She can always be asked. */
export type AfterSalesAction = 'reject' | 'agreeToReturn' | 'receiveAndRefund' | 'refund'

interface ReturnOrderState {
  name: string
  actions: AfterSalesAction[]
}

const { refund, rejectAndRefund } = AFTER_SALES_TYPE

export const AFTER_SALES_TYPES = [
  { value: rejectAndRefund, text: '退货退款' },
  { value: refund, text: '仅退款' },
]

export const afterSalesTypeText = (type: string) =>
  AFTER_SALES_TYPES.find(({ value }) => value === type)?.text ?? type

const { waitsForShop, waitsForParcel, waitsForReceipt } = AFTER_SALES_STATE
const { refundFailed, refunding, completed, closed } = AFTER_SALES_STATE

/** The shop has still to decide, or to receive what comes back. */
export const isOpenRequest = ({ afterSalesState }: Pick<AfterSalesRequest, 'afterSalesState'>) =>
  [waitsForShop, waitsForParcel, waitsForReceipt].some((state) => state === Number(afterSalesState))

/** The goods have come back, and the money has gone or is on its way. */
export const isReturnedRequest = ({ afterSalesType, afterSalesState }: AfterSalesRequest) =>
  afterSalesType === rejectAndRefund &&
  [refunding, completed].some((state) => state === Number(afterSalesState))

type Shown = Pick<
  MemberOrdersAfterSales,
  'afterSalesType' | 'afterSalesState' | 'businessType' | 'refuseReason'
>

const done = (name: string): ReturnOrderState => ({ name, actions: [] })

/** `remark` is why the payment service refused a refund. Nothing for a state that is not known. */
export function returnOrderState(request: Shown, remark = ''): ReturnOrderState | undefined {
  const { afterSalesType, businessType, refuseReason } = request
  const state = Number(request.afterSalesState)
  if (state === refundFailed) return done(remark ? `退款失败，${remark}` : '退款失败')
  if (state === refunding) return done('退款中')
  if (state === completed)
    return done(`已完成，${Number.parseInt(String(businessType)) === 0 ? '线下' : ''}退款成功`)
  if (state === closed) return done(refuseReason ? '已关闭' : '已关闭，买家取消售后申请')
  if (afterSalesType === refund) {
    return state === waitsForShop
      ? { name: '待商家处理，买家已申请仅退款', actions: ['reject', 'refund'] }
      : undefined
  }
  switch (state) {
    case waitsForShop:
      return { name: '待商家处理，买家已申请退货退款', actions: ['reject', 'agreeToReturn'] }
    case waitsForParcel:
      return { name: '待买家退货，商家已同意售后', actions: ['reject', 'receiveAndRefund'] }
    case waitsForReceipt:
      return { name: '待商家收货，买家已退货', actions: ['reject', 'receiveAndRefund'] }
    default:
      return undefined
  }
}

/** The shop's reasons, by their codes. 0 stands for none. */
export const REFUSE_REASONS = [
  { value: 1, text: '商品已发出' },
  { value: 2, text: '影响二次销售' },
  { value: 3, text: '超过售后期限' },
  { value: 4, text: '已与买家协商一致' },
  { value: 9, text: '其他' },
]

export const refuseReasonText = (code?: number) =>
  REFUSE_REASONS.find(({ value }) => value === Number(code))?.text ?? ''

function packetText({ quantity, packetNumber }: AfterSalesGoods): string {
  if (!packetNumber || quantity === undefined) return ''
  return `${toNumber(quotient(quantity, packetNumber))}包×${packetNumber}`
}

/** The variants are told by their specs, and by their own pictures where there are any. */
export function toShownLines(goods: readonly AfterSalesGoods[]): ShownLine[] {
  const hasPictures = new Set(goods.flatMap((line) => (line.skuImgUrl ? line.goodsSn : [])))
  return goods.map((line) => ({
    ...line,
    specs: joinFacts(line.colorName, line.sizeName, packetText(line)),
    picture: hasPictures.has(line.goodsSn) ? line.skuImgUrl || line.goodsImg : undefined,
  }))
}
