import { bareList } from '@/domain/documents/delivery/api'
import type { DeliverySender } from '@/domain/documents/delivery/types'
import {
  accepted,
  diraServices,
  type Envelope,
  type OptionListPage,
  pageOf,
  type RowsPage,
  type SaveTicket,
  StatusCode,
  unlessRefused,
} from '@/foundation/core/http'
import { markStale } from '@/foundation/platform'

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** A sender was saved or deleted. */
    deliverySenders: undefined
  }
}

export interface SenderOption {
  val: number
  text: string
}

const ask = <Reply>(action: string, params?: object) =>
  diraServices.post<Reply>(`/admin/inner/delivery/${action}.ac`, undefined, { params })

export const senderText = (sender: DeliverySender) =>
  [sender.senderName, sender.senderMobile, sender.senderCompleteAddr].join('')

export const getAllSenders = async () => bareList(await ask<DeliverySender[]>('allDeliverySenders'))

export async function getSenderOptions(page: number, searchKey: string) {
  type Reply = Partial<OptionListPage<SenderOption>> & { currentPage?: number }
  const reply = unlessRefused(await ask<Reply>('deliverySenderInfoSelectJSON', { page, searchKey }))
  return pageOf({ rows: reply.optionList, page: reply.currentPage, total: reply.totalPage })
}

export async function getSender(id: number) {
  const reply = await ask<Envelope<DeliverySender | null>>('deliverySenderGet', { id })
  return (reply.statusCode === StatusCode.success && reply.object) || undefined
}

export async function getDefaultSender(): Promise<DeliverySender | undefined> {
  return pageOf(await ask<RowsPage<DeliverySender>>('deliverySenderListJSON', { status: 1 }))
    .rows[0]
}

export async function saveSender(
  sender: Partial<DeliverySender>,
  isTacitlyApprove: boolean,
  ticket: SaveTicket,
) {
  const path = '/admin/inner/delivery/deliverySenderSave.ac'
  const body = { ...sender, isTacitlyApprove }
  const saved = accepted(await diraServices.post<Envelope<DeliverySender>>(path, body, { ticket }))
  markStale('deliverySenders')
  return saved
}

/** Tells whether it was done. */
export async function deleteSender(id: number) {
  const { statusCode } = await ask<Envelope>('deliverySenderDelete', { id })
  markStale('deliverySenders')
  return statusCode === StatusCode.success
}

/** Tells whether it was done. */
export async function setDefaultSender(id: number) {
  return (await ask<Envelope>('deliverySenderSetDefault', { id })).statusCode === StatusCode.success
}
