/*
 * Translates an order type and period of the revenue report into the condition with which the sale
 * report opens, always for sold orders.
 */
import type { Period } from '@/foundation/widgets'
import { SourceTerminalData } from '../sourceTerminals'
import { timePeriodOf } from '../timePeriods'
import { REVENUE_ORDER_TYPE } from './types'

const { retail, sale, saleReturn } = REVENUE_ORDER_TYPE

export const orderTypeMap: Partial<Record<number, string>> = {
  [retail]: SourceTerminalData.RETAILUN.text,
  [sale]: '销售单',
  [saleReturn]: '退货单',
}

/**
 * Without an order type the lookup uses 0, which has no entry here; spreading the resulting
 * undefined adds nothing, so the condition stays open to all kinds.
 */
const NARROWED_TO: Partial<Record<number, object>> = {
  [retail]: { sourceTerminal: SourceTerminalData.RETAILUN },
  [sale]: { businessTypeObj: { val: 1, text: '销售' } },
  [saleReturn]: { businessTypeObj: { val: 2, text: '退货' } },
}

/** What the sale report starts with to show one kind of orders. */
export function saleReportCondition(orderType: number | undefined, period: Period) {
  const timePeriod = timePeriodOf(period)
  return {
    beginTime: period.begin,
    endTime: period.end,
    orderStatusObj: { val: '2', text: '已出售' },
    ...NARROWED_TO[orderType ?? 0],
    ...(timePeriod && { timePeriod }),
  }
}
