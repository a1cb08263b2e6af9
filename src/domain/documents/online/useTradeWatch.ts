import { onScopeDispose } from 'vue'
import { unlessFailed } from '@/foundation/core/http'
import { toastShow } from '@/foundation/platform'
import { awaitTrade, TIMED_OUT } from './awaitTrade'
import type { Trade, TradeStatus } from './types'
import type { Charging, Till } from './useCharge'

const POLLING = { times: 12, intervalMs: 5000 }
const WAITING = '等待用户付款，请稍候...'
const ENDS: Record<TradeStatus, string> = {
  success: '',
  wait: TIMED_OUT,
  close: '交易超时/余额不足.',
}

/** What the payment window shows beside the payments. */
export interface CollectionView {
  /** An attempt is under way that nothing may cut short. */
  isWorking: boolean
  /** The client has her trade, and only she can end it. */
  isWaiting: boolean
  /** The order cannot be paid as it is, which ends the window. */
  isRefusedOrder: boolean
  /** Of the attempt that runs, or of the last one. */
  status: string
}

/** Asks for a trade that only the client can end, in the payment window and after it was closed. */
export function useTradeWatch(charge: Charging, view: CollectionView, { getStatus }: Till) {
  /** Each round of asking ends the one before it. */
  let lastRound = 0
  function beginRound() {
    const round = ++lastRound
    view.isWaiting = false
    return () => round === lastRound
  }
  onScopeDispose(beginRound)

  return {
    end: () => void beginRound(),

    /** For as long as a pay code is good. */
    async waitForClient(trade: Trade): Promise<void> {
      const isCurrent = beginRound()
      view.isWaiting = true
      try {
        const { tradeStatus } = await awaitTrade({
          ...POLLING,
          ask: async () => ({ tradeStatus: await getStatus(trade.tradeSn) }),
          onWait: () => (view.status = WAITING),
          isWanted: isCurrent,
        })
        if (!isCurrent()) return
        view.status = tradeStatus ? ENDS[tradeStatus] : '服务器开了个小差！'
        if (tradeStatus === 'success') toastShow('支付成功！')
        charge.hear({ ...trade, tradeStatus })
        charge.leaveToItself()
      } catch (error) {
        if (isCurrent()) throw error
      } finally {
        if (isCurrent()) view.isWaiting = false
      }
    },

    /** The window is closed, but she may still pay: this goes on until the end is known. */
    async waitOutside(trade: Trade, finishLate: () => Promise<unknown>): Promise<void> {
      const isCurrent = beginRound()
      await awaitTrade({
        times: Infinity,
        intervalMs: POLLING.intervalMs,
        isWanted: isCurrent,
        async ask() {
          const tradeStatus = await unlessFailed(getStatus(trade.tradeSn))
          if (!isCurrent()) return undefined
          if (tradeStatus === 'success') await finishLate()
          if (tradeStatus === 'close') charge.hear({ ...trade, tradeStatus })
          return charge.isInDoubt() ? { tradeStatus: 'wait' } : undefined
        },
      })
    },
  }
}
