/*
 * Reads and changes the senders of parcels on the back end. Replies with whole senders pass
 * through `toSender`, which turns a record without an id into an empty list, so flattening or
 * taking the first element drops it. Saving, deleting and setting the default mark
 * `deliverySenders` stale for whoever shows them. Deleting and setting the default answer with a
 * boolean, while a save passes its reply through `accepted` and gives the sender back.
 */
import type { DeliverySender } from '@/domain/documents/delivery/types'
import {
  accepted,
  diraServices,
  type Envelope,
  listOf,
  type OptionListPage,
  pageOf,
  type RowsPage,
  type SaveTicket,
  StatusCode,
  unlessRefused,
} from '@/foundation/core/http'
import { toOption } from '@/foundation/core/http/identified'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { markStale } from '@/foundation/platform'

export interface SenderOption {
  val: number
  text: string
}

const ask = <Reply>(action: string, params?: object) =>
  diraServices.post<Reply>(`/admin/inner/delivery/${action}.ac`, undefined, { params })

export const senderText = (sender: DeliverySender) =>
  [sender.senderName, sender.senderMobile, sender.senderCompleteAddr].join('')

/** Without its id a sender can be chosen for nothing. */
const toSender = ({ id, ...sent }: Sent<DeliverySender>) =>
  id == null ? [] : [filled<DeliverySender>({ id }, sent)]

export const getAllSenders = async () =>
  listOf(await ask<DeliverySender[]>('allDeliverySenders')).flatMap(toSender)

export async function getSenderOptions(page: number, searchKey: string) {
  const action = 'deliverySenderInfoSelectJSON'
  const reply = await ask<OptionListPage<SenderOption>>(action, { page, searchKey })
  return pageOf(unlessRefused(reply), toOption)
}

export async function getSender(id: number): Promise<DeliverySender | undefined> {
  const { statusCode, object } = await ask<Envelope<DeliverySender>>('deliverySenderGet', { id })
  // The asked id stands first, so an id in the reply would replace it, and a reply without one
  // still gives a usable sender.
  return statusCode === StatusCode.success && object ? toSender({ id, ...object })[0] : undefined
}

export async function getDefaultSender(): Promise<DeliverySender | undefined> {
  const reply = await ask<RowsPage<DeliverySender>>('deliverySenderListJSON', { status: 1 })
  return pageOf(unlessRefused(reply), toSender).rows[0]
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
  // What the back end answers wins over what was sent. A new sender gets its id from there, and
  // without one the result is undefined.
  return toSender({ ...sender, ...saved })[0]
}

/** Tells whether it was done. */
export async function deleteSender(id: number) {
  const { statusCode } = await ask<Envelope>('deliverySenderDelete', { id })
  // Done before the status is looked at, so a refusal marks them stale as well.
  markStale('deliverySenders')
  return statusCode === StatusCode.success
}

/** Tells whether it was done. */
export async function setDefaultSender(id: number) {
  const { statusCode } = await ask<Envelope>('deliverySenderSetDefault', { id })
  markStale('deliverySenders')
  return statusCode === StatusCode.success
}
