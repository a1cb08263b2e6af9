/*
 * Reads, sets and removes the client who referred another one. Both changes go through
 * changingClients and resolve to an envelope, whose status code isDone turns into a plain yes or
 * no.
 */
import { diraServices, StatusCode, type Envelope } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { changingClients } from '../staleMarks'

const PATH = '/admin/inner/distributionMemberUpstream'

/** Who brought a client to the micro-shop. Without one, `upstreamClientId` is 0. */
export interface Referrer {
  upstreamClientId: number
  name: string
}

export async function getReferrer(clientId: number): Promise<Referrer> {
  const { object } = await diraServices.post<Envelope<Referrer>>(
    `${PATH}/getClientReferrer.ac`,
    { clientId },
    { ignoreError: true },
  )
  // An answer without a referrer is filled in with id 0 and an empty name, so callers need no
  // check for a missing object.
  return { upstreamClientId: object?.upstreamClientId ?? 0, name: object?.name ?? '' }
}

export type Answer = Sent<Envelope<string>>

/** `object` is the referrer's name, or the reason of a refusal. */
export const updateClientReferrer = (clientId: number, upstreamClientId: number) =>
  changingClients(
    diraServices.post<Envelope<string>>(`${PATH}/updateClientReferrer.ac`, {
      clientId,
      upstreamClientId,
    }),
  )

export const deleteClientReferrer = (clientId: number) =>
  changingClients(
    diraServices.post<Envelope<string>>(`${PATH}/deleteClientReferrer.ac`, { clientId }),
  )

/**
 * A refusal also arrives as an ordinary answer, so callers have to ask this before they take
 * `object` for a name.
 */
export const isDone = ({ statusCode }: Answer) => statusCode === StatusCode.success
