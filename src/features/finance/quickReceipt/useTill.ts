import { ref } from 'vue'
import { awaitTrade, TIMED_OUT } from '@/domain/documents/online/awaitTrade'
import { payOnTerminal, reportKeptResult } from '@/domain/documents/online/payOnTerminal'
import { isBoxTerminal } from '@/domain/documents/online/terminal'
import { getTrade } from '@/domain/documents/online/tradeApi'
import { userKey } from '@/foundation/core/accountStore'
import { RequestError, type SaveTicket } from '@/foundation/core/http'
import { localStore } from '@/foundation/core/keyValueStore'
import { markStale, showAlert, toastShow } from '@/foundation/platform'
import type { FastReceipt, FastReceiptRequest } from '../types'
import { getFastReceipt, saveFastReceipt } from './api'

const POLLING = { times: 20, intervalMs: 3000 }

/**
 * Takes the money of one quick receipt. The device keeps the number of a trade until its end is
 * known, and no new charge starts before that trade has been asked for.
 */
export function useTill() {
  const openTradeKey = userKey('fastReceiptOpenTrade_')
  const posReporting = {
    path: '/admin/inner/pay/fastReceiptPayResultNotify.ac',
    deviceKey: userKey('fastReceiptPosResult_'),
  }
  const isWaiting = ref(false)

  /** The receipt of an earlier trade that has been paid since. */
  async function findLatePayment(): Promise<FastReceipt | undefined> {
    await reportKeptResult(posReporting)
    const tradeSn = localStore.get(openTradeKey)
    const trade = tradeSn ? await getTrade(tradeSn) : undefined
    if (trade?.tradeStatus === 'wait') return undefined
    const paid =
      trade?.tradeStatus === 'success' ? await getFastReceipt(trade.businessSn ?? '') : undefined
    if (paid) await showAlert('上一次收款已经支付成功，这次没有重复收款。请核对。')
    localStore.remove(openTradeKey)
    return paid
  }

  /** It goes on when the screen is left: the client may still be typing her password. */
  async function isPaidByCode(tradeSn: string): Promise<boolean> {
    const onWait = () => (isWaiting.value = true)
    try {
      const trade = await awaitTrade({ ...POLLING, ask: () => getTrade(tradeSn), onWait })
      const messages = { success: '支付成功！', wait: TIMED_OUT, close: trade?.errorMsg }
      const message = trade ? trade.tradeStatus && messages[trade.tradeStatus] : '获取交易状态失败'
      if (message) toastShow(message)
      return trade?.tradeStatus === 'success'
    } finally {
      isWaiting.value = false
    }
  }

  async function charge(request: FastReceiptRequest, ticket: SaveTicket) {
    const receipt = await saveFastReceipt(
      { ...request, closeTradeSn: localStore.get(openTradeKey) },
      ticket,
    )
    localStore.remove(openTradeKey)
    // The reply may be that of an earlier attempt, in another way than this one.
    const { tradeSn, payType, amount, receiptSn } = receipt
    if (!tradeSn) {
      toastShow('收款成功', { duration: 'short' })
      return receipt
    }

    localStore.set(openTradeKey, tradeSn)
    const isScan = payType !== 'pos'
    const isPaid =
      isScan && !isBoxTerminal()
        ? await isPaidByCode(tradeSn)
        : (await payOnTerminal(
            { tradeSn, amount, isScan, remark: request.remark },
            posReporting,
          )) === 'paid'
    if (!isPaid) return undefined
    if (localStore.get(openTradeKey) === tradeSn) localStore.remove(openTradeKey)
    return getFastReceipt(receiptSn).catch((error): FastReceipt => {
      if (!(error instanceof RequestError) || error.kind === 'dropped') throw error
      return { ...receipt, tradeStatus: 'success' }
    })
  }

  /** Gives the receipt whose money has come. Otherwise the user has been told why not. */
  async function scanPay(request: FastReceiptRequest, ticket: SaveTicket) {
    try {
      return (await findLatePayment()) ?? (await charge(request, ticket))
    } finally {
      markStale('balances')
    }
  }

  return { scanPay, isWaiting }
}
