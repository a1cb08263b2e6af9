/*
 * Builds the name of an exported sales workbook from the order state, the view's label and the
 * days covered.
 */
import { ORDER_STATE } from '@/domain/documents/types'
import type { Asked } from '@/domain/reporting/report'
import { DATE, dateFormat } from '@/foundation/core/time/dates'

/**
 * A state not listed here adds no prefix.
 */
const STATES: Partial<Record<number, string>> = {
  [ORDER_STATE.sold]: '（已出售状态）',
  [ORDER_STATE.draft]: '（草稿状态）',
  [ORDER_STATE.revoked]: '（撤销状态）',
}

/** "（已出售状态）按客户汇总销售报表_2024-03-01至2024-03-31". */
export function workbookName({ period, filters }: Asked<{ state: number }>, viewText: string) {
  // 全部时间 appears only when both dates come out empty.
  const [first, last] = [period.begin, period.end].map((time) => dateFormat(time, DATE))
  const days = first || last ? `${first}至${last}` : '全部时间'
  return `${STATES[filters.state] ?? ''}${viewText}销售报表_${days}`
}
