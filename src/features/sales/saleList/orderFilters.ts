/*
 * Defines how orders can be filtered: the fields on offer, the defaults, the longest period and
 * the query made from the choices. The same period limit serves the filter field and the list.
 * Sales and returns share the fields, with a few that differ by kind.
 */
import { shopFilter, staffFilter, storehouseFilter } from '@/domain/company/pickers/filterFields'
import { setting } from '@/domain/company/settings'
import type { Saler } from '@/domain/company/types'
import {
  type DocumentFilters,
  ORDER_SOURCES,
  OWN_SOURCES,
  periodFilter,
  PRINT_FILTERS,
  yesOrNoFilter,
} from '@/domain/documents/list/listFilters'
import type { YesOrNo } from '@/domain/documents/types'
import { clientFilter } from '@/features/clients/pickers/clientFilter'
import { getDayEnd, getOffsetDayBegin, toDayjs } from '@/foundation/core/time/dates'
import { isInDays, type SpanLimit } from '@/foundation/core/time/periods'
import type { FilterField, WithGaps } from '@/foundation/widgets'
import type { OrderKind } from '../orderKinds'

interface OrderFilters extends DocumentFilters {
  clientIsNull?: boolean
  saler?: Saler
  /** Goods of the order have come back. */
  hasRefund?: YesOrNo
  usedPromotion?: YesOrNo
  debtStatus?: YesOrNo
  orderSource?: number
  remarkKey?: string
  deliverySn?: string
}

const MOST_DAYS = 366

/** The other bound follows to one day more than is allowed. */
export const limitOrderPeriod: SpanLimit = (moved, begin, end) => {
  const isBegin = moved === 'begin'
  // Within the limit the bound that was not moved comes back with its own time and without a
  // message.
  if (isInDays(begin, end, MOST_DAYS)) return { time: toDayjs(isBegin ? end : begin).valueOf() }
  // Moving the begin to 2023-01-01 with an end of 2024-06-01 sets the end to the start of
  // 2024-01-03, 367 days on. Moving the end counts back by the same number.
  const time = isBegin
    ? getOffsetDayBegin(begin, MOST_DAYS + 1)
    : getOffsetDayBegin(end, -MOST_DAYS - 1)
  const message = isBegin
    ? '查询时间跨度不可大于366天，已将查询结束时间调前。如需查询更多，请查看销售报表！'
    : '查询时间跨度不可大于366天，已将查询开始时间调后。如需查询更多，请查看销售报表！'
  return { time: time.getTime(), message }
}

export const ORDER_PERIOD = { limit: limitOrderPeriod }

const DAYS_AHEAD = 30

/**
 * With the setting on, the period gets an end but no begin: on 1 March it reaches to the end of 31
 * March, so orders dated ahead are included. With it off there are no defaults.
 */
export function noOrderFilters(): OrderFilters {
  if (!setting('futureDateOrdersEnabled')) return {}
  return { period: { end: getDayEnd(getOffsetDayBegin(Date.now(), DAYS_AHEAD)).getTime() } }
}

/**
 * A chosen client overrides the wish for orders without one: with party 7 and clientIsNull true,
 * clientId is 7 and clientIsNull undefined. The fallback also turns false into undefined, so an
 * unset switch does not ask for the opposite.
 */
export const ownQuery = (filters: OrderFilters) => ({
  clientId: filters.party?.val,
  clientIsNull: (!filters.party && filters.clientIsNull) || undefined,
  salerId: filters.saler?.val,
  hasRefund: filters.hasRefund,
  usedPromotion: filters.usedPromotion,
  debtStatus: filters.debtStatus,
  orderSource: filters.orderSource,
  remarkKey: filters.remarkKey,
  deliverySn: filters.deliverySn,
})

/**
 * The client field and the no-client switch name each other in excludes, as an order cannot match
 * both. For a return the refund entry is false, a gap that the list type allows.
 */
export const orderFilterFields = ({
  isReturn,
  texts,
}: OrderKind): WithGaps<FilterField<OrderFilters>> => [
  periodFilter(ORDER_PERIOD),
  { ...clientFilter('party'), excludes: ['clientIsNull'] },
  { kind: 'switch', key: 'clientIsNull', label: '只看无客户的单据', excludes: ['party'] },
  staffFilter('saler', '销售员'),
  staffFilter('handler', '制单人'),
  storehouseFilter('storehouse', { withStopped: true }),
  shopFilter('store'),
  { kind: 'text', key: 'remarkKey', label: '备注', placeholder: '备注中的文字' },
  { kind: 'text', key: 'deliverySn', label: '物流单号' },
  yesOrNoFilter('debtStatus', '结算状态', isReturn ? texts.open : `有${texts.open}`, '已结清'),
  !isReturn && yesOrNoFilter('hasRefund', '退货状态', '有退货', '无退货'),
  yesOrNoFilter('usedPromotion', '积分、优惠券', '已使用', '未使用'),
  {
    kind: 'chips',
    key: 'orderSource',
    label: '单据来源',
    options: isReturn ? OWN_SOURCES : ORDER_SOURCES,
  },
  ...PRINT_FILTERS,
]
