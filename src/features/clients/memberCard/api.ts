import { diraServices, StatusCode, type Envelope } from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { changingClients } from '../staleMarks'
import type { CardHolder, MemberCard, MemberCardInfo, MemberLevel } from './types'

const PATH = '/admin/inner/client/member/card'

const NO_CARD: MemberCard = {
  ...{ shopName: '', cardName: '', useTip: '', status: 0, cardPic: '', shopLog: '' },
  ...{ wxMemberCardId: '', wxMemberCardStatus: 0, optimisticLockVersion: 0 },
}

type Reply = Envelope<Sent<{
  memberCardVOReturn: MemberCard
  clientItemPointVO: MemberLevel[]
  phone: string
}> | null>

/** Nothing when the back end refuses to tell. */
export async function getMemberCardInfo(): Promise<MemberCardInfo | undefined> {
  const { statusCode, object } = await diraServices.post<Reply>(
    '/admin/inner/member/card/getMemberCardInfo.ac',
  )
  if (statusCode !== StatusCode.success) return undefined
  const card = object?.memberCardVOReturn
  return {
    card: card ? filled(NO_CARD, card) : undefined,
    levels: (object?.clientItemPointVO ?? []).map((level) =>
      filled({ memberName: '', minPoint: 0, discount: 100 }, level),
    ),
    phone: object?.phone ?? '',
  }
}

/** Nobody, when the number is free. */
export async function getClientMemberCard(serialCardNumber: string) {
  const { statusCode, object } = await diraServices.post<Envelope<Sent<CardHolder> | null>>(
    `${PATH}/getClientMemberCard.ac`,
    undefined,
    { params: { serialCardNumber } },
  )
  if (statusCode !== StatusCode.success || !object) return undefined
  return filled<CardHolder>({ clientName: '', nowUseClientId: 0 }, object)
}

/** With `nowUseClientId` the number moves from that client to this one. */
export const changeMemberCardAPI = (change: {
  serialCardNumber: string
  nowUseClientId: number | null
  clientId: number
}) => changingClients(diraServices.post<Envelope>(`${PATH}/changeClientMemberCard.ac`, change))
