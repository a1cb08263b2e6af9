import { shopFilter, staffFilter, storehouseFilter } from '@/domain/company/pickers/filterFields'
import { clientFilter } from '@/features/clients/pickers/clientFilter'
import { getOffsetDayBegin, toDayjs } from '@/foundation/core/time/dates'
import { isInDays, type SpanLimit } from '@/foundation/core/time/periods'
import type { ComStoreOption, Storehouse } from '@/domain/company/types'
import { type Period, periodQuery, useFilters } from '@/foundation/widgets'
import type { OrderKind } from '../orderKinds'
import { ORDER_SOURCE, type OrderQuery } from '../orderTypes'
import type { YesOrNo } from '@/domain/documents/types'

interface Person {
  val: number
  text: string
}

type SentAsChosen =
  'hasRefund' | 'orderSource' | 'usedPromotion' | 'printStatus' | 'debtStatus' | 'remarkKey'

interface OrderFilters extends Pick<OrderQuery, SentAsChosen | 'clientIsNull'> {
  period?: Period
  client?: Person
  saler?: Person
  handler?: Person
  dept?: Storehouse
  store?: ComStoreOption
  isShowPrintCounts?: boolean
}

const MOST_DAYS = 366

/** The other bound follows to one day more than is allowed. */
export const limitOrderPeriod: SpanLimit = (moved, begin, end) => {
  const isBegin = moved === 'begin'
  if (isInDays(begin, end, MOST_DAYS)) return { time: toDayjs(isBegin ? end : begin).valueOf() }
  const time = isBegin
    ? getOffsetDayBegin(begin, MOST_DAYS + 1)
    : getOffsetDayBegin(end, -MOST_DAYS - 1)
  const message = isBegin
    ? '查询时间跨度不可大于366天，已将查询结束时间调前。如需查询更多，请查看销售报表！'
    : '查询时间跨度不可大于366天，已将查询开始时间调后。如需查询更多，请查看销售报表！'
  return { time: time.getTime(), message }
}

export function queryOf(filters: OrderFilters): OrderQuery {
  const {
    period,
    client,
    clientIsNull,
    saler,
    handler,
    dept,
    store,
    isShowPrintCounts,
    ...chosen
  } = filters
  return {
    ...chosen,
    ...periodQuery(period),
    clientId: client?.val,
    clientIsNull: client ? undefined : clientIsNull,
    salerId: saler?.val,
    handlerId: handler?.val,
    depotId: dept?.id,
    storeId: store?.val,
    isShowPrintCounts: isShowPrintCounts ? 1 : undefined,
  }
}

const SOURCES = [
  { value: ORDER_SOURCE.phone, text: '手机开单' },
  { value: ORDER_SOURCE.computer, text: '电脑开单' },
  { value: ORDER_SOURCE.brdShop, text: 'Brindle商城' },
]

function yesOrNo(yes: string, no: string) {
  const options: { value: YesOrNo; text: string }[] = [
    { value: 1, text: yes },
    { value: 0, text: no },
  ]
  return { kind: 'chips', options } as const
}

export function useOrderFilters({ isReturn, texts }: OrderKind) {
  return useFilters<OrderFilters>(
    () => ({}),
    () => [
      { kind: 'period', key: 'period', label: '开单时间', optional: true, limit: limitOrderPeriod },
      { ...clientFilter('client'), excludes: ['clientIsNull'] },
      { kind: 'switch', key: 'clientIsNull', label: '只看无客户的单据', excludes: ['client'] },
      staffFilter('saler', '销售员', { isSearchParam: true }),
      staffFilter('handler', '制单人', { isSearchParam: true }),
      storehouseFilter('dept'),
      shopFilter('store'),
      { kind: 'text', key: 'remarkKey', label: '备注', placeholder: '备注中的文字' },
      { ...yesOrNo(`有${texts.open}`, '已结清'), key: 'debtStatus', label: '结算状态' },
      { ...yesOrNo('已打印', '未打印'), key: 'printStatus', label: '打印状态' },
      !isReturn && { ...yesOrNo('有退货', '无退货'), key: 'hasRefund', label: '退货状态' },
      !isReturn && { ...yesOrNo('已使用', '未使用'), key: 'usedPromotion', label: '积分、优惠券' },
      {
        kind: 'chips',
        key: 'orderSource',
        label: '单据来源',
        options: SOURCES.filter(({ value }) => !isReturn || value !== ORDER_SOURCE.brdShop),
      },
      { kind: 'switch', key: 'isShowPrintCounts', label: '显示打印次数' },
    ],
  )
}
