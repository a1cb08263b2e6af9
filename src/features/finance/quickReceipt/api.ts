/*
 * Saves, fetches and lists quick receipts. Receipts pass through toReceipt on their way in, so
 * callers find the number and the pay type as strings whichever request they came from.
 */
import type { PayWay } from '@/domain/documents/rules/payments'
import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  RequestError,
  type RowsPage,
  type SaveTicket,
  unlessRefused,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { getDayBeginStr, getOffsetDayBeginStr } from '@/foundation/core/time/dates'
import type { Period } from '@/foundation/widgets'
import type { FastReceipt, FastReceiptRequest } from '../types'

export type ReceiptReply = Envelope<{ fastReceiptVO: FastReceipt }>

/**
 * The two fields given here get an empty string when the back end sends none.
 */
const toReceipt = (sent: Sent<FastReceipt>) =>
  filled<FastReceipt>({ receiptSn: '', payType: '' }, sent)

/**
 * For replies that must hold a receipt. One that is accepted but has none is treated as a bad
 * reply and throws, so callers need not check for undefined.
 */
export function receiptOf(reply: Sent<ReceiptReply>): FastReceipt {
  const receipt = accepted(reply)?.fastReceiptVO
  if (!receipt) throw new RequestError('badReply')
  return toReceipt(receipt)
}

/** The receipt in the reply to an earlier `saveFastReceipt`, as `settleTicket` gives it. */
export function receiptIn(reply: unknown) {
  // The reply is of unknown shape, so each step down is optional. In contrast to receiptOf, a
  // missing receipt gives undefined and no error.
  const receipt = (reply as Sent<ReceiptReply> | undefined)?.object?.fastReceiptVO
  return receipt ? toReceipt(receipt) : undefined
}

/** Books cash at once. For the other ways it starts the trade. */
export async function saveFastReceipt(request: FastReceiptRequest, ticket: SaveTicket) {
  return receiptOf(
    await diraServices.post<ReceiptReply>('/admin/inner/pay/saveFastReceipt.ac', request, {
      ticket,
    }),
  )
}

/**
 * Also used by printing, when the job brings no receipt of its own.
 */
export async function getFastReceipt(receiptSn: string) {
  return receiptOf(
    await diraServices.postEncode<ReceiptReply>('/admin/inner/pay/getFastReceipt.ac', {
      receiptSn,
    }),
  )
}

export interface HistoryFilters {
  period: Period
  client?: { val: number; text: string }
  clientIsNull?: boolean
  account?: { id: number; name: string }
  accountItem?: { id: number; name: string }
  mainPayType?: PayWay
}

export async function getFastReceipts(page: number, filters: HistoryFilters) {
  // Without a chosen way of payment an empty string is sent, as for the other conditions that are
  // not set.
  const { period, client, clientIsNull, account, accountItem, mainPayType = '' } = filters
  // The period is sent as text and in whole days: one that ends on 5 May is sent with the
  // beginning of 6 May. The flag for receipts without a client is sent only when it is true.
  const reply = await diraServices.postEncode<RowsPage<FastReceipt>>(
    '/admin/inner/pay/fastReceiptListJSON.ac',
    {
      clientId: client?.val ?? '',
      ...(clientIsNull && { clientIsNull }),
      accountId: account?.id ?? '',
      accountItem: accountItem?.id ?? '',
      createTimeBegin: getDayBeginStr(period.begin),
      createTimeEnd: getOffsetDayBeginStr(period.end, 1),
      mainPayType,
      page,
    },
  )
  return pageOf(unlessRefused(reply), toReceipt)
}
