/*
 * Reads how a shop member is linked to a client, and makes or undoes that link. A read turns the
 * member's phone number into the app's form, and binding turns it back before sending. Both writes
 * run inside changingClients, and replies pass through accepted before they count.
 */
import { toClient } from '@/features/clients/api'
import type { ClientReply } from '@/features/clients/types'
import { accepted, diraServices, RequestError, type Envelope } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { phoneNumber, type PhoneNumber, usableNumber } from '@/foundation/core/text/phoneNumbers'
import { changingClients } from '@/features/clients/staleMarks'

const PATH = '/admin/shop/wechat/memberclient'

export interface ShopMember {
  id?: number | null
  nickName?: string | null
  cellphone?: PhoneNumber
}

interface MemberReply {
  memberVO?: Sent<ShopMember> | null
  /** Null while the member is linked to none. */
  clientVO?: ClientReply | null
  memberClientVO?: { clientId?: number | null } | null
}

/** Members that the app does not know stay in both records: a link sends them back. */
export async function getMemberClientInfo(memberId: number) {
  const path = `${PATH}/getMemberClientInfo.ac?memberId=${memberId}`
  const sent = accepted(await diraServices.postEncode<Envelope<MemberReply>>(path, {}))
  // A reply without a member is treated as a refusal, so callers get an error and never a result
  // with no member in it.
  if (!sent?.memberVO) throw new RequestError('refused', { message: '会员不存在' })
  const member: ShopMember = {
    ...sent.memberVO,
    cellphone: phoneNumber(sent.memberVO.cellphone),
  }
  const client = sent.clientVO ? toClient(sent.clientVO) : undefined
  // The link is null or undefined when the reply has none, while bindMemberClient needs an object.
  return { member, client, link: sent.memberClientVO }
}

export async function bindMemberClient(member: ShopMember, link: object) {
  const memberVO = { ...member, cellphone: usableNumber(member.cellphone) }
  // Each record travels as JSON text in a form field of its own.
  const form = { memberClientVO: JSON.stringify(link), memberVO: JSON.stringify(memberVO) }
  const path = `${PATH}/bindMemberClient.ac`
  accepted(await changingClients(diraServices.postEncode<Envelope>(path, form)), '绑定失败')
}

export async function unbindMemberClient(memberId: number) {
  const path = `${PATH}/unbindMemberClient.ac?memberId=${memberId}`
  accepted(await changingClients(diraServices.postEncode<Envelope>(path, {})), '解除绑定失败')
}
