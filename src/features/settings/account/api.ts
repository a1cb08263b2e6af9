import {
  accepted,
  diraServices,
  RequestError,
  unlessRefused,
  type Envelope,
  type RequestOptions,
  type SaveTicket,
} from '@/foundation/core/http'
import { getFinalPassword } from '@/foundation/core/password'
import type { AccountChanges, OwnAccount } from './types'

export async function getOwnAccount(options?: RequestOptions): Promise<OwnAccount> {
  type Reply = Envelope<Partial<OwnAccount> | null>
  const reply = await diraServices.post<Reply>('/admin/pubuser/myInfoJson.ac', undefined, options)
  const sent = unlessRefused(reply).object
  return {
    ...sent,
    userName: sent?.userName ?? '',
    realName: sent?.realName ?? '',
    cellphone: sent?.cellphone ?? '',
    email: sent?.email ?? '',
    remark: sent?.remark ?? '',
  }
}

export async function updateAccountDetail(changes: AccountChanges, ticket: SaveTicket) {
  accepted(await diraServices.post<Envelope>('/admin/pubuser/updateMyInfo.ac', changes, { ticket }))
}

async function finalFormOf(digest: string): Promise<string> {
  const final = await getFinalPassword(digest)
  if (final.status === 0) throw new RequestError('failed', { message: final.message })
  return final.password
}

export async function savePassword(oldDigest: string, newDigest: string, ticket: SaveTicket) {
  const sent = { oldPassword: await finalFormOf(oldDigest), password: await finalFormOf(newDigest) }
  accepted(
    await diraServices.post<Envelope>('/admin/pubuser/updateMyPassword.ac', sent, { ticket }),
  )
}
