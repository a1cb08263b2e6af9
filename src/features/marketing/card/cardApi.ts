/*
 * Saves the edited member card and lists the picture addresses offered as its face. The save names
 * the fields it sends, posts them with the caller's save ticket and checks the reply through
 * accepted, so it gives back no data.
 */
import type { MemberCard } from '@/features/clients/memberCard/types'
import { accepted, diraServices, type Envelope, type SaveTicket } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'

/** What of the card is edited. */
export type CardDraft = Omit<
  MemberCard,
  'wxMemberCardId' | 'wxMemberCardStatus' | 'optimisticLockVersion'
>

export async function saveMemberCardInfo(
  card: CardDraft & Pick<MemberCard, 'optimisticLockVersion'>,
  ticket: SaveTicket,
): Promise<void> {
  // The object that memberCardCtrl hands over is merged with the stored card and can carry more
  // than the draft's fields. Picking seven by name keeps the rest out of the request.
  const { cardPic, shopLog, shopName, cardName, useTip, status, optimisticLockVersion } = card
  const path = '/admin/inner/member/card/saveMemberCardInfo.ac'
  const body = { cardPic, shopLog, shopName, cardName, useTip, status, optimisticLockVersion }
  accepted(await diraServices.post<Envelope>(path, body, { ticket }))
}

/** The maker's ready-made faces. */
export const defaultImgCardUrlList = () =>
  [1, 2, 3, 4].map(
    (number) => `${ServerConfig.cdnServer}/res/business/brd/memberCard/${number}.png`,
  )
