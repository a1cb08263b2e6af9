import { getMemberCardInfo } from '@/features/clients/memberCard/api'
import { onSessionEnd } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { whileHere } from '@/foundation/platform'
import {
  getBrdMiniProgramState,
  shareWechatExclusive,
} from '@/foundation/services/sharing/miniPrograms'
import { pagePath } from '@/foundation/services/sharing/pagePaths'
import { preparedCard, sendPublicCard } from '@/foundation/services/sharing/shopCards'
import { paintPoster } from '@/foundation/widgets/poster/paintPoster'
import { cardNames, invitationPicture } from './cardPictures'
import { getClaimUrl } from './claimLinks'

export const INVITATION = '点击立即领取会员卡'

let latest: { names: string; picture: string } | undefined
onSessionEnd(() => (latest = undefined))

/** It is painted once for as long as the card's names stay. */
async function getPicture(): Promise<string | undefined> {
  const names = cardNames((await unlessFailed(getMemberCardInfo()))?.card)
  if (latest?.names !== JSON.stringify(names)) {
    const [picture] = await paintPoster(invitationPicture(names), 0.9)
    latest = picture ? { names: JSON.stringify(names), picture } : undefined
  }
  return latest?.picture
}

/** Sends the invitation to a chat, as a card of the public mini program. */
export async function sendInvitation(failure?: string): Promise<void> {
  const [thumb, webpageUrl] = await preparedCard(Promise.all([getPicture(), getClaimUrl()]))
  const path = pagePath('receiveCard')
  await sendPublicCard({ title: INVITATION, thumb, webpageUrl, path }, failure)
}

/** A company with a mini program of its own shares from there. */
export async function shareMemberCard(failure?: string): Promise<void> {
  const hasOwn = await whileHere(getBrdMiniProgramState())
  await (hasOwn
    ? shareWechatExclusive(pagePath('receiveCard', { shareModal: true }))
    : sendInvitation(failure))
}
