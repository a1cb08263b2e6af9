/*
 * Fetches the signed parameters for an invitation to follow the shop and ends an existing follow.
 * Both calls are POST requests whose replies pass through `accepted`.
 */
import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'

interface Invitation {
  shareDate: string
  sign: string
}

export async function invitateClientAttention(clientId: number): Promise<Invitation> {
  const reply = await diraServices.post<Envelope<Invitation>>(
    '/assistantClient/invitateClientAttention.ac',
    undefined,
    { params: { clientId } },
  )
  // A reply without an object yields two empty strings, and the fallback before `String` keeps a
  // missing date from becoming the text "undefined".
  const { shareDate, sign } = accepted(reply) ?? {}
  return { shareDate: String(shareDate ?? ''), sign: sign ?? '' }
}

/** A client's follow of the maker's assistant, in which she reads her orders. */
export interface AssistantFollow {
  unionid: string
  clientId: number
  assistantId: number
}

export async function unSubscribe({ unionid, clientId, assistantId }: Sent<AssistantFollow>) {
  const path = '/assistantClient/unSubscribe.ac'
  const follow = { unionid, clientId, assistantId }
  accepted(await diraServices.post<Envelope>(path, follow, { ignoreError: true }))
}
