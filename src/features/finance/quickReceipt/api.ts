import type { PayWay } from '@/domain/documents/rules/payments'
import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  RequestError,
  type RowsPage,
  type SaveTicket,
} from '@/foundation/core/http'
import { getDayBeginStr, getOffsetDayBeginStr } from '@/foundation/core/time/dates'
import type { Period } from '@/foundation/widgets'
import type { FastReceipt, FastReceiptRequest } from '../types'

export type ReceiptReply = Envelope<{ fastReceiptVO?: FastReceipt | null } | null>

export function receiptOf(reply: ReceiptReply): FastReceipt {
  const receipt = accepted(reply)?.fastReceiptVO
  if (!receipt) throw new RequestError('badReply')
  return receipt
}

/** The receipt in the reply to an earlier `saveFastReceipt`, as `settleTicket` gives it. */
export const receiptIn = (reply: unknown) =>
  (reply as ReceiptReply | undefined)?.object?.fastReceiptVO ?? undefined

/** Books cash at once. For the other ways it starts the trade. */
export async function saveFastReceipt(request: FastReceiptRequest, ticket: SaveTicket) {
  return receiptOf(
    await diraServices.post('/admin/inner/pay/saveFastReceipt.ac', request, { ticket }),
  )
}

export async function getFastReceipt(receiptSn: string) {
  return receiptOf(
    await diraServices.postEncode('/admin/inner/pay/getFastReceipt.ac', { receiptSn }),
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
  const { period, client, clientIsNull, account, accountItem, mainPayType = '' } = filters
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
  return pageOf(reply)
}
