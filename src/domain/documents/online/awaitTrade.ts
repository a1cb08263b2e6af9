import { pauseInSession } from '@/foundation/core/http'
import type { TradeStatus } from './types'

export const TIMED_OUT = '二维码超时，请重新扫码付款！'

interface Polling<Answer> {
  ask(): Promise<Answer>
  /** How often it is asked again after the first time, and how long apart. */
  times: number
  intervalMs: number
  onWait?(): void
  /** Once this is false, nothing more is asked. */
  isWanted?(): boolean
}

/** Asks until the trade waits no longer. An answer that still says "wait" is a time-out. */
export async function awaitTrade<Answer extends { tradeStatus?: TradeStatus } | undefined>({
  ask,
  times,
  intervalMs,
  onWait,
  isWanted = () => true,
}: Polling<Answer>): Promise<Answer> {
  let answer = await ask()
  for (let asked = 0; asked < times && answer?.tradeStatus === 'wait' && isWanted(); asked++) {
    onWait?.()
    await pauseInSession(intervalMs)
    if (isWanted()) answer = await ask()
  }
  return answer
}
