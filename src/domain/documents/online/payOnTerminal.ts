import {
  accepted,
  diraServices,
  type Envelope,
  isRequestFailure,
  RequestError,
} from '@/foundation/core/http'
import { isRecord } from '@/foundation/core/keyValueStore'
import { remembered } from '@/foundation/core/remembered'
import { showConfirm, toastShow, withSpinner } from '@/foundation/platform'
import { runOnTerminal } from './terminal'
import type { PosResult } from './types'

/** Where a terminal's results are reported, and where the device keeps one until it has been. */
export interface PosReporting {
  path: string
  deviceKey: string
}

const PAID = 0
const NOT_PAID = -1
const TAKEN_ALREADY = 1500

const NOT_REPORTED = {
  paid: '网络开了个小差，请点击重试按钮更新支付状态，如果点击取消，本次收款流水将为待付款状态',
  unpaid: '支付已被取消，如需进行支付，请点击重试按钮',
}

const isResult = (kept: unknown): kept is PosResult => isRecord(kept) && 'resultCode' in kept

const unreported = ({ deviceKey }: PosReporting) =>
  remembered(deviceKey, { for: 'device', as: isResult })

async function report(result: PosResult, reporting: PosReporting): Promise<void> {
  try {
    accepted(
      await withSpinner(diraServices.post<Envelope>(reporting.path, result, { ignoreError: true })),
    )
  } catch (error) {
    if (!(error instanceof RequestError) || error.statusCode !== TAKEN_ALREADY) throw error
  }
  unreported(reporting).value = undefined
}

/**
 * Tells the back end of a card that was charged while it could not be reached. Call it before any
 * new charge: it fails while that is still so.
 */
export async function reportKeptResult(reporting: PosReporting): Promise<void> {
  const kept = unreported(reporting).value
  if (kept?.resultCode !== PAID) return
  try {
    await report(kept, reporting)
  } catch (error) {
    // A trade that this company does not know must not stop its till.
    if (!(error instanceof RequestError) || error.kind !== 'refused') throw error
  }
}

/** "unreported": the client has paid, but the user has given up telling the back end for now. */
type PosOutcome = 'paid' | 'unpaid' | 'unreported'

/** Collects a started trade on the terminal and reports the result. The user has been told of it. */
export async function payOnTerminal(
  trade: { tradeSn: string; amount: number; isScan?: boolean; remark?: string },
  reporting: PosReporting,
): Promise<PosOutcome> {
  const { tradeSn, amount, isScan, remark = '' } = trade
  const fields = { order_no: tradeSn, amount, print_info: '', remark }
  const { isDone, reason, traceNo, tradeEx } = await runOnTerminal(isScan ? 'scan' : 'card', fields)
  const result: PosResult = {
    tradeSn,
    thridTradeSn: traceNo ?? '',
    resultCode: isDone ? PAID : NOT_PAID,
    resultMessage: isDone ? '支付成功！' : reason,
    tradeEx: tradeEx ?? '',
  }
  unreported(reporting).value = result

  for (;;) {
    try {
      await report(result, reporting)
      toastShow(result.resultMessage)
      return isDone ? 'paid' : 'unpaid'
    } catch (error) {
      if (!isRequestFailure(error)) throw error
    }
    const question = NOT_REPORTED[isDone ? 'paid' : 'unpaid']
    if (!(await showConfirm(question, { buttons: ['取消', '重试'] }))) {
      return isDone ? 'unreported' : 'unpaid'
    }
    if (!isDone) return payOnTerminal(trade, reporting)
  }
}
