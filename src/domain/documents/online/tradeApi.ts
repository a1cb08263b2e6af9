/*
 * Wraps the back end's calls about payment trades: looking one up, refunding it and reporting a
 * refund made on a terminal. The lookups answer `undefined` where no trade is given, while
 * `requestRefund` and `addRefundRecord` share `postForTrade`. For a terminal refund,
 * `addRefundRecord` supplies the `refundSn` that a `PosRefundResult` must carry when
 * `posRefundNotify` sends it.
 */
import {
  accepted,
  diraServices,
  type Envelope,
  ifAccepted,
  RequestError,
  type SaveTicket,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { PosRefundResult, Trade } from './types'

export async function getTrade(tradeSn: string): Promise<Trade | undefined> {
  const reply = await diraServices.postEncode<Envelope<{ salePayTradeVO: Trade }>>(
    '/admin/inner/pay/getTrade.ac',
    { tradeSn },
  )
  const sent = ifAccepted(reply)?.salePayTradeVO
  return sent ? filled<Trade>({ tradeSn }, sent) : undefined
}

/** The newest trade of a document, if it has had one. */
export async function getTradeOfDocument(businessSn: string): Promise<Trade | undefined> {
  const reply = await diraServices.post<Envelope<Trade>>(
    '/admin/inner/pay/getSalePayTrade.ac',
    undefined,
    { params: { businessSn }, ignoreError: true },
  )
  const sent = ifAccepted(reply)
  // A payload without `tradeSn` counts as no trade.
  return sent?.tradeSn ? filled<Trade>({ tradeSn: sent.tradeSn }, sent) : undefined
}

const postForTrade = async <Payload>(path: string, tradeSn: string, ticket?: SaveTicket) =>
  accepted(
    await diraServices.post<Envelope<Payload>>(path, undefined, { params: { tradeSn }, ticket }),
  )

export const requestRefund = (tradeSn: string, ticket: SaveTicket) =>
  postForTrade<unknown>('/admin/inner/pay/refundTrade.ac', tradeSn, ticket)

/** Gives the number under which a terminal refunds. It moves no money. */
export async function addRefundRecord(tradeSn: string): Promise<string> {
  const path = '/admin/inner/pay/addRefundRecord.ac'
  // An accepted reply without a number still throws, so a caller never goes on to a terminal
  // refund with an empty one.
  const refundSn = (await postForTrade<{ refundSn: string }>(path, tradeSn))?.refundSn
  if (refundSn) return refundSn
  throw new RequestError('badReply')
}

/**
 * Gives back the raw envelope, unlike `requestRefund`, so the caller has to check whether it was
 * accepted.
 */
export const posRefundNotify = (result: PosRefundResult, ticket: SaveTicket) =>
  diraServices.post<Envelope>('/admin/inner/pay/posRefundNotify.ac', result, { ticket })

/** True only when it is known that no WeChat account hears of the user's refunds. */
export async function lacksWechatReceiver(): Promise<boolean> {
  const address = `${ServerConfig.cloudServer}/push/wx/user/zel/getRefundResWechatUser.ac`
  const reply = await diraServices
    .fullPathHttpPost<Envelope<unknown[]>>(address, {}, { ignoreError: true })
    .catch(() => undefined)
  // Only an accepted, empty list gives true. After a failed request the length is `undefined`,
  // which is not 0, so the answer is false.
  return ifAccepted(reply)?.length === 0
}
