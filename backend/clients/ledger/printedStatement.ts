/*
 * Builds a client's printable statement for a period, once the right, the query and the dates have
 * been checked.
 */
import type { PrintableStatement } from '@/features/clients/print/statement'
import type { ClientRecordDTO } from '@/domain/printing/types'
import { type Call, requireRight } from '../../frame/area'
import { refuse } from '../../frame/replies'
import { periodOf } from '../../frame/days'
import { readStatement } from './statement'

export function readPrintableStatement(call: Call, query?: ClientRecordDTO): PrintableStatement {
  requireRight(call.user, 'clientFinanceManPrint')
  if (!query) refuse('缺少参数 clientRecordDTO')
  const begin = new Date(query.createTimeBegin).getTime()
  const end = new Date(query.createTimeEnd).getTime()
  // An unreadable date becomes NaN, and comparing with NaN is false, so the negated form refuses
  // it along with an empty or reversed period.
  if (!(begin < end)) refuse('对账期间不正确')

  const filters = { clientId: Number(query.oppositeSideId), ...periodOf(begin, end) }
  const { client, totals, orderDetail } = readStatement(call, filters)
  const entries = query.sord === 'desc' ? orderDetail.reverse() : orderDetail
  return { ...client, begin, end, totals, entries }
}
