/*
 * Looks up the trace of a waybill from a carrier and a number, typed or scanned. All state sits in
 * one reactive `query`, which the two input helpers fill and `queryLogisticsTraces` reads and
 * completes with the result.
 */
import { reactive } from 'vue'
import { getTrace } from '@/domain/documents/delivery/api'
import { pickExpressCompany } from '@/domain/documents/delivery/companies'
import type { ExpressCompany, Trace } from '@/domain/documents/delivery/types'
import { toastShow, withSpinner } from '@/foundation/platform'
import { scanCode } from '@/foundation/services'

/** The look-up of any waybill. It outlives its window, which so opens as it was left. */
export function useTraceQuery() {
  const query = reactive<{
    carrier?: ExpressCompany
    expNo: string
    result?: { trace?: Trace; content?: string }
  }>({ expNo: '' })

  async function chooseCarrier() {
    // A picker closed without a choice keeps the former carrier, as a cancelled scan keeps the
    // number.
    query.carrier = (await pickExpressCompany(query.carrier?.id)) ?? query.carrier
  }

  async function scanNumber() {
    query.expNo = (await scanCode()) ?? query.expNo
  }

  async function queryLogisticsTraces() {
    // A carrier without a `kdnCode` is treated like none, since the look-up needs that code.
    const [expCode, expNo] = [query.carrier?.kdnCode, query.expNo.trim()]
    if (!expCode) return toastShow('请选择快递公司')
    if (!expNo) return toastShow('请输入运单号')
    const { object, content } = await withSpinner(getTrace(expCode, expNo))
    // Replaces the former result even when no trace was found; `content` then holds the message,
    // which is also shown as a toast.
    query.result = { trace: object, content }
    if (!object && content) toastShow(content)
  }

  return { query, chooseCarrier, scanNumber, queryLogisticsTraces }
}
