/*
 * Requests for the signed-in user's own record, QR code and password. Reads go through
 * `unlessRefused` and saves through `accepted`, so callers meet a refusal as a thrown error. Saves
 * also carry the caller's ticket.
 */
import { markStaffStale } from '@/domain/company/staffApi'
import { AppContext } from '@/foundation/core/appContext'
import {
  accepted,
  diraServices,
  RequestError,
  unlessRefused,
  type Envelope,
  type RequestOptions,
  type SaveTicket,
} from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { getFinalPassword } from '@/foundation/core/password'
import type { AccountChanges, OwnAccount } from './types'

export async function getOwnAccount(options?: RequestOptions): Promise<OwnAccount> {
  const path = '/admin/pubuser/myInfoJson.ac'
  const reply = await diraServices.post<Envelope<OwnAccount>>(path, undefined, options)
  const blank = { userName: '', realName: '', cellphone: '' }
  // The blank record supplies the required texts, so a caller can test for an empty `userName`.
  return filled<OwnAccount>(blank, unlessRefused(reply).object)
}

/** Her QR code, which the staff editor sets. */
export async function getOwnQrCode(): Promise<string> {
  const path = '/admin/pubuser/pubUserGet.ac'
  const params = { id: AppContext.mainUserInfo?.id }
  const reply = await diraServices.get<{ user: { contactImg: string } }>(path, { params })
  return unlessRefused(reply).user?.contactImg ?? ''
}

export async function updateAccountDetail(changes: AccountChanges, ticket: SaveTicket) {
  const path = '/admin/pubuser/updateMyInfo.ac'
  const request = diraServices.post<Envelope>(path, changes, { ticket })
  // `finally` marks the staff stale after a failed request too, since a save whose reply was lost
  // may still have been carried out.
  accepted(await request.finally(markStaffStale))
}

/**
 * Status 0 comes back as a normal result, so it is turned into an error with its message here.
 */
async function finalFormOf(digest: string): Promise<string> {
  const final = await getFinalPassword(digest)
  if (final.status === 0) throw new RequestError('failed', { message: final.message })
  return final.password
}

export async function savePassword(oldDigest: string, newDigest: string, ticket: SaveTicket) {
  // The two digests are converted one after the other before anything is posted, so a failure in
  // either leaves the password unchanged.
  const sent = { oldPassword: await finalFormOf(oldDigest), password: await finalFormOf(newDigest) }
  accepted(
    await diraServices.post<Envelope>('/admin/pubuser/updateMyPassword.ac', sent, { ticket }),
  )
}
