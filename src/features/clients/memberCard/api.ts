/*
 * Reads the shop's member card with its levels, looks up who holds a card number, and assigns a
 * number to a client. A lookup comes before the assignment, since its `nowUseClientId` tells from
 * whom the number is taken. The change returns the whole reply, so its caller has to check the
 * status code.
 */
import { diraServices, ifAccepted, StatusCode, type Envelope } from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { changingClients } from '../staleMarks'
import type { CardHolder, MemberCard, MemberCardInfo, MemberLevel } from './types'

const PATH = '/admin/inner/client/member/card'

const NO_CARD: MemberCard = {
  shopName: '',
  cardName: '',
  useTip: '',
  cardPic: '',
  shopLog: '',
  wxMemberCardId: '',
  wxMemberCardStatus: 0,
  optimisticLockVersion: 0,
}

interface CardReply {
  memberCardVOReturn: MemberCard
  clientItemPointVO: MemberLevel[]
  phone: string
}

/** Nothing when the back end refuses to tell. */
export async function getMemberCardInfo(): Promise<MemberCardInfo | undefined> {
  const { statusCode, object } = await diraServices.post<Envelope<CardReply>>(
    '/admin/inner/member/card/getMemberCardInfo.ac',
  )
  if (statusCode !== StatusCode.success) return undefined
  const card = object?.memberCardVOReturn
  // A missing `card` inside a result means that none is saved, while no result at all means a
  // refusal. Levels lacking a limit or a discount are dropped, but zeros count: `minPoint` 0 with
  // `discount` 95 stays, `minPoint` 100 with a null discount goes.
  return {
    card: card ? filled(NO_CARD, card) : undefined,
    levels: (object?.clientItemPointVO ?? []).flatMap(({ memberName, minPoint, discount }) =>
      minPoint == null || discount == null
        ? []
        : { memberName: memberName ?? '', minPoint, discount },
    ),
    phone: object?.phone ?? '',
  }
}

/** Nobody, when the number is free. */
export async function getClientMemberCard(serialCardNumber: string) {
  const reply = await diraServices.post<Envelope<CardHolder>>(
    `${PATH}/getClientMemberCard.ac`,
    undefined,
    { params: { serialCardNumber } },
  )
  const holder = ifAccepted(reply)
  return holder && filled<CardHolder>({ clientName: '' }, holder)
}

/** With `nowUseClientId` the number moves from that client to this one. */
export const changeMemberCardAPI = (change: {
  serialCardNumber: string
  nowUseClientId: number | null
  clientId: number
}) => changingClients(diraServices.post<Envelope>(`${PATH}/changeClientMemberCard.ac`, change))
