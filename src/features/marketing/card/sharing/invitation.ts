import { getMemberCardInfo } from '@/features/clients/memberCardApi'
import { onSessionEnd } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { toastShow, withSpinner } from '@/foundation/platform'
import {
  getBrdMiniProgramState,
  shareWechatExclusive,
} from '@/foundation/services/sharing/miniPrograms'
import { pagePath } from '@/foundation/services/sharing/pagePaths'
import { shareMiniProgram } from '@/foundation/services/sharing/shareLinks'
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
export async function sendInvitation(
  failure = '分享失败，请检查是否安装微信或者是否开启手机存储权限',
): Promise<void> {
  const [thumb, webpageUrl] = await withSpinner(Promise.all([getPicture(), getClaimUrl()]))
  const isSent = await shareMiniProgram({
    ...{ title: INVITATION, description: INVITATION, thumb, webpageUrl },
    userName: ServerConfig.publicMiniProgramKey,
    path: pagePath('receiveCard'),
  })
  if (isSent) toastShow('分享成功')
  if (isSent === false) toastShow(failure)
}

/** A company with a mini program of its own shares from there. */
export async function shareMemberCard(failure?: string): Promise<void> {
  const hasOwn = await withSpinner(getBrdMiniProgramState())
  await (hasOwn
    ? shareWechatExclusive(pagePath('receiveCard', { shareModal: true }))
    : sendInvitation(failure))
}
