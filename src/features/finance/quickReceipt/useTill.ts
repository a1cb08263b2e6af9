import { ref } from 'vue'
import { awaitTrade, TIMED_OUT } from '@/domain/documents/online/awaitTrade'
import { payOnTerminal, reportKeptResult } from '@/domain/documents/online/payOnTerminal'
import { mayChargeAnew } from '@/domain/documents/online/readPayCode'
import { isBoxTerminal } from '@/domain/documents/online/terminal'
import { getTrade } from '@/domain/documents/online/tradeApi'
import { onSessionEnd } from '@/foundation/core/appContext'
import { isRequestFailure, type SaveTicket, settleTicket } from '@/foundation/core/http'
import { keyFor, remembered } from '@/foundation/core/remembered'
import { lbMoney } from '@/foundation/core/numbers/money'
import { markStale, showAlert, showConfirm, toastShow } from '@/foundation/platform'
import { whilePatient } from '@/foundation/plugins'
import type { FastReceipt, FastReceiptRequest } from '../types'
import { getFastReceipt, receiptIn, saveFastReceipt } from './api'

const POLLING = { times: 20, intervalMs: 3000 }
const UNKNOWN = '无法确认上一笔是否已收款，请先到收款历史核对。'

interface Earlier {
  /** Missing where the back end cannot tell what became of the charge. */
  receipt?: FastReceipt
}

// A charge outlives its screen, so these belong to no visit.
const isWaiting = ref(false)
let underWay: { amount: number; receipt: Promise<FastReceipt | undefined> } | undefined
/** The trade that the user waits for no longer: it has timed out, or she has said so. */
let givenUp: string | undefined
/** What each trade was started for, as its receipt may not tell. */
const tradeAmounts = new Map<string, number>()
onSessionEnd(() => (underWay = undefined))

/**
 * Takes the money of one quick receipt. The device keeps the number of a trade until its end is
 * known, and no new charge starts before that trade has been asked for.
 */
export function useTill() {
  // Money that is under way stays its user's, whoever signs in meanwhile.
  const openTrade = remembered(keyFor('user', 'fastReceiptOpenTrade_'), { for: 'device' })
  const posReporting = {
    path: '/admin/inner/pay/fastReceiptPayResultNotify.ac',
    deviceKey: keyFor('user', 'fastReceiptPosResult_'),
  }

  /**
   * Tells of an earlier charge, which never stands for the `next` one: that may be another client's.
   * Answers whether to go on with it.
   */
  async function tell(news: string, next?: number): Promise<boolean> {
    if (next === undefined) return showAlert(news).then(() => false)
    const question = `${news}还要收取这次的 ${lbMoney(next)} 吗？`
    return showConfirm(question, { buttons: ['不收取', '继续收款'] })
  }

  /** A charge whose answer never came, or whose page went before it. */
  async function findLostCharge(ticket: SaveTicket, next?: number): Promise<Earlier | undefined> {
    if (!ticket.pendingKey) return undefined
    const outcome = await settleTicket(ticket)
    if (outcome?.booked === false) {
      await showAlert('上一笔收款没有成功，没有入账。')
      return undefined
    }
    const receipt = outcome && receiptIn(outcome.reply)
    // Its trade tells whether it was paid.
    if (receipt?.tradeSn) openTrade.value = receipt.tradeSn
    const news = receipt ? `上一笔 ${lbMoney(receipt.amount)} 已经收款成功。` : UNKNOWN
    const goesOn = Boolean(receipt?.tradeSn) || (await tell(news, next))
    ticket.pendingKey = undefined
    return goesOn ? undefined : { receipt }
  }

  /** An earlier trade that has been paid since. */
  async function findLatePayment(next?: number): Promise<Earlier | undefined> {
    await reportKeptResult(posReporting)
    const tradeSn = openTrade.value
    if (!tradeSn) return undefined
    const trade = await getTrade(tradeSn)
    if (trade?.tradeStatus === 'close') openTrade.value = undefined
    if (trade?.tradeStatus !== 'success') return undefined
    const receipt = {
      amount: tradeAmounts.get(tradeSn),
      ...(await getFastReceipt(trade.businessSn ?? '')),
    }
    const goesOn = await tell(`上一笔 ${lbMoney(receipt.amount)} 已经支付成功。`, next)
    openTrade.value = undefined
    return goesOn ? undefined : { receipt }
  }

  /** What an earlier charge has come to, unless the user has gone on to the `next`. */
  const findEarlier = async (ticket: SaveTicket, next?: number) =>
    (await findLostCharge(ticket, next)) ?? findLatePayment(next)

  /** It goes on when the screen is left: the client may still be typing her password. */
  async function isPaidByCode(tradeSn: string): Promise<boolean> {
    const onWait = () => (isWaiting.value = true)
    try {
      const trade = await awaitTrade({ ...POLLING, ask: () => getTrade(tradeSn), onWait })
      const messages = { success: '支付成功！', wait: TIMED_OUT, close: trade?.errorMsg }
      const message = trade ? trade.tradeStatus && messages[trade.tradeStatus] : '获取交易状态失败'
      if (message) toastShow(message)
      if (trade?.tradeStatus === 'wait') givenUp = tradeSn
      return trade?.tradeStatus === 'success'
    } finally {
      isWaiting.value = false
    }
  }

  async function charge(
    request: FastReceiptRequest,
    ticket: SaveTicket,
  ): Promise<FastReceipt | undefined> {
    const { amount } = request
    const sent = { ...request, closeTradeSn: openTrade.value }
    const receipt = { ...(await saveFastReceipt(sent, ticket)), amount }
    openTrade.value = undefined
    const { tradeSn, receiptSn } = receipt
    if (!tradeSn) {
      toastShow('收款成功', { duration: 'short' })
      return receipt
    }

    openTrade.value = tradeSn
    tradeAmounts.set(tradeSn, amount)
    const isScan = request.payType !== 'pos'
    if (isScan && !isBoxTerminal()) {
      if (!(await isPaidByCode(tradeSn))) return undefined
    } else {
      const trade = { tradeSn, amount, isScan, remark: request.remark }
      const paying = payOnTerminal(trade, posReporting)
      // It may never answer. The next visit then asks the back end, as it does after a restart.
      const goOn = (told?: string) => void (told || (underWay = undefined))
      whilePatient(paying).then(goOn, () => undefined)
      const outcome = await paying
      if (outcome === 'unreported') return { ...receipt, tradeStatus: 'wait' }
      if (outcome === 'unpaid') {
        givenUp = tradeSn
        return undefined
      }
    }
    openTrade.value = undefined
    try {
      return { ...(await getFastReceipt(receiptSn)), amount }
    } catch (error) {
      if (!isRequestFailure(error)) throw error
      return { ...receipt, tradeStatus: 'success' }
    }
  }

  async function chargeOnce(
    request: FastReceiptRequest,
    ticket: SaveTicket,
  ): Promise<FastReceipt | undefined> {
    const earlier = await findEarlier(ticket, request.amount)
    if (earlier) return earlier.receipt
    const tradeSn = openTrade.value
    if (!tradeSn || tradeSn === givenUp) return charge(request, ticket)
    if (!(await mayChargeAnew())) return undefined
    givenUp = tradeSn
    // It may have been paid while the question stood.
    return chargeOnce(request, ticket)
  }

  /** Gives the receipt that the client has paid. Otherwise the user has been told why not. */
  function scanPay(request: FastReceiptRequest, ticket: SaveTicket) {
    const receipt = chargeOnce(request, ticket).finally(() => {
      if (underWay?.receipt === receipt) underWay = undefined
      markStale('balances')
    })
    underWay = { amount: request.amount, receipt }
    return receipt
  }

  return {
    scanPay,
    isWaiting,
    findEarlier: (ticket: SaveTicket) =>
      findEarlier(ticket)
        .then((earlier) => earlier?.receipt)
        .finally(() => markStale('balances')),
    /** What an earlier visit has left: a charge that still runs, or a trade whose end is not known. */
    left: { underWay, hasOpenTrade: Boolean(openTrade.value) },
  }
}
