/*
 * Holds the conditions by which the order list is narrowed: their starting values, the fields that
 * edit them and their translation into a query. The chips and pickers fill an EshopOrderFilters,
 * in which an absent key means no condition. queryOf then flattens that object, together with the
 * consignee searched for, into the parameters of the request.
 */
import {
  getDayBeginStr,
  getOffsetDayBegin,
  getOffsetDayBeginStr,
} from '@/foundation/core/time/dates'
import {
  chooseOne,
  type FilterField,
  type OpenPeriod,
  periodUntilToday,
  refuseReversed,
} from '@/foundation/widgets'
import { getAllEshops } from '../api'
import type { Named } from '../rules/choices'
import { STATUS_OPTIONS } from '../rules/orders'
import { SHOP_TYPES } from '../types'

export interface EshopOrderFilters {
  /** When it was paid. */
  period?: OpenPeriod
  status?: string
  isSend?: number
  isPrintExpress?: number
  isTransToWholesaleOrder?: number
  /**
   * Holds the 1 or 0 of a yes/no chip, not a number of refunds, and is sent as `isRefund`.
   */
  thirdOrderRefundCount?: number
  /**
   * The whole choice is kept so that its name can be shown without a lookup; the query takes just
   * the id.
   */
  eshop?: Named
  shopType?: string
  orderSn?: string
  thirdOrderSn?: string
}

const DAYS_SHOWN = 30

export const usualFilters = (): EshopOrderFilters => ({
  period: periodUntilToday(getOffsetDayBegin(Date.now(), -DAYS_SHOWN)),
})

/**
 * The 0 of "no" is a real choice, so code that reads these values must test for undefined, not for
 * truthiness.
 */
const either = (yes: string, no: string) => [
  { value: 1, text: yes },
  { value: 0, text: no },
]

export const eshopOrderFields = (): FilterField<EshopOrderFilters>[] => [
  { kind: 'chips', key: 'status', label: '交易状态', options: STATUS_OPTIONS },
  { kind: 'chips', key: 'isSend', label: '发货', options: either('已发货', '未发货') },
  {
    kind: 'chips',
    key: 'isTransToWholesaleOrder',
    label: '转销售单',
    options: either('已转', '未转'),
  },
  {
    kind: 'chips',
    key: 'isPrintExpress',
    label: '快递单',
    options: either('已打印', '未打印'),
  },
  {
    kind: 'chips',
    key: 'thirdOrderRefundCount',
    label: '退款',
    options: either('有退款', '无退款'),
  },
  { kind: 'chips', key: 'shopType', label: '网店类型', options: SHOP_TYPES },
  {
    kind: 'picker',
    key: 'eshop',
    label: '网店',
    pick: (current?: Named) =>
      chooseOne({
        title: '网店',
        items: getAllEshops,
        selected: current?.id,
        key: ({ id }) => id,
        text: ({ name }) => name,
      }),
    text: ({ name }: Named) => name,
  },
  {
    kind: 'period',
    key: 'period',
    label: '付款时间',
    optional: true,
    openEnded: true,
    maxDays: Infinity,
    check: refuseReversed('开始日期不能大于结束日期，请您重新选择日期'),
  },
  { kind: 'text', key: 'orderSn', label: '订单号' },
  { kind: 'text', key: 'thirdOrderSn', label: '网店订单号' },
]

/** A condition without a value goes as an empty text, and 0 means "no". */
export function queryOf(filters: EshopOrderFilters, consignee: string) {
  // `period`, `eshop` and the refund chip are taken out first because they are sent under other
  // names or in another form.
  const { period, eshop, thirdOrderRefundCount: isRefund, ...conditions } = filters
  // Both ends are optional. The end goes as the beginning of the day after it, so that the last
  // day counts in full: 3 May to 5 May gives the beginnings of 3 May and 6 May.
  const { begin, end } = period ?? {}
  const { orderSn = '', thirdOrderSn = '', status = '', shopType = '' } = conditions
  // Defaults replace undefined alone, so a chosen 0 is still sent as 0; `||` would turn "no" into
  // no condition.
  const { isSend = '', isPrintExpress = '', isTransToWholesaleOrder = '' } = conditions
  return {
    consignee,
    orderSn,
    thirdOrderSn,
    status,
    shopType,
    isSend,
    isPrintExpress,
    isTransToWholesaleOrder,
    isRefund: isRefund ?? '',
    eshopId: eshop?.id ?? '',
    payTimeBegin: begin ? getDayBeginStr(begin) : '',
    payTimeEnd: end ? getOffsetDayBeginStr(end, 1) : '',
  }
}
